#pragma once

/** A search field above a scrolling list of things to drag onto the canvas. */
class PaletteList : public juce::Component,
                    public juce::DragAndDropContainer
{
public:
    void resized() override;

protected:
    explicit PaletteList (const juce::String& searchHint);

    /** An entry of the list. */
    class DragSource : public juce::Component
    {
    public:
        DragSource (const juce::String& name, juce::var dragDescription);
        void mouseDrag (const juce::MouseEvent&) override;

    private:
        const juce::var description;
    };

    /** Shows the entries that the search leaves, and sets the content's height. */
    virtual void layOutEntries() = 0;

    bool isSearching() const    { return ! searchField.isEmpty(); }
    bool searchFinds (std::initializer_list<juce::String> texts) const;

    /** Hides the entry, or puts it at y and moves y below it. */
    void stack (juce::Component& entry, bool isShown, int& y, int height, int gap) const;
    void setContentHeight (int height);

    juce::Component content;

private:
    juce::TextEditor searchField;
    juce::Viewport viewport;
};
