#pragma once

#include "designer/inspector/rows/ImageRows.h"
#include "widgets/rows/RowTable.h"

class GUIView;

/** The kinds of row that only the inspector has. */
namespace Rows
{
    // Typed pixels
    RowKind length();
    RowKind offset();

    /** x or y: moves the control and its members, whatever else is selected. */
    RowKind coordinate (GUIView&);

    RowKind colour();
    RowKind typeface();

    // The row's property is the picture's name
    RowKind image (GUIView&, const juce::Identifier& path, const juce::String& chooserTitle, PicturePart = PicturePart::whole);
    RowKind filmStrip (GUIView&, const juce::String& chooserTitle);

    /** A row of another node than the section's. */
    RowKind of (const juce::ValueTree& node, RowKind);

    /** The same kind, with something more done to each new row. */
    RowKind with (RowKind, std::function<void (PropertyRow&)> change);
}

/** Hue, saturation and lightness of a picture, and their switch. */
RowTable getTintRows (const juce::String& buttonText);
