#include "widgets/rows/ColourChoice.h"

#include "widgets/themes/Palette.h"

ColourChoice::ColourChoice (const juce::String& buttonText) : button (buttonText)
{
    button.onClick = [this] { openSelector(); };
    addAndMakeVisible (button);
}

ColourChoice::~ColourChoice()
{
    if (selector != nullptr)
        selector->removeChangeListener (this);
}

void ColourChoice::setColour (juce::Colour newColour)
{
    colour = newColour;
    repaint();
}

void ColourChoice::openSelector()
{
    auto newSelector = std::make_unique<juce::ColourSelector>();
    newSelector->setName (getName());
    newSelector->setColour (juce::ColourSelector::backgroundColourId, DarkColors::background);
    newSelector->setCurrentColour (colour, juce::dontSendNotification); // looking changes nothing
    newSelector->addChangeListener (this);
    newSelector->setSize (400, 500);

    selector = newSelector.get();
    juce::CallOutBox::launchAsynchronously (std::move (newSelector), button.getScreenBounds(), nullptr);
}

void ColourChoice::changeListenerCallback (juce::ChangeBroadcaster*)
{
    if (selector == nullptr || selector->getCurrentColour() == colour)
        return;

    setColour (selector->getCurrentColour());

    if (onChange != nullptr)
        onChange();
}

juce::Rectangle<int> ColourChoice::getSwatchArea() const    { return getLocalBounds().removeFromLeft (60).reduced (2); }

void ColourChoice::resized()    { button.setBounds (getLocalBounds().withTrimmedLeft (70).withWidth (110)); }

void ColourChoice::paint (juce::Graphics& g)
{
    const auto area = getSwatchArea().toFloat();

    g.fillCheckerBoard (area, 5.0f, 5.0f, DarkColors::border, DarkColors::controlBg); // shows through
    g.setColour (colour);
    g.fillRect (area);
    g.setColour (juce::Colours::white);
    g.drawRect (area, 1.0f);
}
