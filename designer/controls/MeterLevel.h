#pragma once

#include "designer/canvas/GUIView.h"

/** The level in dB that a meter's link asks the canvas for, as long as the control exists. */
inline std::function<float()> createMeterLevelSource (const DesignControl& control)
{
    return [&control, linkID = control.getNode().getProperty (IDs::linkID, "L Out").toString()]
    {
        const auto* canvas = control.findParentComponentOfClass<GUIView>();
        return canvas != nullptr ? canvas->getMeterLevel (linkID) : -12.0f;
    };
}
