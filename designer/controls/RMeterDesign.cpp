#include "designer/controls/RMeterDesign.h"
#include "controls/RMeter.h"
#include "designer/controls/ControlPictures.h"
#include "designer/controls/MeterLevel.h"
#include "designer/controls/PlaceholderPictures.h"

RMeterDesign::RMeterDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move meter", { IDs::minReading, IDs::maxReading, IDs::opacity, IDs::linkID })
{
    frame.setMenu ("Meter Actions:", { frame.duplicateItem ("Duplicate Meter"), frame.removeItem ("Remove Meter") });
}

void RMeterDesign::rebuild()
{
    auto on  = findControlPicture (node, { IDs::onImageName, IDs::onImagePath }),
         off = findControlPicture (node, { IDs::offImageName, IDs::offImagePath });

    if (! on.isValid())
        on = PlaceholderPictures::createMeter (juce::Colour (0xff49d17d));

    if (! off.isValid())
        off = PlaceholderPictures::createMeter (juce::Colour (0xff2d3540));

    show (std::make_unique<RMeter> (createMeterLevelSource (*this), off, on, node[IDs::minReading], node[IDs::maxReading],
                                    ! isLive(), node[IDs::opacity]));
    frame.completeStoredSize();
}
