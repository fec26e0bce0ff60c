/*
 * Tints a row of four test pixels with several settings and compares the result with colours
 * worked out beforehand. The first three pixels are opaque black, middle and white and carry the
 * colour check; the fourth is translucent, and only its alpha is checked. The static object at the
 * end enters the test in JUCE's list of unit tests when it is constructed.
 */
#include "controls/ColorUtil.h"

struct ColorUtilTests final : public juce::UnitTest
{
    ColorUtilTests() : juce::UnitTest ("Image tint", "controls") {}

    void runTest() override
    {
        beginTest ("brightness runs from black through the tint to white, alpha stays");

        struct Case { const char* what; float hue, saturation, lightness; juce::uint32 fromBlack, fromMiddle, fromWhite; };

        // With pure red the middle pixel, brightness 128, lies just past the tint: 2 * 128 - 255 =
        // 1, hence ff0101. A lightness of -50 halves the brightness first, so white lands on the
        // tint itself, and 50 lifts black to the same place.
        for (const auto& c : { Case { "pure red",           0.0f,   100.0f, 0.0f,    0xff000000, 0xffff0101, 0xffffffff },
                               Case { "no colour",          30.0f,  0.0f,   0.0f,    0xff000000, 0xff808080, 0xffffffff },
                               Case { "lifted by half",     0.0f,   100.0f, 50.0f,   0xffff0000, 0xffff8080, 0xffffffff },
                               Case { "lowered by half",    0.0f,   100.0f, -50.0f,  0xff000000, 0xff800000, 0xffff0000 },
                               Case { "all black",          0.0f,   100.0f, -100.0f, 0xff000000, 0xff000000, 0xff000000 },
                               Case { "all white",          0.0f,   100.0f, 100.0f,  0xffffffff, 0xffffffff, 0xffffffff } })
        {
            juce::Image image (juce::Image::ARGB, 4, 1, true);
            image.setPixelAt (0, 0, juce::Colours::black);
            image.setPixelAt (1, 0, juce::Colour (0xff208040)); // only its brightest channel counts
            image.setPixelAt (2, 0, juce::Colours::white);
            image.setPixelAt (3, 0, juce::Colours::white.withAlpha ((juce::uint8) 51));

            ColorUtil::applyHueSaturation (&image, c.hue, c.saturation, c.lightness);

            const juce::uint32 expected[] { c.fromBlack, c.fromMiddle, c.fromWhite };

            for (int x = 0; x < 3; ++x)
            {
                const auto colour = image.getPixelAt (x, 0), wanted = juce::Colour (expected[x]);
                // Rounding may move a channel by one step.
                const auto isClose = [] (int a, int b) { return std::abs (a - b) <= 1; };
                expect (isClose (colour.getRed(), wanted.getRed()) && isClose (colour.getGreen(), wanted.getGreen())
                            && isClose (colour.getBlue(), wanted.getBlue()) && colour.isOpaque(),
                        juce::String (c.what) + ": " + colour.toString() + " instead of " + wanted.toString());
            }

            expectEquals ((int) image.getPixelAt (3, 0).getAlpha(), 51);
        }

        // An image without pixels has to be accepted; the test is that the call returns.
        juce::Image nothing;
        ColorUtil::applyHueSaturation (&nothing, 0.0f, 0.0f, 0.0f);
    }
};

static ColorUtilTests colorUtilTests;
