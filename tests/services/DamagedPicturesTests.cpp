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
    }
};

static DamagedPicturesTests damagedPicturesTests;
