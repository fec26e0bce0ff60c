/*
 * Gives controls strips and pictures made of plain colours, takes snapshots and reads single
 * pixels, so the colour found tells which frame was shown. Many of these pixels lie near an edge,
 * where a neighbouring frame or a leftover margin would show first. Knobs, faders, meters and
 * static pictures are covered in turn, and each test builds its own controls and images.
 */
#include "controls/ControlFactory.h"
#include "controls/RFader.h"
#include "controls/RKnob.h"
#include "controls/RStaticImage.h"
#include "controls/RVUMeter.h"
#include "model/IDs.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

using namespace TestPictures;

class FilmStripTests final : public juce::UnitTest
{
public:
    FilmStripTests() : UnitTest ("Film strips and pictures", "controls") {}

    void runTest() override
    {
        testKnob();
        testFader();
        testVUMeter();
        testStripAsPicture();
        testPictures();
    }

private:
    // Red grows by 20 from frame to frame, so neighbours can be told apart.
    static std::vector<juce::Colour> createColours (int number)
    {
        std::vector<juce::Colour> colours;

        for (int i = 0; i < number; ++i)
            colours.push_back (juce::Colour ((juce::uint8) (20 * i), 100, 200));

        return colours;
    }

    void testKnob()
    {
        beginTest ("a knob shows the frame of its value, the last one only at the top");

        const auto colours = createColours (10);
        const auto strip = createColourStrip (64, 64, colours);

        struct Case { double value; size_t frame; };

        // Value 0 is halfway: 0.5 * 9 = 4.5, rounded down to frame 4. 9.98 is at 0.999 and gives
        // 8.99, still frame 8; frame 9 needs the full 10.
        for (const auto& c : { Case { -10.0, 0 }, Case { 0.0, 4 }, Case { 9.98, 8 }, Case { 10.0, 9 } })
        {
            for (auto size : { 64, 24, 150 })
            {
                // The frame size of 999 does not fit this strip of ten 64 by 64 frames, yet the
                // right frame has to appear.
                RKnob knob (strip, 999, 1.0f);
                knob.setRange (-10.0, 10.0);
                knob.setValue (c.value, juce::dontSendNotification);
                knob.setSize (size, size);
                expect (takeSnapshot (knob).getPixelAt (size / 2, size - 1) == colours[c.frame],
                        juce::String (c.value) + " at " + juce::String (size) + " pixels");
            }
        }

        juce::Image sideways (juce::Image::ARGB, 640, 64, true);

        for (int i = 0; i < 10; ++i)
            sideways.clear ({ 64 * i, 0, 64, 64 }, colours[(size_t) i]);

        RKnob turning (sideways, 64, 1.0f);
        turning.setSize (64, 64);
        turning.setValue (turning.getMaximum(), juce::dontSendNotification);
        expect (takeSnapshot (turning).getPixelAt (2, 32) == colours[9], "a strip that runs to the right");

        RVUMeter meter ([] { return 0.0f; }, sideways, 64, -60.0f, 0.0f, true, 1.0f);
        meter.setSize (64, 64);
        expect (takeSnapshot (meter).getPixelAt (61, 32) == colours[0], "a meter takes it too");

        // A single frame of 128 by 40 in a square control; red in two opposite corners shows that
        // it fills the bounds.
        RKnob wide (createColourStrip (128, 40, { juce::Colours::red }), 40, 1.0f);
        wide.setSize (64, 64);
        wide.setValue (wide.getMaximum(), juce::dontSendNotification);
        const auto picture = takeSnapshot (wide);
        expect (picture.getPixelAt (2, 2) == juce::Colours::red && picture.getPixelAt (62, 62) == juce::Colours::red, "wider than tall");
    }

    void testFader()
    {
        beginTest ("a fader's cap travels from the lower to the upper edge");

        RFader fader (createColourStrip (50, 30, { juce::Colours::red }), 1.0f);
        fader.setRange (0.0, 1.0);
        fader.setSize (20, 100);

        // The cap takes 20 of the 100 pixels, which leaves 80 to travel: value 0.5 puts its top at
        // 80 * 0.5 = 40.
        for (auto [value, top] : { std::pair { 0.0, 80 }, { 0.5, 40 }, { 1.0, 0 } })
        {
            fader.setValue (value, juce::dontSendNotification);
            const auto picture = takeSnapshot (fader);

            for (int y = 0; y < 100; ++y)
                if (y != top - 1 && y != top + 20) // edges may be soft
                    expect ((picture.getPixelAt (10, y).getAlpha() > 127) == (y >= top && y < top + 20),
                            juce::String (value) + " at " + juce::String (y));
        }
    }

    void testVUMeter()
    {
        beginTest ("a VU meter's frames lose the margin that all of them share");

        const auto colours = createColours (5);
        juce::Image strip (juce::Image::ARGB, 100, 500, true);

        // Each frame has a margin of 10 at the sides and 20 above and below. The meter is as large
        // as the 80 by 60 box inside, so its corners have the full colour only if the margin is
        // cut off.
        for (int i = 0; i < 5; ++i)
            strip.clear ({ 10, i * 100 + 20, 80, 60 }, colours[(size_t) i]);

        // -30 is halfway through -60 to 0 and gives 0.5 * 4 = frame 2; -0.1 gives 3.99 and stays
        // at 3. Levels outside the range end at the first or last frame.
        for (auto [level, frame] : { std::pair { -100.0f, 0 }, { -30.0f, 2 }, { -0.1f, 3 }, { 0.0f, 4 }, { 6.0f, 4 } })
        {
            int readings = 0;
            RVUMeter meter ([&readings, reading = level] { ++readings; return reading; }, strip, 100, -60.0f, 0.0f, false, 1.0f);
            meter.setSize (80, 60);
            // Until the meter has asked for its level, a snapshot could still show its starting
            // state.
            expect (runMessagesUntil ([&] { return readings > 0; }));
            const auto picture = takeSnapshot (meter);

            for (auto point : { juce::Point (0, 0), juce::Point (79, 0), juce::Point (0, 59), juce::Point (79, 59) })
                expect (picture.getPixelAt (point.x, point.y) == colours[(size_t) frame], juce::String (level) + " at " + point.toString());
        }
    }

    void testStripAsPicture()
    {
        beginTest ("a picture that was dropped as a film strip shows the first frame; what replaces it is shown whole");

        const juce::ValueTree node (IDs::STATICIMAGE, { { IDs::numFrames, 3 } });
        const auto getColourBelow = [&] (int numFrames)
        {
            const auto shown = ControlFactory::createStaticImage (node, createColourStrip (40, 40, createColours (numFrames)));
            shown->setSize (40, 40);
            return takeSnapshot (*shown).getPixelAt (20, 38);
        };

        // Three frames match the node, so row 38 lies in the first. Two do not, and the whole
        // strip of 80 rows is squeezed into 40, with row 38 in the second colour.
        expect (getColourBelow (3) == createColours (3)[0]);
        expect (getColourBelow (2) == createColours (2)[1]);
    }

    void testPictures()
    {
        beginTest ("opacity and tint leave the caller's picture alone, and fine detail survives small sizes");

        const auto original = createColourStrip (64, 64, { juce::Colours::white });
        RKnob knob (original, 64, 0.5f);
        RStaticImage tinted (original, true, 0.0f, 100.0f, -50.0f);

        for (auto* component : std::initializer_list<juce::Component*> { &knob, &tinted })
            component->setSize (64, 64);

        RKnob photo (original.convertedToFormat (juce::Image::RGB), 64, 0.5f);
        photo.setSize (64, 64);

        for (auto* dimmed : { &knob, &photo })
            expectWithinAbsoluteError ((int) takeSnapshot (*dimmed).getPixelAt (32, 32).getAlpha(), 128, 1);

        expect (takeSnapshot (tinted).getPixelAt (32, 32) == juce::Colours::red);
        // Image copies share their pixels in JUCE, so tinting in place would have turned the
        // original red too.
        expect (original.getPixelAt (32, 32) == juce::Colours::white);

        juce::Image stripes (juce::Image::RGB, 256, 256, true); // every fourth row is white

        for (int y = 0; y < 256; y += 4)
            stripes.clear ({ 0, y, 256, 1 }, juce::Colours::white);

        RStaticImage reduced (stripes, false, 0.0f, 0.0f, 0.0f);
        reduced.setSize (50, 50);
        const auto picture = takeSnapshot (reduced);

        // One row in four is white, a mean of 0.25. Each row shown covers 5.12 source rows;
        // picking just one of them would give 0 or 1, outside the tolerance.
        for (int y = 0; y < 50; ++y)
            expectWithinAbsoluteError (picture.getPixelAt (25, y).getBrightness(), 0.25f, 0.15f);
    }
};

static FilmStripTests filmStripTests;
