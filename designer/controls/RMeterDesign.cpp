#include "designer/controls/RMeterDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"
#include "designer/controls/MeterLevel.h"

RMeterDesign::RMeterDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move meter", { IDs::minReading, IDs::maxReading, IDs::opacity, IDs::linkID })
{
    frame.setMenu ("Meter Actions:", { frame.duplicateItem ("Duplicate Meter"), frame.removeItem ("Remove Meter") });
}

void RMeterDesign::rebuild()
{
    show (ControlFactory::createMeter (node, findControlPicture (node, { IDs::onImageName, IDs::onImagePath }),
                                       findControlPicture (node, { IDs::offImageName, IDs::offImagePath }),
                                       createMeterLevelSource (*this), ! isLive()));
    frame.completeStoredSize();
}
