/*
 * A panel titled Alignment with the arranging actions and a callback that takes one. Values run
 * from 1: alignments, then distributions, then stacking.
 */
#pragma once

#include "widgets/StandInPanel.h"

class AlignmentToolbar final : public StandInPanel
{
public:
    AlignmentToolbar() : StandInPanel ("Alignment") {}

    enum ActionType
    {
        alignLeft = 1, alignCentreHorizontally, alignRight,
        alignTop, alignCentreVertically, alignBottom,
        distributeHorizontally, distributeVertically,
        bringToFront, sendToBack, bringForward, sendBackward
    };

    std::function<void (ActionType)> onAction;
};
