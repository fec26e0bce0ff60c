#include "designer/controls/RVUMeterDesign.h"
#include "controls/RVUMeter.h"
#include "designer/controls/ControlPictures.h"
#include "designer/controls/MeterLevel.h"
#include "designer/controls/PlaceholderPictures.h"

RVUMeterDesign::RVUMeterDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move VU Meter",
                     { IDs::minReading, IDs::maxReading, IDs::frameHeight, IDs::opacity, IDs::linkID })
{
    frame.setMenu ("VU Meter Actions:", { frame.duplicateItem ("Duplicate VU Meter"), frame.removeItem ("Remove VU Meter") });
}

void RVUMeterDesign::rebuild()
{
    int frameHeight = node[IDs::frameHeight];
    auto strip = findControlPicture (node, { IDs::stripImageName, IDs::stripImagePath });

    if (! strip.isValid())
    {
        frameHeight = frameHeight > 0 ? juce::jlimit (24, 1024, frameHeight) : 64;
        strip = PlaceholderPictures::createVUMeterStrip (frameHeight);
    }

    show (std::make_unique<RVUMeter> (createMeterLevelSource (*this), strip, frameHeight, node[IDs::minReading], node[IDs::maxReading],
                                      ! isLive(), node[IDs::opacity]));
    frame.completeStoredSize();
}
