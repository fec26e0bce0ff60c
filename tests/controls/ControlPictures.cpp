/*
 * Makes plain test images, takes snapshots of components, and runs the message loop for a given
 * time.
 */
#include "tests/controls/ControlPictures.h"

juce::Image ControlPictures::createColourStrip (int width, int frameHeight, const std::vector<juce::Colour>& colours)
{
    juce::Image strip (juce::Image::ARGB, width, frameHeight * (int) colours.size(), true);
    juce::Graphics g (strip);

    for (int i = 0; i < (int) colours.size(); ++i)
    {
        g.setColour (colours[(size_t) i]);
        // Colour i starts at row i * frameHeight, so the first one is on top.
        g.fillRect (0, i * frameHeight, width, frameHeight);
    }

    return strip;
}

juce::Image ControlPictures::createBox (int width, int height, juce::Rectangle<int> box, juce::Colour colour)
{
    juce::Image image (juce::Image::ARGB, width, height, true);
    // Pixels outside the box stay transparent, as the image was created cleared.
    image.clear (box, colour);
    return image;
}

juce::Image ControlPictures::takeSnapshot (juce::Component& component, float scale)
{
    return component.createComponentSnapshot (component.getLocalBounds(), true, scale);
}

void ControlPictures::runMessages (int milliseconds)
{
    // Must be called on the message thread, which JUCE's dispatch loop belongs to.
    juce::MessageManager::getInstance()->runDispatchLoopUntil (milliseconds);
}
