#include "services/PictureFiles.h"

/** Pictures come from users, packs and the marketplace, and a damaged one must not take the program with it. */
struct DamagedPicturesTests final : public juce::UnitTest
{
    DamagedPicturesTests() : juce::UnitTest ("Damaged pictures", "services") {}

    void runTest() override
    {
        juce::Image picture { juce::Image::RGB, 40, 30, true, juce::SoftwareImageType() };
        auto random = getRandom();

        for (int i = 0; i < 1200; ++i)
            picture.setPixelAt (i % 40, i / 40, juce::Colour ((juce::uint32) random.nextInt()));

        juce::PNGImageFormat png;
        juce::JPEGImageFormat jpeg;

        for (juce::ImageFileFormat* format : { static_cast<juce::ImageFileFormat*> (&png), static_cast<juce::ImageFileFormat*> (&jpeg) })
        {
            beginTest (format->getFormatName());

            juce::MemoryOutputStream stream;
            format->writeImageToStream (picture, stream);
            const auto good = stream.getMemoryBlock();
            expect (juce::ImageFileFormat::loadFrom (good.getData(), good.getSize()).isValid());

            for (int run = 0; run < 500; ++run)
            {
                auto bad = good;

                for (int i = random.nextInt (4); --i >= 0;)
                    bad[random.nextInt ((int) bad.getSize())] = (char) random.nextInt (256);

                if (random.nextBool())
                    bad.setSize ((size_t) random.nextInt ((int) bad.getSize()));

                juce::ImageFileFormat::loadFrom (bad.getData(), bad.getSize());
            }
        }

        beginTest ("Sizes that no memory holds");

        for (const auto* header : { "474946383961ffffffff800000000000ffffff2cffffffffff00",
                                    "89504e470d0a1a0a0000000d4948445200ffffff00ffffff0806000000",
                                    "ffd8ffe000104a46494600010100000100010000ffc0001108ffffffff03012200021101031101" })
        {
            juce::MemoryBlock data;
            data.loadFromHexString (header);
            expect (! decodePicture (data.getData(), data.getSize()).isValid(), header);
        }
    }
};

static DamagedPicturesTests damagedPicturesTests;
