#include "dsp/EffectsProcessor.h"
#include "resources/DefaultAssets.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

/** Shows every kind of control on the canvas while the interface is designed, previewed and tested, for people to look at. */
class DesignControlSheetTests final : public juce::UnitTest
{
public:
    DesignControlSheetTests() : UnitTest ("Contact sheet of all design controls", "designer") {}

    void runTest() override
    {
        beginTest ("every kind shows itself in every mode");
        installDefaultAssets();

        Fixture fixture;
        fill (fixture.canvas);
        playSound (fixture.effects);

        const auto design = takeSnapshot (fixture.canvas);

        for (auto* browser : fixture.canvas.getControls (ControlType::browser)) // open ones would grow over the others
            juce::ValueTree (browser->getNode()).setProperty (IDs::visible, false, nullptr);

        fixture.canvas.setPreviewModeOn (true);
        fixture.keyboardState.noteOn (1, 60, 1.0f);
        const auto preview = takeSnapshot (fixture.canvas);

        fixture.canvas.setPreviewModeOn (false);
        fixture.canvas.setTestModeOn (true);
        const auto test = takeSnapshot (fixture.canvas);
        fixture.canvas.setTestModeOn (false);
        fixture.keyboardState.noteOff (1, 60, 1.0f);

        write (design, preview, test);

        for (const auto& node : fixture.canvas.getControlNodes())
            if (const auto* control = fixture.canvas.findControl (node))
                expect (hasDetail (design.getClippedImage (control->getBounds())), "blank: " + control->getName());

        const auto differs = [&] (ControlType type, const juce::Image& first, const juce::Image& second)
        {
            const auto area = fixture.canvas.getControls (type).front()->getBounds();
            return ! isSame (first.getClippedImage (area), second.getClippedImage (area));
        };

        expect (differs (ControlType::meter, design, preview), "meters follow the level in preview mode");
        expect (! differs (ControlType::meter, design, test), "but not in test mode");
        expect (differs (ControlType::midiMeter, design, preview), "the light follows notes");
        expect (differs (ControlType::analyzer, design, preview) && differs (ControlType::analyzer, design, test),
                "analysers are live in both");
    }

private:
    struct Fixture final : public CanvasFixture
    {
        Fixture()    { canvas.meterLevelSource = [] (const juce::String&) { return -24.0f; }; }

        EffectsProcessor* getEffectsProcessor() override    { return &effects; }

        EffectsProcessor effects { project.getChildWithName (IDs::INSTRUMENT) };
    };

    static juce::Image takeSnapshot (juce::Component& canvas)
    {
        runMessages (150); // meters and displays ask for what they show
        return TestPictures::takeSnapshot (canvas);
    }

    static void fill (GUIView& canvas)
    {
        const auto add = [&canvas] (NewControl what, int x, int y,
                                    std::initializer_list<std::pair<juce::Identifier, juce::var>> changes = {})
        {
            auto node = canvas.createControl (what, x, y);

            for (const auto& [property, value] : changes)
                node.setProperty (property, value, nullptr);
        };

        add (NewControl::knob, 10, 10, { { IDs::componentValue, 0.6 } });
        add (NewControl::knob, 80, 10, { { IDs::linkID, "filterCutoff" }, { IDs::componentValue, 0.3 } });
        add (NewControl::fader, 150, 10, { { IDs::componentValue, 0.5 } });
        add (NewControl::fader, 190, 10, { { IDs::faderImageName, "gone" }, { IDs::faderImagePath, "gone.png" } });
        add (NewControl::button, 240, 10);
        add (NewControl::button, 240, 60, { { IDs::toggleState, true } });
        add (NewControl::checkbox, 290, 10);
        add (NewControl::checkbox, 290, 60, { { IDs::toggleState, true } });

        const std::initializer_list<std::pair<juce::Identifier, juce::var>> noPictures {
            { IDs::onImageName, "gone" }, { IDs::onImagePath, "gone.png" },
            { IDs::offImageName, "gone" }, { IDs::offImagePath, "gone.png" }
        };
        add (NewControl::button, 340, 10, noPictures);
        add (NewControl::button, 340, 60, noPictures);
        canvas.getControlNodes().back().setProperty (IDs::toggleState, true, nullptr);
        add (NewControl::meter, 400, 10);
        add (NewControl::meter, 430, 10, noPictures);
        add (NewControl::vuMeter, 470, 10);
        add (NewControl::vuMeter, 470, 90,
             { { IDs::stripImageName, "gone" }, { IDs::stripImagePath, "gone.png" }, { IDs::frameHeight, 60 } });
        add (NewControl::midiMeter, 610, 10);
        add (NewControl::led, 660, 10, { { IDs::isOn, true } });
        add (NewControl::led, 715, 10, { { IDs::isOn, true }, { IDs::ledColour, "orange" } });
        add (NewControl::led, 770, 10);
        add (NewControl::dropDown, 610, 70);
        add (NewControl::dropDown, 710, 70, { { IDs::linkID, "filterType" }, { IDs::componentValue, 0.4 } });
        add (NewControl::vendorButton, 820, 10);
        add (NewControl::label, 610, 100, { { IDs::text, "Attack" } });
        add (NewControl::staticImage, 700, 110, { { IDs::w, 120 }, { IDs::h, 80 } });
        add (NewControl::staticImage, 830, 110,
             { { IDs::w, 120 },
               { IDs::h, 80 },
               { IDs::staticImageName, "gone" },
               { IDs::staticImagePath, "gone.png" } });
        add (NewControl::drumPad, 10, 180);
        add (NewControl::drumPad, 120, 180, { { IDs::toggleState, true } });
        add (NewControl::keyboard, 240, 180);
        add (NewControl::analyzer, 10, 300);
        add (NewControl::visualEQ, 420, 300, { { "useOpenGL", false } });
        add (NewControl::panelContainer, 830, 300, { { IDs::w, 160 }, { IDs::h, 90 } });
        add (NewControl::tabbedContainer, 830, 400, { { IDs::w, 160 }, { IDs::h, 100 } });
        add (NewControl::expansionBrowser, 10, 510, { { IDs::y, 510 }, { IDs::w, 180 }, { IDs::h, 80 } });
        add (NewControl::presetBrowser, 210, 510, { { IDs::y, 510 }, { IDs::y, 510 }, { IDs::w, 180 }, { IDs::h, 80 } });
    }

    static void playSound (EffectsProcessor& effects)
    {
        effects.prepareToPlay (48000.0, 512);
        effects.visualEQ.enabled = true;

        juce::Random random (1);
        juce::AudioBuffer<float> noise (2, 512);
        juce::MidiBuffer midi;

        for (int block = 0; block < 100; ++block)
        {
            auto sum = 0.0f;

            for (int i = 0; i < noise.getNumSamples(); ++i)
            {
                sum = 0.93f * sum + 0.15f * (random.nextFloat() - 0.5f);
                noise.setSample (0, i, sum);
                noise.setSample (1, i, sum);
            }

            effects.processBlock (noise, midi);
        }
    }

    void write (const juce::Image& design, const juce::Image& preview, const juce::Image& test)
    {
        juce::Image sheet (juce::Image::RGB, design.getWidth(), design.getHeight() * 3, true);

        {
            juce::Graphics g (sheet);
            int y = 0;

            for (const auto& image : { design, preview, test })
                g.drawImageAt (image, 0, std::exchange (y, y + design.getHeight()));
        }

        const auto file = juce::File::getSpecialLocation (juce::File::currentExecutableFile).getSiblingFile ("designcontrols.png");
        file.deleteFile();
        juce::FileOutputStream stream (file);
        expect (stream.openedOk() && juce::PNGImageFormat().writeImageToStream (sheet, stream), file.getFullPathName());
    }

    static bool hasDetail (const juce::Image& image)
    {
        const auto corner = image.getPixelAt (0, 0);

        for (int y = 0; y < image.getHeight(); ++y)
            for (int x = 0; x < image.getWidth(); ++x)
                if (image.getPixelAt (x, y) != corner)
                    return true;

        return false;
    }

    static bool isSame (const juce::Image& first, const juce::Image& second)
    {
        for (int y = 0; y < first.getHeight(); ++y)
            for (int x = 0; x < first.getWidth(); ++x)
                if (first.getPixelAt (x, y) != second.getPixelAt (x, y))
                    return false;

        return true;
    }
};

static DesignControlSheetTests designControlSheetTests;
