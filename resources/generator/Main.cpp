#include "resources/generator/Pictures.h"
#include "resources/generator/Rooms.h"
#include "resources/generator/TemplatePictures.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <iostream>

namespace
{
    bool writePng (const juce::File& file, const juce::Image& image)
    {
        juce::FileOutputStream stream (file);
        return stream.openedOk() && stream.setPosition (0) && stream.truncate().wasOk()
            && juce::PNGImageFormat().writeImageToStream (image, stream);
    }

    constexpr auto bytesPerFrame = 2 * 3; // stereo, 24 bit

    bool writeAiff (const juce::File& file, const juce::AudioBuffer<float>& sound)
    {
        file.deleteFile();
        auto stream = std::make_unique<juce::FileOutputStream> (file);
        const std::unique_ptr<juce::AudioFormatWriter> writer (
            juce::AiffAudioFormat().createWriterFor (stream.get(), roomSampleRate, 2, 24, {}, 0));

        if (writer == nullptr)
            return false;

        stream.release(); // the writer owns it now
        return writer->writeFromAudioSampleBuffer (sound, 0, sound.getNumSamples());
    }

    /** With the plain header of 44 bytes: the framework's writer adds chunks that only long recordings need. */
    bool writeWav (const juce::File& file, const juce::AudioBuffer<float>& sound)
    {
        const auto numBytes = sound.getNumSamples() * bytesPerFrame;
        juce::MemoryOutputStream stream;

        stream << "RIFF";
        stream.writeInt (36 + numBytes);
        stream << "WAVEfmt ";
        stream.writeInt (16);
        stream.writeShort (1);
        stream.writeShort (2);
        stream.writeInt ((int) roomSampleRate);
        stream.writeInt ((int) roomSampleRate * bytesPerFrame);
        stream.writeShort (bytesPerFrame);
        stream.writeShort (24);
        stream << "data";
        stream.writeInt (numBytes);

        for (int i = 0; i < sound.getNumSamples(); ++i)
        {
            for (int channel = 0; channel < 2; ++channel)
            {
                char bytes[3];
                juce::ByteOrder::littleEndian24BitToChars (juce::roundToInt (sound.getSample (channel, i) * 8388607.0f), bytes);
                stream.write (bytes, 3);
            }
        }

        return file.replaceWithData (stream.getData(), stream.getDataSize());
    }
}

/** artwork FOLDER FONT : writes the pictures and impulse responses that the programs carry. */
int main (int argc, char* argv[])
{
    if (argc != 3)
    {
        std::cerr << "artwork FOLDER FONT" << std::endl;
        return 2;
    }

    const auto getFile = [&] (int argument)
    {
        return juce::File::getCurrentWorkingDirectory().getChildFile (juce::String::fromUTF8 (argv[argument]));
    };
    const auto folder = getFile (1);
    juce::MemoryBlock font;
    getFile (2).loadFileAsData (font);
    folder.createDirectory();

    juce::ScopedJuceInitialiser_GUI framework;
    const auto typeface = juce::Typeface::createSystemTypefaceFor (font.getData(), font.getSize());
    auto allWritten = true;

    const auto picture = [&] (const juce::String& name, const juce::Image& image)
    {
        allWritten &= writePng (folder.getChildFile (name), image);
    };
    const auto sound = [&] (const char* name, const juce::AudioBuffer<float>& buffer)
    {
        const auto file = folder.getChildFile (name);
        allWritten = (file.hasFileExtension ("wav") ? writeWav (file, buffer) : writeAiff (file, buffer)) && allWritten;
    };

    picture ("default_bg.png", drawBackground());
    picture ("default_knob.png", drawKnobStrip());
    picture ("default_vertfader.png", drawFaderCap());
    picture ("default_onButton.png", drawButton (true));
    picture ("default_offButton.png", drawButton (false));
    picture ("default_checkbox_on.png", drawCheckbox (true));
    picture ("default_checkbox_off.png", drawCheckbox (false));
    picture ("default_onmeter.png", drawMeter (true));
    picture ("default_offmeter.png", drawMeter (false));
    picture ("default_vumeter.png", drawVUMeterStrip (typeface));
    picture ("default_drumpad.png", drawDrumPad (false));
    picture ("default_drumpad_bw.png", drawDrumPad (true));
    picture ("default_static.png", drawPlate());
    picture ("vantrel_eq_showcase_bg.png", drawEQShowcaseBackground());
    drawTemplatePictures (typeface, picture);

    sound ("Large Plate.aif",      renderPlate ({ 3.0f, 2.9f, 2.8f, 2.6f, 2.3f, 1.9f, 1.5f, 1.1f, 0.8f }, 135545));
    sound ("Large Room.aif",       renderRoom ({ 9.5f, 7.2f, 4.1f,   { 1.15f, 1.1f, 1.05f, 1.0f, 0.95f, 0.9f, 0.8f, 0.6f, 0.4f } }, 68954));
    sound ("Large Hall.aif",
           renderRoom ({ 41.0f, 24.0f, 16.0f, { 2.8f, 2.7f, 2.55f, 2.4f, 2.3f, 2.05f, 1.6f, 1.05f, 0.6f } }, 133403));
    sound ("Large Church.aif",     renderRoom ({ 52.0f, 21.0f, 23.0f, { 3.7f, 3.8f, 3.8f, 3.7f, 3.4f, 2.9f, 2.1f, 1.2f, 0.65f } }, 175356));
    sound ("Space4ArtGallery.wav",
           renderRoom ({ 24.0f, 13.0f, 5.4f, { 1.0f, 1.15f, 1.3f, 1.45f, 1.5f, 1.45f, 1.25f, 0.9f, 0.55f } }, 73768));

    if (! allWritten)
        std::cerr << "can't write into " << folder.getFullPathName() << std::endl;

    return allWritten ? 0 : 1;
}
