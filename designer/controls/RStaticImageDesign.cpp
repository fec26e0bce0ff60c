#include "designer/controls/RStaticImageDesign.h"
#include "controls/ControlFactory.h"
#include "designer/canvas/GUIView.h"
#include "designer/controls/ControlPictures.h"

namespace
{
    const PictureReplacement replacement { "default_static", "Select replacement asset...",
                                           "The new asset has been applied to this image." };
}

RStaticImageDesign::RStaticImageDesign (juce::ValueTree controlNode)
    : DesignControl (std::move (controlNode), "Move static image", {}),
      tintTimer ([this]
                 {
                     tintTimer.stopTimer();
                     rebuild();
                 })
{
    frame.selectsOnRightPress = true;
    frame.hoverColour = juce::Colours::transparentBlack;
    frame.setMenu ("Image Actions:", { frame.duplicateItem ("Duplicate Image"),
                                       frame.removeItem ("Remove Image"),
                                       replacement.createMenuItem (frame, *this, node) });
}

void RStaticImageDesign::rebuild()
{
    const auto picture = findControlPicture (node, { IDs::staticImageName, IDs::staticImagePath });
    hasPicture = picture.isValid();

    auto image = hasPicture ? ControlFactory::createStaticImage (node, picture) : nullptr;

    if (auto* shown = show (std::move (image)))
        shown->setInterceptsMouseClicks (false, false); // not even in preview mode

    frame.completeStoredSize();
}

void RStaticImageDesign::nodeChanged (const juce::Identifier& property)
{
    if (property == IDs::hueSaturationOn || property == IDs::hue || property == IDs::saturation || property == IDs::lightness)
        if (! tintTimer.isTimerRunning())
            tintTimer.startTimer (50);
}

bool RStaticImageDesign::isSelected() const
{
    const auto* canvas = frame.findCanvas();
    return (canvas != nullptr && canvas->isInMultiSelection (frame.getCompIndex()))
           || node.getParent()[IDs::selectedComp] == node[IDs::compIndex];
}

void RStaticImageDesign::paint (juce::Graphics& g)
{
    if (hasPicture)
        return;

    g.fillAll (juce::Colours::grey.withAlpha (0.3f));
    g.setColour (juce::Colours::white);
    g.drawRect (getLocalBounds(), 1);
    g.drawText ("Missing Image", getLocalBounds(), juce::Justification::centred, true);
}

void RStaticImageDesign::paintOverChildren (juce::Graphics& g)
{
    if (! isSelected() || ! frame.showsMarks())
        return;

    g.setColour (juce::Colours::blue);
    g.drawRoundedRectangle (getLocalBounds().toFloat(), 5.0f, 2.0f);
}

void RStaticImageDesign::mouseUp (const juce::MouseEvent&)
{
    if (! frame.isPreviewModeOn() || node[IDs::panelId].toString().isEmpty())
        return;

    const auto isOn = flipToggleState();

    if (auto* canvas = frame.findCanvas())
        canvas->staticImageToggled (frame.getCompIndex(), isOn);
}
