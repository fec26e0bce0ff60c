#include "designer/controls/RVUMeterDesign.h"
#include "controls/ControlFactory.h"
#include "designer/controls/ControlPictures.h"
#include "designer/controls/MeterLevel.h"

RVUMeterDesign::RVUMeterDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move VU Meter",
                     { IDs::minReading, IDs::maxReading, IDs::frameHeight, IDs::opacity, IDs::linkID })
{
    frame.setMenu ("VU Meter Actions:", { frame.duplicateItem ("Duplicate VU Meter"), frame.removeItem ("Remove VU Meter") });
}

void RVUMeterDesign::rebuild()
{
    show (ControlFactory::createVUMeter (node, findControlPicture (node, { IDs::stripImageName, IDs::stripImagePath }),
                                         createMeterLevelSource (*this), ! isLive()));
    frame.completeStoredSize();
}
