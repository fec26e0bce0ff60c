#include "bench/Bench.h"
#include "export/container/MonolithWriter.h"
#include "services/FileFingerprint.h"
#include "services/FileReplacement.h"
#include "services/SoundFiles.h"
#include "services/zip/ZipBuilder.h"
#include "tests/support/ExportRun.h"
#include "tests/support/SampledProject.h"

#include <fstream>

namespace
{
    void require (bool isDone)
    {
        if (! isDone)
            std::abort();
    }

    /** In MB, since the last call. */
    double takePeakMemory()
    {
        const auto status = juce::FileInputStream (juce::File ("/proc/self/status")).readEntireStreamAsString();
        std::ofstream ("/proc/self/clear_refs") << 5;
        return status.fromFirstOccurrenceOf ("VmHWM:", false, false).getDoubleValue() / 1024.0;
    }

    juce::File writeGigabyte (const ScopedHome& home)
    {
        const auto file = home.folder.getChildFile ("long.wav");
        const auto noise = openSound (writeNoise (home, "short.wav", 100000));
        const std::unique_ptr<juce::AudioFormatWriter> writer (
            juce::WavAudioFormat().createWriterFor (file.createOutputStream().release(), 44100.0, 2, 24, {}, 0));

        while (file.getSize() < 1 << 30)
            require (writer->writeFromAudioReader (*noise, 0, -1));

        return file;
    }

    /** One sample of 1 GB, which is the worst case, into a container, and that into a zip. */
    double measurePackingMemory()
    {
        const ScopedHome home;
        const auto sample = writeGigabyte (home), container = home.folder.getChildFile (Monolith::fileName);

        takePeakMemory();
        const auto before = takePeakMemory();

        Monolith::Writer writer;
        writer.open (container, 1, false);
        juce::String error;
        require (writer.addInstrumentSamples (createSampledProject ({ sample }), error, {}));

        vantrel::ZipBuilder zip;
        zip.addFile (container, 1);
        require (replaceFile (home.folder.getChildFile ("all.zip"), [&] (auto& stream)
        {
            return zip.writeToStream (stream);
        }));
        return takePeakMemory() - before;
    }

    /** What naming its samples adds to an export of 1 GB. */
    double measureFingerprint()
    {
        const ScopedHome home;
        const auto sample = writeGigabyte (home);
        return Benchmark::milliseconds (1, [&] { require (getFingerprint (sample).isNotEmpty()); });
    }

    /** From Cancel until the export's threads have ended: the slower of copying and of packing that sample. */
    double measureCancelling()
    {
        const ScopedHome home;
        const auto project = createSampledProject ({ writeGigabyte (home) });
        double slowest = 0.0;

        for (const auto stage : { ExportState::building, ExportState::resources })
        {
            auto manager = std::make_unique<ExportManager> ("OfflineUser");
            manager->beginExport (nullptr, project, {});
            require (ExportRun (*manager).build ("Instrument (Sampler / Synth / Hybrid)", "Echo", "Acme", home.folder));
            require (runMessagesUntil ([&] { return manager->getState() == stage; }, 120000));
            runMessages (300);

            slowest = juce::jmax (slowest, Benchmark::milliseconds (1, [&]
            {
                require (ExportRun::press ("Cancel"));
                manager.reset();
            }));
        }

        return slowest;
    }

    /** What a Windows package holds, at its level: code and samples. In MB a second of processor time. */
    template <typename Builder>
    double measureZipping()
    {
        const ScopedHome home;
        juce::MemoryBlock code;
        juce::File::getSpecialLocation (juce::File::currentExecutableFile).createInputStream()->readIntoMemoryBlock (code, 4 << 20);
        std::vector files { home.folder.getChildFile ("module") };
        files[0].replaceWithData (code.getData(), code.getSize());

        for (int i = 0; i < 40; ++i)
            files.push_back (writeNoise (home, juce::String (i) + ".wav", 100000));

        Builder zip;
        double megabytes = 0.0;

        for (const auto& file : files)
        {
            zip.addFile (file, 9);
            megabytes += (double) file.getSize() / 1.0e6;
        }

        const auto start = std::clock();
        require (replaceFile (home.folder.getChildFile ("all.zip"), [&] (auto& stream)
        {
            return zip.writeToStream (stream, nullptr);
        }));
        return megabytes * CLOCKS_PER_SEC / (double) (std::clock() - start);
    }

    Benchmark packMemory { "export/pack-memory", "MB", measurePackingMemory, 1 };
    Benchmark fingerprint { "export/fingerprint", "ms", measureFingerprint, 1 };
    Benchmark cancelling { "export/cancel", "ms", measureCancelling, 1 };
    Benchmark ownZip { "export/zip", "MB/s", measureZipping<vantrel::ZipBuilder>, 3 };
    Benchmark frameworkZip { "export/juce-zip", "MB/s", measureZipping<juce::ZipFile::Builder>, 3 };
}
