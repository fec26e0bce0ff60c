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
            juce::MemoryOutputStream stream;
            format->writeImageToStream (picture, stream);
            decodeDamaged (format->getFormatName(), stream.getMemoryBlock(), 500);
        }

        beginTest ("Cut-off PNG files are refused, and don't keep the decoder busy for ever");
        juce::MemoryOutputStream whole;
        png.writeImageToStream (picture, whole);

        for (size_t size = 0; size < whole.getDataSize(); ++size)
            expect (! decodePicture (whole.getData(), size).isValid(), juce::String (size));

        beginTest ("What a PNG file holds beside its picture is not unpacked");
        auto withNote = whole.getMemoryBlock();
        withNote.insert ("\0\0\0\5iTXtabcde1234", 17, 33); // a broken note behind the header
        expect (decodePicture (withNote.getData(), withNote.getSize()).isValid());

        beginTest ("A JPEG file that draws its picture hundreds of times is refused");
        juce::MemoryOutputStream photo;
        jpeg.writeImageToStream (picture, photo);
        const std::string file (static_cast<const char*> (photo.getData()), photo.getDataSize());
        const auto scan = file.substr (file.find ("\xff\xda"), file.size() - file.find ("\xff\xda") - 2);
        auto scans = file.substr (0, file.size() - 2), film = file;

        for (int i = 0; i < 300; ++i)
        {
            scans += scan;
            film += scan;
        }

        expect (! decodePicture (scans.data(), scans.size()).isValid());
        expect (decodePicture (film.data(), film.size()).isValid(), "but what lies behind the picture doesn't count");

        juce::MemoryOutputStream gif; // 24 x 18, interlaced
        juce::Base64::convertFromBase64 (gif,
            "R0lGODlhGAASAPMAABwrGCpLI1ZjJ10qXiJVYV1hVzYqRJlCZ1yNWVcVmWVilycymJRkpM1TtmacpKSLqSH5BAAAAAAALAAAAAAYABIAQATN8L"
            "lJqVLyqsT5SgSxjEtIGEFhCMYwAC5wHMMhIIhgCwHgA61ZY0hsICyOS+LCSNAKBYGgsDB8cDleoPfrzQ5D8FDCeDzKjDRDkS5gFYTNByQSjRyF"
            "AdTA5wNYAy2BBSchWwA9AQYFX181NFlSUlw/j0UND0MVmwsUR1BzHQkUZ2hqCWl4OKAjCTgTFw4Ea3l5LgNSBIEcASN2In3BBj9/PQMlvoU+KI"
            "/Nty6TJoZbWzpfYV9SUQjUxH/XRJlGkVreMkLhY+RSf8uCCZdDEQA7");
        decodeDamaged ("GIF", gif.getMemoryBlock(), 20000);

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

private:
    void decodeDamaged (const juce::String& format, const juce::MemoryBlock& good, int runs)
    {
        beginTest (format);
        expect (decodePicture (good.getData(), good.getSize()).isValid());

        auto random = getRandom();

        for (int run = 0; run < runs; ++run)
        {
            auto bad = good;

            for (int i = random.nextInt (4); --i >= 0;)
                bad[random.nextInt ((int) bad.getSize())] = (char) random.nextInt (256);

            if (random.nextBool())
                bad.setSize ((size_t) random.nextInt ((int) bad.getSize()));

            decodePicture (bad.getData(), bad.getSize());
        }
    }
};

static DamagedPicturesTests damagedPicturesTests;
