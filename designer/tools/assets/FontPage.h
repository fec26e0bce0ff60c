#pragma once

/** The font library's typefaces, below a search box. */
class FontPage final : public juce::Component,
                       public juce::DragAndDropContainer,
                       public juce::ListBoxModel
{
public:
    FontPage();

    int getNumRows() override    { return filteredFonts.size(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    juce::var getDragSourceDescription (const juce::SparseSet<int>& rows) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void visibilityChanged() override;
    void rebuild();

    juce::StringArray filteredFonts;
    juce::TextEditor searchBox;
    juce::ListBox list { "Fonts", this };
};
