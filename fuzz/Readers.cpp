#include "fuzz/Readers.h"

#include "controls/FontLibrary.h"
#include "library/expansions/ExpansionManager.h"
#include "model/instrument/EditMark.h"
#include "services/JsonText.h"
#include "services/PictureFiles.h"
#include "services/SoundFiles.h"
#include "services/TextDecoding.h"
#include "services/TreeFiles.h"
#include "services/zip/ZipBuilder.h"

#include <FirstFiles.h>

namespace
{
    using Files = std::vector<juce::MemoryBlock>;

    juce::MemoryBlock getBytes (const juce::String& text)    { return { text.toRawUTF8(), text.getNumBytesAsUTF8() }; }

    //==============================================================================
    void useTree (const juce::MemoryBlock& file)
    {
        if (const auto tree = parseValueTree (decodeText (file.getData(), file.getSize())); tree.isValid())
        {
            juce::MemoryOutputStream saved;

            if (! writeValueTree (tree, saved) || ! parseValueTree (saved.toUTF8()).isValid())
                std::abort(); // such a project could be saved, but never opened again
        }
    }

    Files createTrees()
    {
        return { getBytes (R"(<?xml version="1.0" encoding="UTF-8"?>
<!-- c --><VANTREL_STATE projectIsPublic="1"><GUI bgColor='ff00ff00'/>
<A>text &#65;<B name="&lt;&amp;&#x1f3b9;"/></A></VANTREL_STATE>)") };
    }

    //==============================================================================
    void useJson (const juce::MemoryBlock& file)
    {
        juce::JSON::toString (parseJson (decodeText (file.getData(), file.getSize())));
    }

    Files createJson()
    {
        return { getBytes (R"({"products":[{"title":"A\u00e4\n","price":1.5e2,"featured":true,"x":null}]})") };
    }

    //==============================================================================
    void usePicture (const juce::MemoryBlock& file)
    {
        shrinkPicture (decodePicture (file.getData(), file.getSize()), 64);
    }

    Files createPictures()
    {
        Files files { getBytes ("GIF89a") };
        juce::PNGImageFormat png;
        juce::JPEGImageFormat jpeg;

        for (auto* format : std::initializer_list<juce::ImageFileFormat*> { &png, &jpeg })
        {
            for (const auto pixels : { juce::Image::RGB, juce::Image::ARGB })
            {
                juce::Image image (pixels, 20, 15, true, juce::SoftwareImageType());
                juce::Graphics (image).fillCheckerBoard (image.getBounds().toFloat(), 4.0f, 5.0f,
                                                         juce::Colours::red, juce::Colours::teal);
                juce::MemoryOutputStream stream;
                format->writeImageToStream (image, stream);
                files.push_back (stream.getMemoryBlock());
            }
        }

        return files;
    }

    //==============================================================================
    void useSound (const juce::MemoryBlock& file)
    {
        constexpr int blockSize = 4096, mostFrames = 10 * blockSize;
        juce::MemoryInputStream stream (file, false);
        EditMark::readOriginal (stream);
        const auto reader = openSound (std::make_unique<juce::MemoryInputStream> (file, false));

        if (reader == nullptr)
            return;

        juce::AudioBuffer<float> block ((int) reader->numChannels, blockSize);

        for (int place = 0; place < juce::jmin (reader->lengthInSamples, (juce::int64) mostFrames); place += blockSize)
            reader->read (&block, 0, blockSize, place, true, true);
    }

    Files createSounds()
    {
        Files files;
        juce::AudioFormatManager formats;
        formats.registerBasicFormats();

        for (auto* format : formats)
        {
            juce::MemoryBlock file;
            auto stream = std::make_unique<juce::MemoryOutputStream> (file, false);
            std::unique_ptr<juce::AudioFormatWriter> writer (format->createWriterFor (stream.get(), 44100.0, 2, 16, {}, 0));

            if (writer != nullptr)
            {
                stream.release(); // the writer deletes it
                juce::AudioBuffer<float> sound (2, 300);
                sound.clear();
                writer->writeFromAudioSampleBuffer (sound, 0, 300);
                writer.reset();
                files.push_back (file);
            }
        }

        juce::MemoryOutputStream edited;
        edited << files.front();
        EditMark::write (edited, "0123456789abcdef", "ef46db3751d8e999");
        files.push_back (edited.getMemoryBlock());
        files.push_back (getBytes ("ID3"));
        files.emplace_back (FirstFiles::codebooks_ogg, (size_t) FirstFiles::codebooks_oggSize); // they can't be set up
        return files;
    }

    //==============================================================================
    void usePack (const juce::MemoryBlock& file)
    {
        const juce::TemporaryFile package (".vantrelexpansion"), packs;
        package.getFile().replaceWithData (file.getData(), file.getSize());

        ExpansionManager manager;
        manager.expansionsFolder = packs.getFile();

        if (const auto* pack = manager.importExpansionPackage (package.getFile(), nullptr))
            pack->loadGUISkin();
    }

    Files createPacks()
    {
        vantrel::ZipBuilder zip;
        const auto add = [&zip] (const char* path, const char* content, int level)
        {
            auto stream = std::make_unique<juce::MemoryInputStream> (content, std::strlen (content), true);
            zip.addEntry (std::move (stream), level, path, {});
        };

        add ("Pads/expansion.xml", R"(<EXPANSION name="Pads" uuid="1"/>)", 0);
        add ("Pads/Presets/Soft.xml", R"(<PRESET presetName="Soft"/>)", 9);
        add ("Pads/GUI/skin.xml", "<GUI/>", 0);

        juce::MemoryOutputStream stream;
        zip.writeToStream (stream);
        return { stream.getMemoryBlock() };
    }

    //==============================================================================
    void useFont (const juce::MemoryBlock& file)
    {
        const juce::TemporaryFile copy (".ttf");
        copy.getFile().replaceWithData (file.getData(), file.getSize());
        const auto asset = AssetFont::fromFontFile (copy.getFile());

        if (! asset.has_value())
            return;

        juce::Image image (juce::Image::ARGB, 100, 40, true, juce::SoftwareImageType());
        juce::Graphics g (image);
        g.setFont (asset->font.withHeight (16.0f));
        g.drawText (juce::String::fromUTF8 ("Ag \xc3\xa4 \xe9\x9f\xb3"), image.getBounds(),
                    juce::Justification::centred);
    }

    /** Three letters of the program's font: all of it would take hours for as many inputs. */
    Files createFonts()    { return { { FirstFiles::letters_ttf, (size_t) FirstFiles::letters_ttfSize } }; }
}

const std::array<FileReader, 6> fileReaders { { { "trees", useTree, createTrees },
                                                { "json", useJson, createJson },
                                                { "pictures", usePicture, createPictures },
                                                { "sounds", useSound, createSounds },
                                                { "packs", usePack, createPacks },
                                                { "fonts", useFont, createFonts } } };
