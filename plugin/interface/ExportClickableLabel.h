#pragma once

#include "controls/RLabel.h"

/** A text of the interface that can work like a button. */
class ExportClickableLabel final : public RLabel
{
public:
    void setOnClick (std::function<void()> action)
    {
        onClick = std::move (action);
        setInterceptsMouseClicks (true, false);
        setMouseCursor (juce::MouseCursor::PointingHandCursor);
    }

    void mouseUp (const juce::MouseEvent& event) override
    {
        if (onClick != nullptr && isEnabled() && event.getDistanceFromDragStart() <= 3)
            onClick();
    }

private:
    std::function<void()> onClick;
};
