#pragma once

#include "library/expansions/Expansion.h"

/** Shows a pack as it was when the card was made; the manager's may be gone by then. */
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
    const Expansion pack; // of its files, only the banner is read for painting, once
    const juce::String origin, contents, description;
    bool selected = false;
};
