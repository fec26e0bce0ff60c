#pragma once

#include "designer/controls/DesignFrame.h"
#include "model/interface/ControlKinds.h"

/** The picture that a control's node names; an invalid image when there is none. */
juce::Image findControlPicture (juce::ValueTree controlNode, const ImageProperties& properties);

/** All pictures of an interface, decoded side by side. While the result lives, each control finds its own in memory. */
std::vector<juce::Image> loadPictures (const juce::ValueTree& gui);

/** Whether a picture is taken for a film strip where nobody says so. Many a logo divides into a few squares as well. */
bool looksLikeFilmStrip (juce::Rectangle<int> picture);

/** The size at which a picture fits into an area: its own, or smaller in proportion. */
juce::Rectangle<int> shrinkInto (juce::Rectangle<int> area, juce::Rectangle<int> picture);

/** The picture in a file that the user has chosen. Tells them when there is none to be had. */
juce::Image loadChosenPicture (const juce::File&);

/** "Replace Image/Asset": lets the user pick another picture. A named one changes wherever the interface uses it, the default
    one in this control only.
*/
struct PictureReplacement
{
    juce::String defaultName, chooserTitle, appliedMessage;

    DesignFrame::MenuItem createMenuItem (DesignFrame& frame, juce::Component& control, const juce::ValueTree& node) const;

    void start (DesignFrame& frame, juce::Component& control, juce::ValueTree node) const;
    void apply (juce::Component& control, juce::ValueTree node, const juce::File& picture) const;
};
