#pragma once

/** Hides a panel while its rows are replaced. For each component that is placed or removed on the screen, the framework asks
    whether the window is minimised; on Linux that is a trip to the X server, and takes longer than making the row. */
class ScopedHide
{
public:
    explicit ScopedHide (juce::Component& panelToHide) : panel (panelToHide)    { panel.setVisible (false); }
    ~ScopedHide()                                                               { panel.setVisible (wasVisible); }

private:
    juce::Component& panel;
    const bool wasVisible = panel.isVisible();

    JUCE_DECLARE_NON_COPYABLE (ScopedHide)
};
