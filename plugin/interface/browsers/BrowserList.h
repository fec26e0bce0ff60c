#pragma once

/** One column of the preset browser. It reports only what the user does. */
class BrowserList final : public juce::ListBox,
                          private juce::ListBoxModel
{
public:
    enum class Kind { names, presets };

    struct Row
    {
        juce::String text;
        int rating = 0;
    };

    BrowserList (const juce::String& name, Kind);
    ~BrowserList() override;

    /** A negative row selects none. */
    void show (std::vector<Row>, int selectedRow);
    void show (const juce::StringArray& names, int selectedRow);

    juce::StringArray getTexts() const;

    juce::String textWhenEmpty;

    void paintOverChildren (juce::Graphics&) override;

    std::function<void (int row)> onSelected; // -1 when none is left
    std::function<void (int row)> onClicked;

private:
    int getNumRows() override    { return (int) rows.size(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void selectedRowsChanged (int row) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override          { juce::NullCheckedInvocation::invoke (onClicked, row); }
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override    { juce::NullCheckedInvocation::invoke (onClicked, row); }

    const Kind kind;
    std::vector<Row> rows;
    bool isBeingFilled = false;
};
