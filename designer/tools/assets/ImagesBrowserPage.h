#pragma once

#include "designer/tools/Thumbnails.h"
#include "widgets/dialogs/FileDialog.h"

/** A folder of pictures, and the folders in it. Reads a folder when it is shown; doesn't watch it. */
class ImagesBrowserPage final : public juce::Component,
                                public juce::DragAndDropContainer,
                                public juce::ListBoxModel
{
public:
    /** The backgrounds' folder is listed in the root, wherever it lies. */
    ImagesBrowserPage (const juce::File& rootFolder, juce::File backgroundsFolder);

    /** Copies the pictures among these into the folder that is shown, under names that are free. */
    void importFiles (const juce::Array<juce::File>&);
    void createFolder (const juce::String& typedName);
    void goBack();

    int getNumRows() override    { return (int) items.size(); }
    juce::String getNameForRow (int row) override;
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override    { returnKeyPressed (row); }
    void returnKeyPressed (int row) override;
    juce::var getDragSourceDescription (const juce::SparseSet<int>& rows) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct FileItem
    {
        juce::File file;
        bool isFolder = false;
    };

    void visibilityChanged() override;
    void refreshList();
    void showAnotherFolder();
    const FileItem* getItem (int row) const;

    const juce::File backgrounds;
    std::vector<juce::File> openFolders; // from the root to the one that is shown
    std::vector<FileItem> items;

    juce::ListBox list { "Images", this };
    juce::TextButton backButton { "< Back" }, importButton { "Import" }, folderButton { "+ Folder" };
    juce::Label pathLabel;
    Thumbnails thumbnails { list, 30 };
    FileDialog chooser;
    AlertBox question;
};
