#pragma once

#include "app/pages/StandInPage.h"

class AlignmentToolbar final : public StandInPage
{
public:
    AlignmentToolbar() : StandInPage ("Alignment") {}

    enum ActionType
    {
        alignLeft = 1, alignCentreHorizontally, alignRight,
        alignTop, alignCentreVertically, alignBottom,
        distributeHorizontally, distributeVertically,
        bringToFront, sendToBack, bringForward, sendBackward
    };

    std::function<void (ActionType)> onAction;
};
