#include "plugin/interface/browsers/PresetDetails.h"

#include "plugin/interface/browsers/BrowserColours.h"

PresetDetails::PresetDetails()
{
    setInterceptsMouseClicks (false, true);
    selectionLabel.setColour (juce::Label::textColourId, juce::Colours::white);

    favoriteToggle.setColour (juce::ToggleButton::textColourId, BrowserColours::text);
    ratingBox.addItemList ({ "No Rating", "1 Star", "2 Stars", "3 Stars", "4 Stars", "5 Stars" }, 1);
    ratingBox.setColour (juce::ComboBox::backgroundColourId, BrowserColours::background);
    ratingBox.setColour (juce::ComboBox::textColourId, BrowserColours::text);
    ratingBox.setColour (juce::ComboBox::outlineColourId, BrowserColours::outline);

    for (auto* child : std::initializer_list<Component*> { &selectionLabel, &nameEditor, &categoryEditor, &folderEditor, &tagsEditor,
                                                           &favoriteToggle, &ratingBox, &saveMetadataButton, &deletePresetButton })
        addAndMakeVisible (child);

    for (auto* child : std::initializer_list<Component*> { &favoriteToggle, &ratingBox, &saveMetadataButton, &deletePresetButton })
        child->setWantsKeyboardFocus (false); // an arrow meant for the host would change the preset's rating

    show ({}, -1);
}

void PresetDetails::show (const PresetIndex& index, int preset)
{
    const auto isFile = index.presetFiles[preset] != juce::File();

    selectionLabel.setText (preset >= 0 ? "Selected: " + index.presetNames[preset] : "No preset selected", juce::dontSendNotification);

    nameEditor.setText (index.presetNames[preset], false);
    categoryEditor.setText (isFile ? index.presetCategories[preset] : juce::String(), false);
    folderEditor.setText (isFile ? index.presetFolders[preset] : juce::String(), false);
    tagsEditor.setText (index.presetTagLists[preset].joinIntoString (", "), false);
    favoriteToggle.setToggleState (index.presetFavorites[preset], juce::dontSendNotification);
    ratingBox.setSelectedId (index.presetRatings[preset] + 1, juce::dontSendNotification);

    for (auto* forFiles : std::initializer_list<Component*> { &favoriteToggle, &ratingBox, &saveMetadataButton, &deletePresetButton })
        forFiles->setEnabled (isFile);
}

void PresetDetails::resized()
{
    const auto isCompact = getHeight() < leastFullHeight;
    auto area = getLocalBounds();
    selectionLabel.setBounds (area.removeFromTop (24));

    const auto takeRow = [&area] (int height, int gap)
    {
        const auto row = area.removeFromTop (height);
        area.removeFromTop (gap);
        return row;
    };

    auto fields = isCompact ? takeRow (28, 4).withTrimmedRight (-4) : juce::Rectangle<int>();
    const auto fieldWidth = fields.getWidth() / 4;

    for (auto* editor : { &nameEditor, &categoryEditor, &folderEditor, &tagsEditor })
        editor->setBounds (isCompact ? fields.removeFromLeft (fieldWidth).withTrimmedRight (4) : takeRow (28, 4));

    area.removeFromTop (2);
    auto row = takeRow (30, 6);

    // all four in one row need 584 pixels
    const auto takeCell = [&row, share = isCompact ? juce::jmin (1.0, getWidth() / 584.0) : 1.0] (int width)
    {
        const auto cell = row.removeFromLeft ((int) (width * share));
        row.removeFromLeft ((int) (8 * share));
        return cell;
    };

    favoriteToggle.setBounds (takeCell (130).reduced (2));
    ratingBox.setBounds (takeCell (160).reduced (2));

    if (! isCompact)
        row = takeRow (30, 0);

    saveMetadataButton.setBounds (takeCell (140));
    deletePresetButton.setBounds (takeCell (130));
}
