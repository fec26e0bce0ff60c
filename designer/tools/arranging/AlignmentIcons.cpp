#include "designer/tools/arranging/AlignmentIcons.h"

namespace
{
    using Action = AlignmentToolbar;
    using Point = juce::Point<float>;

    /** In a space of 24 by 24. */
    struct Icon
    {
        Icon& block (float x, float y, float width, float height, float corner = 1.0f)
        {
            path.addRoundedRectangle (x, y, width, height, corner);
            return *this;
        }

        Icon& line (Point from, Point to, float thickness)
        {
            path.addLineSegment ({ from, to }, thickness);
            return *this;
        }

        /** Beside the arrow, which would vanish on it. */
        Icon& cardWithArrow (Point tail, Point tip)
        {
            const auto back = (tail - tip) * (6.0f / tail.getDistanceFrom (tip));

            for (const auto end : { tail, tip + back + Point (back.y, back.x), tip + back - Point (back.y, back.x) })
                line (tip, end, 2.0f);

            return block (0, 6, 7, 12);
        }

        /** Two bars on one side of a guide (1 or -1), or across it (0). */
        Icon& upright (float guide, float side)
        {
            return line ({ guide, 3 }, { guide, 21 }, 2.2f)
                      .block (guide + 8 * side - 4, 5, 8, 4).block (guide + 11 * side - 7, 15, 14, 4);
        }

        Icon& level (float guide, float side)
        {
            return line ({ 3, guide }, { 21, guide }, 2.2f)
                      .block (5, guide + 8 * side - 4, 4, 8).block (15, guide + 11 * side - 7, 4, 14);
        }

        juce::Path path;
    };

    Icon draw (Action::ActionType action)
    {
        switch (action)
        {
            case Action::alignLeft:                 return Icon().upright (3, 1);
            case Action::alignCenterHorizontally:   return Icon().upright (12, 0);
            case Action::alignRight:                return Icon().upright (21, -1);
            case Action::alignTop:                  return Icon().level (3, 1);
            case Action::alignCenterVertically:     return Icon().level (12, 0);
            case Action::alignBottom:               return Icon().level (21, -1);
            case Action::bringToFront:              return Icon().cardWithArrow ({ 17, 21 }, { 17, 3 });
            case Action::sendToBack:                return Icon().cardWithArrow ({ 17, 3 }, { 17, 21 });
            case Action::bringForward:              return Icon().cardWithArrow ({ 10, 12 }, { 24, 12 });
            case Action::sendBackward:              return Icon().cardWithArrow ({ 24, 12 }, { 10, 12 });

            case Action::distributeHorizontally:
                return Icon().block (2, 6, 4, 9).block (10, 6, 4, 9).block (18, 6, 4, 9).line ({ 3, 20 }, { 21, 20 }, 1.8f);

            case Action::distributeVertically:
                return Icon().block (6, 2, 9, 4).block (6, 10, 9, 4).block (6, 18, 9, 4).line ({ 20, 3 }, { 20, 21 }, 1.8f);

            case Action::saveAsTemplate:
                return Icon().block (4, 4, 16, 16, 2).line ({ 7, 9 }, { 17, 9 }, 1.6f).line ({ 7, 13 }, { 17, 13 }, 1.6f)
                             .line ({ 7, 17 }, { 14, 17 }, 1.6f);
        }

        return {};
    }
}

std::unique_ptr<juce::Drawable> createAlignmentIcon (AlignmentToolbar::ActionType action)
{
    const auto isOutline = action == Action::saveAsTemplate;
    auto icon = std::make_unique<juce::DrawablePath>();

    auto path = draw (action).path;
    path.applyTransform (juce::AffineTransform::scale (0.75f)); // 18 pixels, as the button shows it
    icon->setPath (path);
    icon->setFill (isOutline ? juce::Colours::transparentBlack : juce::Colours::white);
    icon->setStrokeFill (juce::Colours::white);
    icon->setStrokeThickness (isOutline ? 1.4f : 0.8f);
    return icon;
}
