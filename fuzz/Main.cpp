#include "fuzz/Readers.h"

#include <iostream>

static const FileReader* fileReader = nullptr;

/** vantrel-fuzz --reader=NAME [options of libFuzzer] FOLDER: the folder keeps each file that took a new road.
    Without a reader it lists them. */
extern "C" int LLVMFuzzerInitialize (int* argc, char*** argv)
{
    // it outlives what ends with the process
    [[maybe_unused]] static const auto* gui = new juce::ScopedJuceInitialiser_GUI;
    juce::File folder;

    for (int i = 1; i < *argc; ++i)
    {
        const auto argument = juce::String::fromUTF8 ((*argv)[i]);

        for (const auto& reader : fileReaders)
            if (argument == juce::String ("--reader=") + reader.name)
                fileReader = &reader;

        if (! argument.startsWithChar ('-'))
            folder = juce::File::getCurrentWorkingDirectory().getChildFile (argument);
    }

    if (fileReader == nullptr)
    {
        for (const auto& reader : fileReaders)
            std::cout << reader.name << std::endl;

        std::exit (2);
    }

    int number = 0;

    if (folder.isDirectory() && folder.getNumberOfChildFiles (juce::File::findFiles) == 0)
        for (const auto& file : fileReader->createFiles())
            folder.getChildFile ("first" + juce::String (++number)).replaceWithData (file.getData(), file.getSize());

    return 0;
}

extern "C" int LLVMFuzzerTestOneInput (const juce::uint8* data, size_t size)
{
    fileReader->use ({ data, size });
    return 0;
}
