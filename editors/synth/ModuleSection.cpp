#include "editors/synth/ModuleSection.h"

#include "editors/synth/ModuleRows.h"
#include "model/IDs.h"
#include "model/instrument/Slots.h"

ModuleSection::ModuleSection (const juce::ValueTree& moduleNode, int index)
    : Component (moduleNode.getType().toString() + " " + juce::String (Slots::get (moduleNode))),
      header (getName(), "Click to collapse / expand this module", juce::Colour (45, 50, 60)),
      panel (getName())
{
    header.setColour (juce::TextButton::buttonOnColourId, juce::Colour (60, 70, 90));
    header.setConnectedEdges (juce::Button::ConnectedOnLeft | juce::Button::ConnectedOnRight);
    header.onClick = [this] { onFolded(); };
    addAndMakeVisible (header);

    deleteButton.setColour (juce::TextButton::buttonColourId, juce::Colours::red.withAlpha (0.8f));
    deleteButton.setColour (juce::TextButton::textColourOffId, juce::Colours::white);
    deleteButton.setConnectedEdges (juce::Button::ConnectedOnLeft);
    deleteButton.onClick = [this, id = moduleNode[IDs::moduleId].toString()] { onDelete (id); };
    addAndMakeVisible (deleteButton);

    const auto withoutId = moduleNode.getType().toString().toLowerCase() + "_" + juce::String (index);
    const auto pressed = [this, id = moduleNode.getProperty (IDs::moduleId, withoutId)] (const juce::Identifier& property)
    {
        onRowPressed (property.toString(), id);
    };

    addAndMakeVisible (panel);
    panel.addProperties (createRows (moduleNode, getModuleRows (moduleNode.getType()), pressed));
}

void ModuleSection::resized()
{
    auto area = getLocalBounds().reduced (8, 2);
    auto top = area.removeFromTop (26);
    deleteButton.setBounds (top.removeFromRight (30).reduced (2));
    header.setBounds (top);

    panel.setVisible (header.isExpanded());
    panel.setBounds (area);
}
