#include "controls/RDropDown.h"

RDropDown::RDropDown()
{
    setLookAndFeel (&look);
}

RDropDown::~RDropDown()
{
    hidePopup(); // an open menu still draws with our look
    setLookAndFeel (nullptr);
}
