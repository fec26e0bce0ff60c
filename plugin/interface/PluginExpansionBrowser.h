#pragma once

#include "plugin/PluginProcessor.h"

/** Shows the installed expansion packs. */
class PluginExpansionBrowser final : public juce::Component
{
public:
    explicit PluginExpansionBrowser (ExportedPluginProcessor&);

    // LATER: declared only, until the cards are built.
    void selectCard (int index);
    void rebuildCards();
    void performRefresh();
    void installExpansionPackage();

    std::function<void()> onExpansionSelected; // the plug-in has loaded it

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override    { setVisible (false); } // it may cover the button that opened it
};
