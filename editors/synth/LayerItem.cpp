#include "editors/synth/LayerItem.h"

#include "model/instrument/Slots.h"
#include "model/instrument/SynthModules.h"

static constexpr int headerHeight = 26, headerAndButtonsHeight = 58;

LayerItem::LayerItem (const juce::String& name, const juce::ValueTree& layerNode)
    : Component (name),
      header ("Layer " + juce::String (Slots::get (layerNode)) + ": " + name, "Click to collapse / expand this layer",
              juce::Colour (30, 36, 44))
{
    header.onClick = [this] { onHeightChanged(); };
    addAndMakeVisible (header);

    for (const juce::String type : { "OSC", "LFO", "ARP" })
    {
        auto* button = addButtons.add (new juce::TextButton ("Add " + type));
        button->onClick = [this, type] { onAddModule (type); };
        addAndMakeVisible (button);
    }

    deleteButton.setColour (juce::TextButton::buttonColourId, juce::Colours::red);
    deleteButton.onClick = [this] { onDelete(); };
    addAndMakeVisible (deleteButton);

    for (const auto& child : layerNode)
        if (isSynthModule (child))
            addModuleSection (child);
}

void LayerItem::addModuleSection (const juce::ValueTree& moduleNode)
{
    auto* section = sections.add (new ModuleSection (moduleNode, sections.size()));
    section->onFolded = [this] { onHeightChanged(); };
    section->onDelete = [this] (const auto& moduleId) { onDeleteModule (moduleId); };
    section->onRowPressed = [this] (const auto& parameterID, const auto& moduleId) { onRowPressed (parameterID, moduleId); };
    addAndMakeVisible (section);
}

int LayerItem::getPreferredHeight() const
{
    if (! header.isExpanded())
        return headerHeight;

    auto height = headerAndButtonsHeight;

    for (const auto* section : sections)
        height += section->getPreferredHeight();

    return height;
}

void LayerItem::resized()
{
    for (auto* child : getChildren())
        child->setVisible (child == &header || header.isExpanded());

    const auto inner = getLocalBounds().reduced (4, 0);
    header.setBounds (inner.withY (2).withHeight (22));

    auto buttons = inner.withY (30).withHeight (24);
    deleteButton.setBounds (buttons.removeFromRight (64).reduced (2, 0));

    // in a narrow column they share what there is
    const auto slotWidth = juce::jmin (70, buttons.getWidth() / addButtons.size());

    for (auto* button : addButtons)
        button->setBounds (buttons.removeFromLeft (slotWidth).reduced (2, 0));

    auto y = headerAndButtonsHeight;

    for (auto* section : sections)
    {
        section->setBounds (0, y, getWidth(), section->getPreferredHeight());
        y = section->getBottom();
    }
}
