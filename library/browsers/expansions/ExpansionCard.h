#pragma once

#include "library/expansions/Expansion.h"
#include "widgets/themes/ThemeManager.h"

/** One pack on the page of expansions. It must not outlive the pack, which may be null. */
class ExpansionCard final : public juce::Component,
                            private ThemeChangeListener
{
public:
    ExpansionCard (Expansion*, int indexOfPack);
    ~ExpansionCard() override;

    void setHighlighted (bool);
    bool isHighlighted() const noexcept    { return highlighted; }

    std::function<void (int index)> onCardClicked, onCardDoubleClicked;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override           { juce::NullCheckedInvocation::invoke (onCardClicked, index); }
    void mouseDoubleClick (const juce::MouseEvent&) override    { juce::NullCheckedInvocation::invoke (onCardDoubleClicked, index); }

private:
    void paintBanner (juce::Graphics&, juce::Rectangle<int> area, const Theme&) const;
    void themeChanged() override    { repaint(); }

    const Expansion* const expansion;
    const int index;
    bool highlighted = false;
};
