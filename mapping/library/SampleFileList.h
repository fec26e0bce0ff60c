#pragma once

/** The audio files of one folder of the library. Rows can be dragged onto the sample page. */
class SampleFileList final : public juce::ListBox,
                             public juce::ListBoxModel
{
public:
    SampleFileList();
    ~SampleFileList() override    { setModel (nullptr); }

    /** Files that were selected and are still there stay so. */
    void setFiles (juce::Array<juce::File>);
    const juce::Array<juce::File>& getFiles() const noexcept    { return audioFiles; }

    /** Of the first selected row; it may be none, or gone. */
    juce::File getSelectedFile() const    { return audioFiles[getSelectedRow()]; }

    std::function<void()> onSelectionChanged;
    std::function<void (juce::File)> onDoubleClick, onMenuClick;

    int getNumRows() override    { return audioFiles.size(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override;
    void selectedRowsChanged (int) override    { juce::NullCheckedInvocation::invoke (onSelectionChanged); }
    juce::var getDragSourceDescription (const juce::SparseSet<int>& rows) override;

    /** A small label: a picture of the rows would hide the page that they are dragged onto. */
    juce::ScaledImage createSnapshotOfRows (const juce::SparseSet<int>& rows, int& x, int& y) override;

private:
    juce::Array<juce::File> audioFiles;
};
