#include "resources/generator/Pictures.h"
#include "resources/generator/Rooms.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <iostream>

namespace
{
    bool writePicture (const juce::File& file, const juce::Image& image)
    {
        juce::FileOutputStream stream (file);
        return stream.openedOk() && stream.setPosition (0) && stream.truncate().wasOk()
            && juce::PNGImageFormat().writeImageToStream (image, stream);
    }

    bool writeSound (const juce::File& file, const juce::AudioBuffer<float>& buffer)
    {
        file.deleteFile();

        std::unique_ptr<juce::AudioFormat> format;

        if (file.hasFileExtension ("aif"))
            format = std::make_unique<juce::AiffAudioFormat>();
        else
            format = std::make_unique<juce::WavAudioFormat>();

        auto stream = std::make_unique<juce::FileOutputStream> (file);
        std::unique_ptr<juce::AudioFormatWriter> writer (format->createWriterFor (stream.get(), roomSampleRate, 2, 24, {}, 0));

        if (writer == nullptr)
            return false;

        stream.release(); // the writer owns it now
        return writer->writeFromAudioSampleBuffer (buffer, 0, buffer.getNumSamples());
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

    const auto getFile = [&] (int argument) { return juce::File::getCurrentWorkingDirectory().getChildFile (juce::String::fromUTF8 (argv[argument])); };
    const auto folder = getFile (1);
    juce::MemoryBlock font;
    getFile (2).loadFileAsData (font);
    folder.createDirectory();

    juce::ScopedJuceInitialiser_GUI framework;
    auto allWritten = true;

    const auto picture = [&] (const char* name, const juce::Image& image) { allWritten = writePicture (folder.getChildFile (name), image) && allWritten; };
    const auto sound = [&] (const char* name, const juce::AudioBuffer<float>& buffer) { allWritten = writeSound (folder.getChildFile (name), buffer) && allWritten; };

    picture ("default_bg.png", drawBackground());
    picture ("default_knob.png", drawKnobStrip());
    picture ("default_vertfader.png", drawFaderCap());
    picture ("default_onButton.png", drawButton (true));
    picture ("default_offButton.png", drawButton (false));
    picture ("default_checkbox_on.png", drawCheckbox (true));
    picture ("default_checkbox_off.png", drawCheckbox (false));
    picture ("default_onmeter.png", drawMeter (true));
    picture ("default_offmeter.png", drawMeter (false));
    picture ("default_vumeter.png", drawVUMeterStrip (juce::Typeface::createSystemTypefaceFor (font.getData(), font.getSize())));
    picture ("default_drumpad.png", drawDrumPad (false));
    picture ("default_drumpad_bw.png", drawDrumPad (true));
    picture ("default_static.png", drawPlate());
    picture ("vantrel_eq_showcase_bg.png", drawEQShowcaseBackground());

    sound ("Large Plate.aif",      renderPlate ({ 3.0f, 2.9f, 2.8f, 2.6f, 2.3f, 1.9f, 1.5f, 1.1f, 0.8f }, 135545));
    sound ("Large Room.aif",       renderRoom ({ 9.5f, 7.2f, 4.1f,   { 1.15f, 1.1f, 1.05f, 1.0f, 0.95f, 0.9f, 0.8f, 0.6f, 0.4f } }, 68954));
    sound ("Large Hall.aif",       renderRoom ({ 41.0f, 24.0f, 16.0f, { 2.8f, 2.7f, 2.55f, 2.4f, 2.3f, 2.05f, 1.6f, 1.05f, 0.6f } }, 133403));
    sound ("Large Church.aif",     renderRoom ({ 52.0f, 21.0f, 23.0f, { 3.7f, 3.8f, 3.8f, 3.7f, 3.4f, 2.9f, 2.1f, 1.2f, 0.65f } }, 175356));
    sound ("Space4ArtGallery.wav", renderRoom ({ 24.0f, 13.0f, 5.4f,  { 1.0f, 1.15f, 1.3f, 1.45f, 1.5f, 1.45f, 1.25f, 0.9f, 0.55f } }, 73768));

    if (! allWritten)
        std::cerr << "can't write into " << folder.getFullPathName() << std::endl;

    return allWritten ? 0 : 1;
}
