#include "resources/DefaultAssets.h"
#include "services/FileUtil.h"
#include "tests/support/ScopedHome.h"

#include <ConvolutionData.h>
#include <GuiAssetsData.h>
#include <IconsData.h>
#include <RobotoFontData.h>

namespace
{
    juce::AudioBuffer<float> readSound (const char* name)
    {
        int size = 0;
        const auto* data = ConvolutionData::getNamedResource (name, size);
        juce::AudioFormatManager formats;
        formats.registerBasicFormats();
        const std::unique_ptr<juce::AudioFormatReader> reader (
            formats.createReaderFor (std::make_unique<juce::MemoryInputStream> (data, (size_t) size, false)));

        if (reader == nullptr || reader->sampleRate != 44100.0 || reader->bitsPerSample != 24 || reader->numChannels != 2)
            return {};

        juce::AudioBuffer<float> sound (2, (int) reader->lengthInSamples);
        reader->read (&sound, 0, sound.getNumSamples(), 0, true, true);
        return sound;
    }

    /** Seconds for 60 dB around the given frequency, from the slope between -5 and -35 dB. */
    double measureDecay (juce::AudioBuffer<float> sound, double frequency)
    {
        const auto numFrames = sound.getNumSamples();

        for (int pass = 0; pass < 3; ++pass)
        {
            juce::IIRFilter filter;
            filter.setCoefficients (juce::IIRCoefficients::makeBandPass (44100.0, frequency, 1.4));
            filter.processSamples (sound.getWritePointer (0), numFrames);
        }

        std::vector<double> energyLeft ((size_t) numFrames + 1);

        for (int i = numFrames; --i >= 0;)
            energyLeft[(size_t) i] = energyLeft[(size_t) i + 1] + std::pow ((double) sound.getSample (0, i), 2.0);

        const auto reaches = [&] (double decibels)
        {
            const auto limit = energyLeft[0] * std::pow (10.0, decibels / 10.0);
            return (double) std::distance (energyLeft.begin(), std::find_if (energyLeft.begin(), energyLeft.end(),
                                                                             [=] (double e) { return e < limit; }))
                   / 44100.0;
        };

        return 2.0 * (reaches (-35.0) - reaches (-5.0));
    }
}

struct EmbeddedResourcesTests final : public juce::UnitTest
{
    EmbeddedResourcesTests() : juce::UnitTest ("Embedded resources", "resources") {}

    void runTest() override
    {
        testTables();
        testRooms();
        testDefaultAssets();
    }

    void testTables()
    {
        beginTest ("resources are found by their names only");

        int size = -1;
        expect (juce::String (juce::CharPointer_ASCII (ConvolutionData::getNamedResource ("Large_Room_aif", size)), 4) == "FORM");
        expectEquals (size, 413778);

        for (const char* unknown : { "Large Room.aif", "", (const char*) nullptr })
        {
            size = -1;
            expect (ConvolutionData::getNamedResource (unknown, size) == nullptr && size == 0);
            expect (IconsData::getNamedResourceOriginalFilename (unknown) == nullptr);
        }

        expectEquals (juce::String (IconsData::getNamedResourceOriginalFilename ("housesolid_svg")), juce::String ("house-solid.svg"));

        for (int i = 0; i < IconsData::namedResourceListSize; ++i)
        {
            const auto* icon = IconsData::getNamedResource (IconsData::namedResourceList[i], size);
            const auto drawable = juce::Drawable::createFromImageData (icon, (size_t) size);
            expect (drawable != nullptr && ! drawable->getDrawableBounds().isEmpty(), IconsData::namedResourceList[i]);
        }

        const auto picture = juce::ImageFileFormat::loadFrom (GuiAssetsData::vantrel_eq_showcase_bg_png,
                                                              (size_t) GuiAssetsData::vantrel_eq_showcase_bg_pngSize);
        expect (picture.getBounds() == juce::Rectangle<int> (1180, 680) && ! picture.hasAlphaChannel());

        const auto roboto = juce::Typeface::createSystemTypefaceFor (RobotoFontData::roboto_ttf, (size_t) RobotoFontData::roboto_ttfSize);
        expectEquals (roboto->getName(), juce::String ("Roboto"));
    }

    void testRooms()
    {
        beginTest ("each impulse response is a wide room of its own size that fades to silence");

        struct Case { const char* name; int numFrames; double decaySeconds; };

        for (const auto& c : { Case { "Large_Plate_aif", 135545, 2.2 }, Case { "Large_Room_aif", 68954, 0.95 }, Case { "Large_Hall_aif", 133403, 2.3 },
                               Case { "Large_Church_aif", 175356, 3.4 }, Case { "Space4ArtGallery_wav", 73768, 1.45 } })
        {
            const auto sound = readSound (c.name);
            expectEquals (sound.getNumSamples(), c.numFrames, c.name);

            if (sound.getNumSamples() == 0)
                continue;

            expectWithinAbsoluteError (measureDecay (sound, 1000.0), c.decaySeconds, 0.1 * c.decaySeconds, c.name);
            expect (measureDecay (sound, 8000.0) < 0.75 * measureDecay (sound, 1000.0), "treble fades first");

            double both = 0.0, left = 0.0, right = 0.0;

            for (int i = 0; i < c.numFrames; ++i)
            {
                const double l = sound.getSample (0, i), r = sound.getSample (1, i);
                both += l * r;
                left += l * l;
                right += r * r;
            }

            expect (std::abs (both) / std::sqrt (left * right) < 0.3, "left and right differ");
            expectWithinAbsoluteError (10.0 * std::log10 (left / right), 0.0, 1.0, "left and right are equally loud");
            expect (sound.getMagnitude (0, c.numFrames) < 1.0f && sound.getMagnitude (c.numFrames - 100, 100) < 0.0001f, c.name);
        }
    }

    void testDefaultAssets()
    {
        beginTest ("the default pictures are installed where designer and projects look, once");

        const ScopedHome home;
        const auto assets = FileUtil::getAssetsFile();
        const auto knob = assets.getChildFile ("Images/default_knob.png");
        knob.create();
        knob.replaceWithText ("the user's own");

        expect (installDefaultAssets());
        expectEquals (knob.loadFileAsString(), juce::String ("the user's own"));
        expectEquals (assets.getNumberOfChildFiles (juce::File::findFiles), 13);
        expectEquals (FileUtil::getImagesFile().getNumberOfChildFiles (juce::File::findFiles), 13);
        expect (juce::ImageFileFormat::loadFrom (FileUtil::getBackgroundsFile().getChildFile ("default_bg.png")).isValid());

        // The sizes that new controls take for granted: square frames for knobs, 256 high ones for VU meters
        const auto knobs = juce::ImageFileFormat::loadFrom (assets.getChildFile ("default_knob.png"));
        const auto meters = juce::ImageFileFormat::loadFrom (assets.getChildFile ("default_vumeter.png"));
        expect (knobs.getHeight() % knobs.getWidth() == 0 && knobs.getHeight() > 60 * knobs.getWidth());
        expect (meters.getHeight() % 256 == 0 && meters.getHeight() > 30 * 256);
    }
};

static EmbeddedResourcesTests embeddedResourcesTests;
