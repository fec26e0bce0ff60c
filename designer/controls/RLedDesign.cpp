#include "designer/controls/RLedDesign.h"

namespace
{
    juce::Colour getLampColour (const juce::String& name)
    {
        using namespace juce;
        static const std::map<String, Colour> colours { { "red", Colours::red }, { "green", Colours::green }, { "blue", Colours::blue },
                                                        { "yellow", Colours::yellow }, { "orange", Colours::orange } };

        const auto found = colours.find (name);
        return found != colours.end() ? found->second : Colours::chartreuse;
    }
}

RLedDesign::RLedDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Moving LED", { IDs::isOn, IDs::ledColour })
{
    frame.hoverColour = juce::Colours::transparentBlack;
    frame.setMenu ("LED Actions:", { frame.duplicateItem ("Duplicate LED"), frame.removeItem ("Remove LED") });
}

void RLedDesign::rebuild()
{
    frame.completeStoredSize (24, 24);
    repaint();
}

void RLedDesign::paint (juce::Graphics& g)
{
    const bool isOn = node[IDs::isOn];
    const auto colour = isOn ? getLampColour (node[IDs::ledColour]) : juce::Colours::darkred;

    const auto lamp = getLocalBounds().toFloat().reduced (2.0f);
    const auto light = lamp.reduced (lamp.getWidth() * 0.15f);

    g.setColour (colour.darker (0.6f));
    g.fillEllipse (lamp);
    g.setColour (colour);
    g.fillEllipse (light);

    if (isOn)
    {
        g.setColour (colour.brighter (0.6f).withAlpha (0.8f));
        g.fillEllipse (light.reduced (light.getWidth() * 0.25f, light.getHeight() * 0.25f));
    }

    g.setColour (juce::Colours::black.withAlpha (0.4f));
    g.drawEllipse (lamp, 1.0f);
}
