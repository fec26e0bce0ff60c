#pragma once

#include "app/pages/StandInPage.h"

class GuiAssetsBrowser final : public StandInPage
{
public:
    GuiAssetsBrowser() : StandInPage ("Assets") {}
};
