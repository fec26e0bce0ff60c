/*
 * Paints a panel from back to front: the rounded body, the header over its top, the title, and the
 * outline last so that neither fill covers it.
 */
#include "controls/PanelBox.h"

#include "controls/ColorUtil.h"
#include "model/IDs.h"

void PanelBox::draw (juce::Graphics& g, juce::Rectangle<int> area, const juce::ValueTree& node)
{
    constexpr auto cornerSize = 4.0f;
    // A box lower than the header is all header: at a height of 20 the strip is 20 high, not 28.
    const auto top = area.withHeight (juce::jmin (area.getHeight(), headerHeight));

    g.setColour (ColorUtil::read (node[IDs::bgColor], background));
    g.fillRoundedRectangle (area.toFloat(), cornerSize);
    g.setColour (ColorUtil::read (node[IDs::headerColor], header));
    g.fillRoundedRectangle (top.toFloat(), cornerSize);

    g.setColour (juce::Colours::white);
    g.setFont (juce::FontOptions (14.0f));
    g.drawText (node.getProperty (IDs::title, "Container").toString(), top.withTrimmedLeft (8).withTrimmedRight (32),
                juce::Justification::centredLeft);

    g.setColour (ColorUtil::read (node[IDs::borderColor], border));
    g.drawRoundedRectangle (area.reduced (1).toFloat(), cornerSize, 1.0f);
}
