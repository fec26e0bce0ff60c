#pragma once

#include "library/expansions/Expansion.h"

/** Shows a pack as it was when the card was made: painting needs neither the pack nor its files. */
class PluginExpansionCard final : public juce::Component
{
public:
    explicit PluginExpansionCard (const Expansion&);

    void setSelected (bool);
    bool isSelected() const noexcept    { return selected; }

    std::function<void()> onClick;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override    { juce::NullCheckedInvocation::invoke (onClick); }

private:
    const juce::String origin, contents, description;
    const juce::Image banner;
    bool selected = false;
};
