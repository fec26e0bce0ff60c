#include "library/browsers/presets/AppPresetBrowser.h"

#include "library/presets/PresetFiles.h"
#include "library/presets/PresetMetadata.h"
#include "model/IDs.h"
#include "services/XmlText.h"

AppPresetBrowser::AppPresetBrowser (InstrumentParameters& instrumentToShow, juce::ValueTree styleNode)
    : instrument (instrumentToShow), styleState (std::move (styleNode))
{
    if (auto project = instrument.getInstrumentState().getParent(); project.isValid() && ! styleState.isValid())
        styleState = project.getOrCreateChildWithName (IDs::DIALOGSTYLES, nullptr);

    const std::pair<juce::TextEditor*, const char*> placeholders[]
    {
        { &searchBox, "Search presets..." }, { &tagFilterBox, "Filter by tag..." }, { &nameEditor, "Preset Name" },
        { &categoryEditor, "Category" },     { &folderEditor, "Folder" },           { &tagsEditor, "Tags (comma separated)" }
    };

    for (const auto& [editor, text] : placeholders)
    {
        editor->setTextToShowWhenEmpty (text, juce::Colours::grey);
        editor->setTitle (text);
        editor->setJustification (juce::Justification::centredLeft);
        editor->setInputRestrictions (longestTypedText);
        editor->setIndents (editor->getLeftIndent(), 0);
        addAndMakeVisible (editor);
    }

    for (auto* child : std::initializer_list<Component*> { &categoryList, &folderList, &tagList, &presetList, &selectionLabel,
                                                           &closeButton, &newPresetButton, &newCategoryButton, &newFolderButton,
                                                           &clearTagButton, &saveMetadataButton })
        addAndMakeVisible (child);

    setLookAndFeel (&plainLook);
    connectControls();
    loadStyle();
    loadPresetCategories();

    instrument.addListener (this);
    styleState.addListener (this);
}

AppPresetBrowser::~AppPresetBrowser()
{
    setLookAndFeel (nullptr);
    styleState.removeListener (this);
    instrument.removeListener (this);
}

void AppPresetBrowser::connectControls()
{
    searchBox.onTextChange = [this] { filterPresets(); };
    tagFilterBox.onTextChange = [this] { filterTagList(); filterPresets(); };

    categoryList.onSelectionChanged = [this] { categorySelected ({}); };
    folderList.onSelectionChanged = [this] { filterPresets(); };
    tagList.onSelectionChanged = [this] { selectedTag = tagList.getSelectedItem(); filterPresets(); };
    presetList.onDoubleClick = [this] (int row) { editPresetRow (row); };
    presetList.onSelectionChanged = [this]
    {
        shownPresetIndex = getPresetIndex (presetList.getSelectedRow());
        updateSelectedPresetDetails();
    };

    closeButton.onClick = [this] { close(); };
    newPresetButton.onClick = [this] { beginNewPresetCreation(); };
    newCategoryButton.onClick = [this] { askForNewEntry ("Category", IDs::userPresetCategories, categoryList); };
    newFolderButton.onClick = [this] { askForNewEntry ("Folder", IDs::userPresetFolders, folderList); };
    clearTagButton.onClick = [this] { tagList.deselectAllRows(); };
    saveMetadataButton.onClick = [this] { saveSelectedPresetMetadata(); };
}

void AppPresetBrowser::close()
{
    setVisible (false);
    juce::NullCheckedInvocation::invoke (onClosed);
}

//==============================================================================
void AppPresetBrowser::loadPresetCategories()
{
    presets = FiledPresets (instrument);
    shownPresetIndex = instrument.getSelectedPresetIndex();

    const auto* found = presets.getEntry (shownPresetIndex);
    const auto selected = found != nullptr ? *found : FiledPresets::Entry();

    if (selectedTag.isEmpty())
        selectedTag = selected.tags[0];

    filterTagList();
    categoryList.show (presets.getCategories(), juce::jmax (0, presets.getCategories().indexOf (selected.category)));
    categorySelected (selected.folder);
    updateSelectedPresetDetails();
}

void AppPresetBrowser::presetSelected (int index)
{
    if (const auto* preset = getPreset (index))
        if (! PresetMetadata::parseTags (PresetFiling::getMetadata (*preset).tags).contains (selectedTag))
            selectedTag.clear(); // it would hide the preset

    loadPresetCategories();
}

void AppPresetBrowser::categorySelected (const juce::String& preferredFolder)
{
    const auto folders = presets.getFolders (categoryList.getSelectedItem());
    folderList.show (folders, juce::jmax (0, folders.indexOf (preferredFolder)));
    filterPresets();
}

void AppPresetBrowser::filterTagList()
{
    const auto tags = presets.getTagsContaining (tagFilterBox.getText().trim());
    tagList.show (tags, tags.indexOf (selectedTag));
    selectedTag = tagList.getSelectedItem(); // a tag that isn't listed filters nothing
}

void AppPresetBrowser::filterPresets()
{
    listedPresets = presets.find (categoryList.getSelectedItem(), folderList.getSelectedItem(), selectedTag, searchBox.getText());
    juce::StringArray names;

    for (const auto index : listedPresets)
        names.add (presets.getEntry (index)->name);

    presetList.show (names, listedPresets.indexOf (shownPresetIndex));
}

PresetParameters* AppPresetBrowser::getPreset (int index) const
{
    return juce::isPositiveAndBelow (index, instrument.getNumPresets()) ? instrument.getAllPresets()[(size_t) index] : nullptr;
}

void AppPresetBrowser::updateSelectedPresetDetails()
{
    const auto* preset = getPreset (shownPresetIndex);
    const auto details = preset != nullptr ? PresetFiling::getMetadata (*preset) : PresetFiling::Metadata();

    selectionLabel.setText (preset != nullptr ? "Selected: " + details.name : "No preset selected", juce::dontSendNotification);
    nameEditor.setText (details.name, false);
    categoryEditor.setText (details.category, false);
    folderEditor.setText (details.folder, false);
    tagsEditor.setText (details.tags, false);
}

//==============================================================================
void AppPresetBrowser::beginNewPresetCreation()
{
    const auto tag = selectedTag; // the new preset stays in sight

    filing.createPreset (categoryList.getSelectedItem(), folderList.getSelectedItem(), tag);
    selectedTag = tag;
    loadPresetCategories();
}

void AppPresetBrowser::askForNewEntry (const juce::String& kind, const juce::Identifier& storedList, const BrowserColumn& existing)
{
    const auto suggestion = makeUniqueName ("New " + kind, existing.getItems());

    alertBox.ask ("New " + kind, "Create a " + kind.toLowerCase(), juce::MessageBoxIconType::NoIcon, { { kind + " Name:", suggestion } },
                  "Create", [this, storedList, suggestion] (const juce::StringArray& texts)
    {
        const auto name = texts[0].trim();
        filing.storeEntry (storedList, name.isEmpty() || name == PresetFiling::allCategories ? suggestion : name);
        loadPresetCategories();
    });
}

void AppPresetBrowser::editPresetRow (int row)
{
    const auto* preset = getPreset (getPresetIndex (row));

    if (preset == nullptr)
        return;

    const auto details = PresetFiling::getMetadata (*preset);

    alertBox.ask ("Edit Preset", "Edit preset metadata", juce::MessageBoxIconType::NoIcon,
                  { { "Preset Name:", details.name }, { "Category:", details.category },
                    { "Folder:", details.folder }, { "Tags:", details.tags } },
                  "Save", [this, node = preset->getNode()] (const juce::StringArray& texts) { applyPresetMetadata (node, texts); });
}

void AppPresetBrowser::saveSelectedPresetMetadata()
{
    if (const auto* preset = getPreset (shownPresetIndex))
        applyPresetMetadata (preset->getNode(), { nameEditor.getText(), categoryEditor.getText(),
                                                  folderEditor.getText(), tagsEditor.getText() });
}

/** By its node: presets may have moved or gone while the user was typing. */
void AppPresetBrowser::applyPresetMetadata (const juce::ValueTree& node, juce::StringArray texts)
{
    texts.trim();

    for (auto* preset : instrument.getAllPresets())
        if (preset->getNode() == node)
            filing.applyPresetMetadata (*preset, { texts[0], texts[1], texts[2], texts[3] });

    loadPresetCategories();
}
