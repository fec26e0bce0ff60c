#pragma once

/** The buttons above the canvas that align, distribute and stack the selection. It only reports them. */
class AlignmentToolbar final : public juce::Component
{
public:
    enum ActionType
    {
        alignLeft = 1, alignCenterHorizontally, alignRight,
        alignTop, alignCenterVertically, alignBottom,
        distributeHorizontally, distributeVertically,
        bringToFront, sendToBack, bringForward, sendBackward,
        saveAsTemplate
    };

    AlignmentToolbar();

    /** For tooltips, menus and undo. */
    static juce::String getActionName (ActionType);

    std::function<void (ActionType)> onAction;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    juce::OwnedArray<juce::DrawableButton> buttons; // in the order of the actions
};
