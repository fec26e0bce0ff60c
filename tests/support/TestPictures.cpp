/*
 * Draws simple pictures for controls, takes and compares pictures of components, and counts
 * repaints without a window. RepaintCounter puts a Listener in the place where JUCE keeps a
 * component's cached picture; JUCE then reports each repaint request there, and the Listener
 * writes it into the counter that owns it.
 */
#include "tests/support/TestPictures.h"

juce::Image TestPictures::createColourStrip (int width, int frameHeight, const std::vector<juce::Colour>& colours)
{
    // Starts out transparent. Three colours with a frame height of 10 make a strip 30 high, and
    // the second fills rows 10 to 19.
    juce::Image strip (juce::Image::ARGB, width, frameHeight * (int) colours.size(), true);
    juce::Graphics g (strip);

    for (int i = 0; i < (int) colours.size(); ++i)
    {
        g.setColour (colours[(size_t) i]);
        g.fillRect (0, i * frameHeight, width, frameHeight);
    }

    return strip;
}

juce::Image TestPictures::createBox (int width, int height, juce::Rectangle<int> box, juce::Colour colour)
{
    juce::Image image (juce::Image::ARGB, width, height, true);
    // Replaces the pixels instead of blending, so a translucent colour keeps its alpha.
    image.clear (box, colour);
    return image;
}

juce::Image TestPictures::takeSnapshot (juce::Component& component, float scale)
{
    return component.createComponentSnapshot (component.getLocalBounds(), true, scale);
}

juce::MouseEvent TestPictures::createMouseEvent (juce::Component& component, juce::Point<float> pressedAt, juce::Point<float> now)
{
    const auto time = juce::Time::getCurrentTime();
    // A left press with one click. Press and event share one time, and it counts as a drag as soon
    // as the two positions differ.
    return { juce::Desktop::getInstance().getMainMouseSource(), now, juce::ModifierKeys::leftButtonModifier,
             juce::MouseInputSource::defaultPressure, juce::MouseInputSource::defaultOrientation,
             juce::MouseInputSource::defaultRotation, juce::MouseInputSource::defaultTiltX, juce::MouseInputSource::defaultTiltY,
             &component, &component, time, pressedAt, time, 1, now != pressedAt };
}

double TestPictures::getShareOfDifferentPixels (const juce::Image& first, const juce::Image& second)
{
    // The size of the first picture drives the loop over both, so they must be equally large.
    const juce::Image::BitmapData a (first, juce::Image::BitmapData::readOnly), b (second, juce::Image::BitmapData::readOnly);
    int count = 0;

    // Only brightness counts: 0.5 against 0.65 is different, 0.5 against 0.58 is not, and neither
    // are two hues of the same brightness.
    for (int y = 0; y < first.getHeight(); ++y)
        for (int x = 0; x < first.getWidth(); ++x)
            count += std::abs (a.getPixelColour (x, y).getPerceivedBrightness() - b.getPixelColour (x, y).getPerceivedBrightness()) > 0.1f;

    return count / (double) (first.getWidth() * first.getHeight());
}

bool TestPictures::canOpenWindows()
{
    const auto hasDisplay = ! juce::Desktop::getInstance().getDisplays().displays.isEmpty();

    if (! hasDisplay)
        juce::Logger::writeToLog ("Skipped: there is no display to open windows on");

    return hasDisplay;
}

// Stands in for a cached picture but draws nothing; it is there for the calls to invalidate.
struct RepaintCounter::Listener final : public juce::CachedComponentImage
{
    explicit Listener (RepaintCounter& ownerToUse) : owner (ownerToUse) {}

    void paint (juce::Graphics&) override    {}
    void releaseResources() override         {}
    bool invalidateAll() override            { return invalidate (owner.component.getLocalBounds()); }

    bool invalidate (const juce::Rectangle<int>& area) override
    {
        ++owner.count;
        owner.lastArea = area;
        // False tells JUCE not to pass the repaint on to parents or a window.
        return false;
    }

    RepaintCounter& owner;
};

RepaintCounter::RepaintCounter (juce::Component& componentToWatch) : component (componentToWatch)
{
    // JUCE drops repaints of invisible components before they get to the listener.
    component.setVisible (true);
    // The component takes ownership of the listener.
    component.setCachedComponentImage (new Listener (*this)); // asks for a repaint itself
    count = 0;
}

RepaintCounter::~RepaintCounter()
{
    // Deletes the listener, which would otherwise go on writing into a counter that is gone.
    component.setCachedComponentImage (nullptr);
}

juce::File TestPictures::writePicture (const juce::File& file, int width, int height, juce::Colour colour)
{
    file.create();
    juce::FileOutputStream stream (file);
    juce::PNGImageFormat().writeImageToStream (createBox (width, height, { width, height }, colour), stream);
    return file;
}
