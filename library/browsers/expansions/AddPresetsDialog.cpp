#include "library/browsers/expansions/AddPresetsDialog.h"

#include "model/instrument/InstrumentParameters.h"
#include "widgets/themes/Palette.h"

/** The dialog is dark in both themes. */
static void makeLight (juce::ToggleButton& box)
{
    box.setColour (juce::ToggleButton::textColourId, DarkColors::textPrimary);
    box.setColour (juce::ToggleButton::tickColourId, DarkColors::textPrimary);
}

AddPresetsDialog::AddPresetsDialog (const Expansion* pack, InstrumentParameters& projectInstrument) : instrument (projectInstrument)
{
    title.setText ("Add presets to: " + (pack != nullptr ? pack->name : juce::String()), juce::dontSendNotification);
    title.setFont (juce::FontOptions (16.0f));
    title.setColour (juce::Label::textColourId, DarkColors::textPrimary);
    viewport.setViewedComponent (&listContainer, false);
    skinBox.setToggleState (true, juce::dontSendNotification);
    makeLight (skinBox);

    for (auto* child : std::initializer_list<Component*> { &title, &viewport, &addSelectedButton, &addAllButton, &skinBox, &closeButton })
        addAndMakeVisible (child);

    for (const auto& name : instrument.getPresetNames())
    {
        auto* box = presetBoxes.add (std::make_unique<juce::ToggleButton> (name));
        makeLight (*box);
        listContainer.addAndMakeVisible (box);
    }

    addSelectedButton.onClick = [this] { add (false); };
    addAllButton.onClick      = [this] { add (true); };
    closeButton.onClick       = [this] { juce::NullCheckedInvocation::invoke (onClose); };
    setSize (400, 400);
}

void AddPresetsDialog::add (bool allPresets)
{
    juce::Array<int> indices;

    for (int i = 0; i < (allPresets ? instrument.getNumPresets() : presetBoxes.size()); ++i)
        if (allPresets || presetBoxes[i]->getToggleState())
            indices.add (i);

    juce::NullCheckedInvocation::invoke (onAddPresets, indices, skinBox.getToggleState());
}

void AddPresetsDialog::paint (juce::Graphics& g)    { g.fillAll (DarkColors::controlBg); }

void AddPresetsDialog::resized()
{
    auto area = getLocalBounds().reduced (16);
    title.setBounds (area.removeFromTop (30));
    area.removeFromTop (8);

    auto buttons = area.removeFromBottom (40);

    for (const auto& [button, width] : { std::pair (&closeButton, 80), { &addAllButton, 120 }, { &addSelectedButton, 120 } })
    {
        button->setBounds (buttons.removeFromRight (width));
        buttons.removeFromRight (8);
    }

    skinBox.setBounds (area.removeFromBottom (28));
    area.removeFromBottom (8);
    viewport.setBounds (area);

    const auto width = juce::jmax (0, area.getWidth() - 10);

    for (int i = 0; i < presetBoxes.size(); ++i)
        presetBoxes[i]->setBounds (0, 26 * i, width, 24);

    listContainer.setSize (width, 26 * presetBoxes.size());
}
