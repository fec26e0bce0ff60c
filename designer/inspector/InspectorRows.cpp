#include "designer/inspector/InspectorRows.h"

#include "designer/canvas/GUIView.h"
#include "designer/inspector/rows/ColorSelectButton.h"
#include "designer/inspector/rows/TypefaceChoicePropertyComponent.h"
#include "model/interface/ControlBounds.h"

RowKind Rows::length()    { return integer (1, largestInterfaceSize); }
RowKind Rows::offset()    { return integer (lowestTypedPlace, highestTypedPlace); }

RowKind Rows::coordinate (GUIView& canvas)
{
    return with (offset(), [&canvas] (PropertyRow& row)
    {
        row.writer = [&canvas, node = row.getNode(), axis = row.getProperty()] (const juce::var& wanted)
        {
            const auto distance = (int) wanted - (int) node[axis];
            canvas.moveControls ({ node }, axis == IDs::x ? juce::Point (distance, 0) : juce::Point (0, distance));
        };
    });
}

RowKind Rows::colour()      { return kindOf<ColorSelectButton>(); }
RowKind Rows::typeface()    { return juce::TypefaceChoicePropertyComponent::createWithAllFonts; }

RowKind Rows::image (GUIView& canvas, const juce::Identifier& path, const juce::String& chooserTitle, PicturePart shownPart)
{
    return kindOf<LoadImageButton> (std::ref (canvas), path, shownPart, chooserTitle);
}

RowKind Rows::filmStrip (GUIView& canvas, const juce::String& chooserTitle)
{
    return image (canvas, IDs::stripImagePath, chooserTitle, PicturePart::frame);
}

RowKind Rows::of (const juce::ValueTree& node, RowKind kind)
{
    return [=] (const PropertyRow::Target& target) { return kind ({ node, target.property, target.label }); };
}

RowKind Rows::with (RowKind kind, std::function<void (PropertyRow&)> change)
{
    return [=] (const PropertyRow::Target& target)
    {
        auto row = kind (target);
        change (*row);
        return row;
    };
}

RowTable getTintRows (const juce::String& buttonText)
{
    return { { "Hue/Saturation On", IDs::hueSaturationOn, Rows::toggle (buttonText) },
             { "Hue",               IDs::hue,             Rows::slider ({ 0, 100, 0.1 }) },
             { "Saturation",        IDs::saturation,      Rows::slider ({ 0, 100, 0.1 }) },
             { "Lightness",         IDs::lightness,       Rows::slider ({ -100, 100, 0.1 }) } };
}
