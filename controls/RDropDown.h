#pragma once

#include "controls/RLookAndFeel.h"

/** A drop-down list with a look of its own, for it and for its menu. */
class RDropDown : public juce::ComboBox
{
public:
    RDropDown();
    ~RDropDown() override;

    /** The user has chosen the item that was selected already, which changes nothing here. */
    std::function<void()> onChosenAgain;

    void showPopup() override;

    RLookAndFeel look; // repaint after a change

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RDropDown)
};
