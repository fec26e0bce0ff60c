#pragma once

#include "tests/support/Messages.h"

/** A plug-in's editor on the screen, as a host shows it. */
struct HostWindow final : juce::Component
{
    HostWindow (juce::AudioProcessor& plugin, juce::Point<int> position) : editor (plugin.createEditor())
    {
        setAlwaysOnTop (true); // other tests open windows as well
        setBounds (editor->getLocalBounds() + position);
        addAndMakeVisible (*editor);
        addToDesktop (juce::ComponentPeer::windowIsTemporary);
        setVisible (true);
    }

    std::unique_ptr<juce::AudioProcessorEditor> editor;
};
