#pragma once

#include "library/browsers/presets/BrowserColumn.h"
#include "library/browsers/presets/FiledPresets.h"
#include "library/browsers/presets/PresetFiling.h"
#include "widgets/dialogs/AlertBox.h"

/** Lists the project's presets by category, folder and tag, in a dialog over the darkened area that it fills.

    It is for filing and finding them: a click shows a preset's details, and doesn't change the sound.
*/
class AppPresetBrowser final : public juce::Component,
                               private InstrumentParameters::Listener,
                               private juce::ValueTree::Listener
{
public:
    /** Without a style node it takes the project's, and makes that when it is missing. */
    AppPresetBrowser (InstrumentParameters&, juce::ValueTree styleNode);
    ~AppPresetBrowser() override;

    /** After the user has hidden it. */
    std::function<void()> onClosed;

    /** Lists everything anew, and goes to where the instrument's selected preset is filed. */
    void loadPresetCategories();

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    void connectControls();
    void loadStyle();
    void applyStyleToComponents();
    void close();

    // What is listed
    void categorySelected (const juce::String& preferredFolder);
    void filterTagList();
    void filterPresets();
    void updateSelectedPresetDetails();
    int getPresetIndex (int row) const    { return juce::isPositiveAndBelow (row, listedPresets.size()) ? listedPresets[row] : -1; }
    PresetParameters* getPreset (int index) const;

    // What the user changes
    void beginNewPresetCreation();
    void askForNewEntry (const juce::String& kind, const juce::Identifier& storedList, const BrowserColumn& existing);
    void editPresetRow (int row);
    void saveSelectedPresetMetadata();
    void applyPresetMetadata (const juce::ValueTree& preset, juce::StringArray texts);

    void newInstrumentLoaded() override    { loadPresetCategories(); }
    void presetNameChanged() override      { loadPresetCategories(); }
    void presetAdded (int) override        { loadPresetCategories(); }
    void presetRemoved (int) override      { loadPresetCategories(); }
    void presetOrderChanged() override     { loadPresetCategories(); }
    void presetSelected (int index) override;
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;

    InstrumentParameters& instrument;
    PresetFiling filing { instrument };
    FiledPresets presets;
    juce::Array<int> listedPresets; // by row
    juce::String selectedTag;
    int shownPresetIndex = -1;

    juce::ValueTree styleState;
    DialogStyleConfig style;
    juce::LookAndFeel_V4 plainLook; // the application's own would paint over the style's colours

    BrowserColumn categoryList { "Categories", style }, folderList { "Folders", style },
                  tagList { "Tags", style, 0.35f }, presetList { "Presets", style };
    juce::TextEditor searchBox, tagFilterBox, nameEditor, categoryEditor, folderEditor, tagsEditor;
    juce::Label selectionLabel;
    juce::TextButton closeButton { "X" }, newPresetButton { "New Preset" }, newCategoryButton { "New Category" },
                     newFolderButton { "New Folder" }, clearTagButton { "Clear Tag" }, saveMetadataButton { "Save Metadata" };

    const std::array<BrowserColumn*, 4> lists { &categoryList, &folderList, &tagList, &presetList };
    const std::array<juce::TextEditor*, 4> detailEditors { &nameEditor, &categoryEditor, &folderEditor, &tagsEditor };
    const std::array<juce::TextButton*, 4> rowButtons { &newPresetButton, &newCategoryButton, &newFolderButton, &clearTagButton };

    AlertBox alertBox;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (AppPresetBrowser)
};
