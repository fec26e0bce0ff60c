/*
 * Builds one tall panel with a row for each kind of control, lets the message loop run briefly,
 * and takes a snapshot at double size. The picture is saved as controls.png beside the test
 * program for a person to look at, and each control's part of it must hold more than one colour.
 * Helpers paint sample artwork; a null image means no artwork, and the control then draws itself.
 * The sheet owns the controls, while the keyboard state and the equaliser that some of them use
 * belong to the test and must outlive it.
 */
#include "controls/DrawnLook.h"
#include "controls/RButton.h"
#include "controls/RDropDown.h"
#include "controls/RDrumPad.h"
#include "controls/RFader.h"
#include "controls/RKeyboard.h"
#include "controls/RKnob.h"
#include "controls/RLabel.h"
#include "controls/RMeter.h"
#include "controls/RMidiMeter.h"
#include "controls/RSpectrumAnalyzer.h"
#include "controls/RStaticImage.h"
#include "controls/RVUMeter.h"
#include "controls/RVendorButton.h"
#include "controls/visualeq/VisualEQComponent.h"
#include "dsp/visualeq/VisualEQProcessor.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

namespace
{
    using Control = std::unique_ptr<juce::Component>;

    /** Artwork such as users bring: far larger than the control, with empty margins. */
    juce::Image createKnobStrip()
    {
        // Frames lie below each other, so the strip is 256 wide and 31 * 256 = 7,936 high.
        constexpr int size = 256, numFrames = 31;
        juce::Image strip (juce::Image::ARGB, size, size * numFrames, true);
        juce::Graphics g (strip);

        for (int i = 0; i < numFrames; ++i)
        {
            const auto frame = juce::Rectangle<float> (0.0f, (float) (i * size), (float) size, (float) size).reduced (14.0f);
            g.setGradientFill ({ juce::Colour (0xffe8d9b8), frame.getTopLeft(), juce::Colour (0xff6b5636), frame.getBottomRight(), false });
            g.fillEllipse (frame);
            g.setColour (juce::Colour (0xff2b2115));
            g.drawEllipse (frame.reduced (10.0f), 4.0f);
            // Angles count clockwise from the top: frame 0 gives -0.75 pi, lower left, frame 15
            // gives 0, upright, and frame 30 gives 0.75 pi, lower right.
            const auto angle = juce::MathConstants<float>::pi * (1.5f * (float) i / (float) (numFrames - 1) - 0.75f);
            g.drawLine ({ frame.getCentre(), frame.getCentre().getPointOnCircumference (100.0f, angle) }, 12.0f);
        }

        return strip;
    }

    // A rounded plate with a transparent margin of 12 pixels; the letters are 30% of the shorter
    // side, 36 pixels on a 200 by 120 plate. With an empty text only the plate is drawn.
    juce::Image createPlate (int width, int height, juce::Colour colour, const juce::String& text)
    {
        juce::Image image (juce::Image::ARGB, width, height, true);
        juce::Graphics g (image);
        const auto area = image.getBounds().toFloat().reduced (12.0f);
        g.setGradientFill ({ colour.brighter (0.3f), area.getTopLeft(), colour.darker (0.5f), area.getBottomRight(), false });
        g.fillRoundedRectangle (area, 16.0f);
        g.setColour (juce::Colours::white);
        g.setFont (juce::FontOptions ((float) juce::jmin (width, height) * 0.3f, juce::Font::bold));
        g.drawText (text, image.getBounds(), juce::Justification::centred, false);
        return image;
    }

    // Two frames side by side, the darker one first.
    juce::Image createPadStrip()
    {
        juce::Image strip (juce::Image::ARGB, 400, 200, true);
        juce::Graphics g (strip);
        g.drawImageAt (createPlate (200, 200, juce::Colour (0xff777777), {}), 0, 0);
        g.drawImageAt (createPlate (200, 200, juce::Colour (0xffaaaaaa), {}), 200, 0);
        return strip;
    }

    // Sets the range first, since a slider confines its value to the range that it has. Nobody is
    // notified, and the typed pointer becomes a Control on return.
    template <typename SliderType>
    Control withValue (std::unique_ptr<SliderType> slider, double value)
    {
        slider->setRange (0.0, 1.0);
        slider->setValue (value, juce::dontSendNotification);
        return slider;
    }

    /** A panel with one row for each kind of control. */
    class Sheet final : public juce::Component
    {
    public:
        // The height is also the place of the next row, so these 10 pixels are the upper margin.
        Sheet()    { setSize (1000, 10); }

        // Puts the controls side by side at the present bottom, then grows by the row and a gap of
        // 18. A first row of 72 starts at 10 and leaves the height at 10 + 72 + 18 = 100, where
        // the second begins.
        void addRow (const juce::String& name, int height, std::vector<std::pair<int, Control>> controls)
        {
            auto x = 150;
            // Noted before the height changes, so that the name stands at the top of its own row.
            names.push_back ({ getHeight(), name });

            for (auto& [width, control] : controls)
            {
                control->setBounds (x, getHeight(), width, height);
                addAndMakeVisible (*control);
                x += width + 16;
                // A parent does not own its children in JUCE, so the pointer is kept here for as
                // long as the sheet lives.
                owned.push_back (std::move (control));
            }

            setSize (juce::jmax (getWidth(), x), getHeight() + height + 18);
        }

        void paint (juce::Graphics& g) override
        {
            g.fillAll (juce::Colour (0xff23262c));
            g.setColour (juce::Colours::white.withAlpha (0.7f));
            g.setFont (juce::FontOptions (14.0f));

            for (auto& [y, name] : names)
                g.drawMultiLineText (name, 14, y + 14, 126);
        }

    private:
        std::vector<std::pair<int, juce::String>> names;
        std::vector<Control> owned;
    };

    // Pairs each item with the same width. An initialiser list could only be copied from, and the
    // pointers can only be moved, hence one emplace_back for each.
    template <typename... Items>
    std::vector<std::pair<int, Control>> row (int width, Items&&... items)
    {
        std::vector<std::pair<int, Control>> result;
        (result.emplace_back (width, std::forward<Items> (items)), ...);
        return result;
    }
}

class ContactSheetTests final : public juce::UnitTest
{
public:
    ContactSheetTests() : UnitTest ("Contact sheet of all controls", "controls") {}

    void runTest() override
    {
        beginTest ("every control draws itself, with artwork and without");

        // Declared ahead of the sheet: locals go in reverse order, so the controls are gone before
        // what they were built with.
        juce::MidiKeyboardState keyboard;
        Vantrel::DSP::VisualEQProcessor equaliser;
        Sheet sheet;
        fill (sheet, keyboard, equaliser);
        runMessages (100); // the meters ask for their levels

        const auto picture = TestPictures::takeSnapshot (sheet, 2.0f);
        const auto file = juce::File::getSpecialLocation (juce::File::currentExecutableFile).getSiblingFile ("controls.png");
        // JUCE's file stream writes on at the end of an existing file, so a picture from an
        // earlier run has to go first.
        file.deleteFile();
        juce::FileOutputStream stream (file);
        expect (stream.openedOk() && juce::PNGImageFormat().writeImageToStream (picture, stream), file.getFullPathName());

        // Bounds are in the sheet's units, and the picture has twice as many pixels each way. A
        // control that draws nothing leaves the sheet's plain background and fails.
        for (auto* control : sheet.getChildren())
            expect (hasDetail (picture.getClippedImage (control->getBounds() * 2)), "blank: " + control->getName());
    }

private:
    // Stops at the first pixel that differs from the upper left one; an image of one colour, or an
    // empty one, has no detail.
    static bool hasDetail (const juce::Image& image)
    {
        const auto corner = image.getPixelAt (0, 0);

        for (int y = 0; y < image.getHeight(); ++y)
            for (int x = 0; x < image.getWidth(); ++x)
                if (image.getPixelAt (x, y) != corner)
                    return true;

        return false;
    }

    static void fill (Sheet& sheet, juce::MidiKeyboardState& keyboard, Vantrel::DSP::VisualEQProcessor& equaliser)
    {
        const auto knobStrip = createKnobStrip();
        const juce::Image none;
        // Makes a source that gives the same level at each call. The level is held by value, so
        // the source may outlive this function.
        const auto level = [] (float db) { return [db] { return db; }; };

        const auto knob = [&] (const juce::Image& image, double value)
        {
            return withValue (std::make_unique<RKnob> (image, 256, 1.0f), value);
        };
        sheet.addRow ("Knob, artwork", 72,
                      row (72, knob (knobStrip, 0.0), knob (knobStrip, 0.3), knob (knobStrip, 0.5), knob (knobStrip, 1.0)));
        sheet.addRow ("Knob, drawn", 72,
                      row (72, knob (none, 0.0), knob (none, 0.3), knob (none, 0.5), knob (none, 0.8), knob (none, 1.0)));

        // The row is 120 high, so the widths of 36 and 160 also show a knob in bounds that are not
        // square.
        auto sizes = row (36, knob (none, 0.7));
        sizes.emplace_back (120, knob (none, 0.7));
        sizes.emplace_back (160, knob (none, 0.35));
        sheet.addRow ("Knob, drawn in other sizes", 120, std::move (sizes));

        const auto fader = [&] (const juce::Image& image, double value)
        {
            return withValue (std::make_unique<RFader> (image, 1.0f), value);
        };
        const auto cap = createPlate (200, 120, juce::Colour (0xff96784a), {});
        auto faders = row (44, fader (cap, 0.0), fader (cap, 0.6), fader (cap, 1.0), fader (none, 0.0),
                           fader (none, 0.6), fader (none, 1.0));
        faders.emplace_back (24, fader (none, 0.4));
        sheet.addRow ("Fader, artwork and drawn", 170, std::move (faders));

        const auto on = createPlate (200, 120, juce::Colour (0xff2f80ed), "ON"),
                   off = createPlate (200, 120, juce::Colour (0xff3d4655), "OFF");
        const auto button = [&] (const juce::Image& onImage, const juce::Image& offImage, bool isOn)
        {
            auto result = std::make_unique<RButton> (onImage, offImage, true, 1.0f);
            result->setToggleState (isOn, juce::dontSendNotification);
            return result;
        };
        sheet.addRow ("Button, artwork and drawn", 48,
                      row (80, button (on, off, false), button (on, off, true), button (none, none, false),
                           button (none, none, true)));

        const auto meterOn = createPlate (78, 298, juce::Colour (0xff49d17d), {}),
                   meterOff = createPlate (78, 298, juce::Colour (0xff2d3540), {});
        const auto meter = [&] (const juce::Image& onImage, const juce::Image& offImage, float db)
        {
            // The constructor takes the off image before the on image, the other way round than
            // this lambda.
            return std::make_unique<RMeter> (level (db), offImage, onImage, -60.0f, 0.0f, false, 1.0f);
        };
        sheet.addRow ("Meter, artwork and drawn", 150,
                      row (26, meter (meterOn, meterOff, -60.0f), meter (meterOn, meterOff, -24.0f), meter (meterOn, meterOff, 0.0f),
                           meter (none, none, -60.0f), meter (none, none, -24.0f), meter (none, none, -6.0f),
                           meter (none, none, 0.0f)));

        const auto vuMeter = [&] (const juce::Image& image, float db)
        {
            return std::make_unique<RVUMeter> (level (db), image, 256, -60.0f, 0.0f, false, 1.0f);
        };
        sheet.addRow ("VU meter, artwork and drawn", 100,
                      row (130, vuMeter (knobStrip, -20.0f), vuMeter (none, -60.0f), vuMeter (none, -20.0f),
                           vuMeter (none, 0.0f)));

        const auto light = [&] (bool isLit)
        {
            auto result = std::make_unique<RMidiMeter> (keyboard, on, off, true, 1.0f);
            // Set by hand, so that the lit state shows although no note is on in the keyboard
            // state.
            result->storedState = isLit;
            return result;
        };
        sheet.addRow ("MIDI meter, artwork", 40, row (66, light (false), light (true)));

        const auto pad = [&] (const juce::Image& image, bool isLit, juce::Colour colour)
        {
            auto result = std::make_unique<RDrumPad> (keyboard, image, 36, true, 1.0f, colour.darker (1.2f), colour, true);
            result->storedState = isLit;
            return result;
        };
        const auto padStrip = createPadStrip();
        const juce::Colour orange (0xffff8a3c), violet (0xff9b6bff);
        sheet.addRow ("Pad, artwork and drawn", 80,
                      row (80, pad (padStrip, false, orange), pad (padStrip, true, orange), pad (none, false, orange),
                           pad (none, true, orange), pad (none, false, violet), pad (none, true, violet)));

        auto dropDown = std::make_unique<RDropDown>();
        // IDs start at 1 because a combo box keeps 0 for nothing selected; the index in the next
        // line counts from 0.
        dropDown->addItemList ({ "Warm Strings", "Brass" }, 1);
        dropDown->setSelectedItemIndex (0);
        auto label = std::make_unique<RLabel>();
        label->setText ("Attack", juce::dontSendNotification);
        sheet.addRow ("Drop-down, label, vendor button", 28,
                      row (150, std::move (dropDown), std::move (label), std::make_unique<RVendorButton>()));

        // A real popup opens in a window of its own and would not be in the snapshot, so this
        // paints the same parts straight through the look and feel.
        struct Menu final : public juce::Component
        {
            void paint (juce::Graphics& g) override
            {
                look.drawPopupMenuBackground (g, getWidth(), getHeight());
                // The lambda keeps y and moves it down by each item's height: 2 + 4 * 26 + 8 =
                // 114, which leaves 2 of the 116 pixels below. It is made anew at each paint, so y
                // starts at 2 again.
                auto item = [&, y = 2] (int height, bool separator, bool active, bool highlighted, bool ticked,
                                        bool subMenu, const char* text) mutable
                {
                    look.drawPopupMenuItem (g, { 1, y, getWidth() - 2, height }, separator, active, highlighted, ticked,
                                            subMenu, text, {}, nullptr, nullptr);
                    y += height;
                };
                item (26, false, true, false, true, false, "Warm Strings");
                item (26, false, true, true, false, false, "Brass");
                item (8, true, true, false, false, false, "");
                item (26, false, true, false, false, true, "Expansions");
                item (26, false, false, false, false, false, "Not available");
            }

            RLookAndFeel look;
        };
        sheet.addRow ("Its menu", 116, row (200, std::make_unique<Menu>()));

        auto keys = std::make_unique<RKeyboard> (keyboard);
        keys->setAvailableRange (48, 84);
        // Twelve set bits moved up by 60 mark the notes 60 to 71. The bitset is shifted, not the
        // number, as 64 bits would end at note 63.
        keys->setPlayableNotes (std::bitset<128> (0xfff) << 60, juce::Colours::black.withAlpha (0.45f));
        sheet.addRow ("Keyboard, an octave playable", 80, row (360, std::move (keys)));

        const auto scope = [] (bool idle)
        {
            auto result = std::make_unique<RSpectrumAnalyzer> (idle);
            result->backgroundColour = DrawnLook::groove;
            result->lineColour = DrawnLook::accent;

            // A ripple around 0.4 that dies away; it stays between 0.05 and 0.75 however long the
            // data is.
            for (size_t i = 0; i < result->scopeData.size(); ++i)
                result->scopeData[i] = 0.4f + 0.35f * std::sin ((float) i * 0.05f) * std::exp (-(float) i * 0.006f);

            return result;
        };
        sheet.addRow ("Spectrum, live and idle", 80, row (200, scope (false), scope (true)));

        sheet.addRow ("Picture, as it is and tinted", 60, row (100, std::make_unique<RStaticImage> (on, false, 0.0f, 0.0f, 0.0f),
                                                                std::make_unique<RStaticImage> (on, true, 5.0f, 90.0f, 0.0f)));

        equaliser.prepare (44100.0, 512);
        equaliser.parametricEQ.addBand ({ true, Vantrel::DSP::lowShelf, 90.0f, 5.0f, 0.7f });
        equaliser.parametricEQ.addBand ({ true, Vantrel::DSP::bell, 700.0f, -9.0f, 1.4f });
        equaliser.parametricEQ.addBand ({ true, Vantrel::DSP::bell, 4500.0f, 8.0f, 2.0f });
        equaliser.graphicEQ.initializeTenBand();

        // Gains swing between -10 and 10; the first band has sin (0) = 0 and stays flat. The count
        // comes from the bands, so they are set up before this loop.
        for (size_t i = 0; i < equaliser.graphicEQ.bands.size(); ++i)
            equaliser.graphicEQ.bands[i].gain = 10.0f * std::sin ((float) i * 0.9f);

        // The fixed seed gives the same noise in each run, so pictures can be compared.
        juce::Random random (1);
        juce::AudioBuffer<float> noise (1, 2048);

        for (int frame = 0; frame < 30; ++frame)
        {
            auto sum = 0.0f;

            // Each sample keeps 93% of the one before and adds a little noise, which favours low
            // frequencies. The added part is at most 0.075, so the sum stays within 0.075 / 0.07,
            // about 1.07.
            for (int i = 0; i < noise.getNumSamples(); ++i)
                noise.setSample (0, i, sum = 0.93f * sum + 0.15f * (random.nextFloat() - 0.5f));

            equaliser.processBlock (noise);
        }

        // Both views share one equaliser, which has already processed its noise when they are
        // attached.
        const auto view = [&] (int displayMode)
        {
            auto result = std::make_unique<Vantrel::GUI::VisualEQComponent>();
            Vantrel::GUI::VisualEQOptions options;
            options.displayMode = displayMode;
            options.showPreEQ = true;
            result->setOptions (options);
            result->attachTo (&equaliser);
            return result;
        };
        sheet.addRow ("Visual EQ, curve and bars", 260, row (440, view (0), view (1)));
    }
};

static ContactSheetTests contactSheetTests;
