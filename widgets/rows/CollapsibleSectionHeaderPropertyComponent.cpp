#include "widgets/rows/CollapsibleSectionHeaderPropertyComponent.h"

#include "widgets/themes/Palette.h"

void CollapsibleSectionHeaderPropertyComponent::paint (juce::Graphics& g)
{
    g.fillAll (DarkColors::sectionHeader);
    g.setColour (DarkColors::accent);
    g.setFont (14.0f);

    auto area = getLocalBounds().reduced (10, 0);
    const auto left = (float) area.removeFromRight (20).getX(), middle = (float) (getHeight() / 2);
    juce::Path arrow;

    if (collapsed)
        arrow.addTriangle (left + 2.0f, middle - 4.0f, left + 2.0f, middle + 4.0f, left + 8.0f, middle);
    else
        arrow.addTriangle (left + 1.0f, middle - 3.0f, left + 9.0f, middle - 3.0f, left + 5.0f, middle + 3.0f);

    g.fillPath (arrow);
    g.drawText (getName(), area, juce::Justification::centredLeft, true);
}

void CollapsibleSectionHeaderPropertyComponent::mouseUp (const juce::MouseEvent& event)
{
    if (event.getNumberOfClicks() == 1)
    {
        collapsed = ! collapsed;
        repaint();
    }

    if (const auto callback = onToggle)
        callback (juce::String (getName()), collapsed);
}
