#include "app/dock/DockColumnLayout.h"

void DockColumnLayout::setComponents (juce::Component* newHeader, int headerHeight, juce::Component* newSecond, int secondHeight,
                                      juce::Component* newBody, juce::Component* newFooter, int footerHeight)
{
    replace (header, newHeader, headerHeight);
    replace (second, newSecond, secondHeight);
    replace (body, newBody, 0);
    replace (footer, newFooter, footerHeight);
    resized();
}

void DockColumnLayout::replace (Part& part, juce::Component* newComponent, int height)
{
    part.height = height;

    if (part.component == newComponent)
        return;

    if (part.component != nullptr && part.component->getParentComponent() == this)
        removeChildComponent (part.component);

    part.component = newComponent;

    if (newComponent != nullptr)
        addAndMakeVisible (*newComponent);
}

void DockColumnLayout::resized()
{
    auto area = getLocalBounds();

    for (auto* part : { &header, &second })
        if (part->component != nullptr && part->height > 0)
            part->component->setBounds (area.removeFromTop (part->height));

    if (footer.component != nullptr && footer.height > 0)
        footer.component->setBounds (area.removeFromBottom (footer.height));

    if (body.component != nullptr)
        body.component->setBounds (area);
}
