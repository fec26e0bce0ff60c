/*
 * Checks on Linux that loading goes on when memory runs short: a request for room waits until an
 * earlier one is through, and a sample too large for the process is left out while its neighbour
 * still plays. The second check lowers the address space limit of the whole process for the length
 * of one reload, then lifts it again and expects the same large sample to sound from another
 * preset. The large file is mostly a hole, so the disk hardly notices it.
 */
#include "engine/sampler/SampleRoom.h"
#include "services/SystemMemory.h"
#include "tests/support/TestInstrument.h"

#if JUCE_LINUX

#include <filesystem>
#include <sys/resource.h>

/** What happens to an instrument that is larger than the memory. */
struct FullMemoryTests final : public juce::UnitTest
{
    FullMemoryTests() : juce::UnitTest ("Full memory", "engine") {}

    static constexpr juce::int64 megabyte = 1 << 20;

    /** The process may take so much more. */
    struct Limit
    {
        explicit Limit (juce::int64 numBytes)
        {
            // Kept first, because the destructor puts exactly this back.
            getrlimit (RLIMIT_AS, &old);
            // The first number in statm is the size of the whole address space in pages, which is
            // also what RLIMIT_AS counts, so the new limit leaves numBytes on top of what is
            // mapped already.
            const auto used = juce::File ("/proc/self/statm").loadFileAsString().getLargeIntValue() * juce::SystemStats::getPageSize();
            // The hard limit stays as it was: a process without privileges could not raise it
            // again, and the destructor would fail.
            const rlimit lower { (rlim_t) (used + numBytes), old.rlim_max };
            setrlimit (RLIMIT_AS, &lower);
        }

        ~Limit()    { setrlimit (RLIMIT_AS, &old); }

        rlimit old {};
    };

    /** A short buzz and silence that takes no room on the disk, and twice as much in memory as it claims there. */
    static juce::File writeLargeFile (const TestInstrument& instrument, juce::int64 numBytes)
    {
        const auto file = instrument.folder.getChildFile ("large.wav");

        {
            juce::FileOutputStream stream (file);
            stream << "RIFF";
            // A RIFF size leaves out its own first 8 bytes, so it is the 44 bytes of header less
            // 8, plus the data. Both sizes are cast to int, so numBytes has to stay below 2 GB.
            stream.writeInt ((int) numBytes + 36);
            stream << "WAVEfmt ";
            stream.writeInt (16);
            stream.writeShort (1); // PCM
            stream.writeShort (1); // mono
            stream.writeInt (44100);
            stream.writeInt (88200);
            stream.writeShort (2);
            stream.writeShort (16);
            stream << "data";
            stream.writeInt ((int) numBytes);

            // 50 samples up and 50 down make a square wave of 441 Hz, at about 0.49 of full scale,
            // for not quite half a second.
            for (int i = 0; i < 20000; ++i)
                stream.writeShort (i % 100 < 50 ? 16000 : -16000);
        }

        // The block above has closed the stream by now, so everything is written before the file
        // grows. The part added reads as zeros.
        std::filesystem::resize_file (file.getFullPathName().toStdString(), (std::uintmax_t) numBytes + 44);
        return file;
    }

    void runTest() override
    {
        testWaiting();
        testFullMemory();
    }

    void testWaiting()
    {
        beginTest ("a sound that waits for room hears of the others that have got theirs");

        SampleRoom room;
        const std::atomic<bool> cancelled { false };
        const auto half = getAvailableMemory() / 2;
        room.isGrowing = true;
        expect (room.take (half, cancelled));

        std::thread other ([&]
        {
            juce::Thread::sleep (60); // by then the one below waits
            room.fill (half);
        });

        // Together both requests come to 1.125 times what was available at the start (0.5 +
        // 0.625), so this one can't be met beside the first and has to wait for the other thread.
        expect (room.take (half + half / 4, cancelled));
        // Needed before the end of the scope: the thread uses room and half by reference, and
        // destroying a thread that wasn't joined ends the program.
        other.join();
    }

    void testFullMemory()
    {
        beginTest ("a sound that doesn't fit is left out and reported, the others play");

        TestInstrument instrument;
        instrument.addSample (writeLargeFile (instrument, 180 * megabyte));
        instrument.addSample (instrument.writeFile ("small.wav", TestInstrument::makeSine (440.0, 44100.0, 20000), 44100.0));
        int numLeftOut = 0;
        instrument.engine.setOnSamplesLeftOut ([&] (int numSamples) { numLeftOut = numSamples; });

        {
            // The 180 MB of 16-bit samples need 360 MB once loaded, more than the 340 on top of
            // the 512. The limit ends with this block, so playing and the second preset run
            // without it.
            const Limit limit ((512 + 340) * megabyte); // more than is kept free for others
            instrument.reload();
        }

        const auto* layer = instrument.engine.instrumentParameters.getCurrentPreset()->getAllLayerParameters()[0];
        expectEquals (numLeftOut, 1);
        expect (layer->getSampleParameters (0)->getValues().isLeftOut && ! layer->getSampleParameters (1)->getValues().isLeftOut);
        expectGreaterThan (instrument.play (4096, { { 0, TestInstrument::on (60) } }).getMagnitude (0, 4096), 0.1f);

        beginTest ("another preset with that sound finds the room that there is by then");

        auto other = instrument.getPreset().createCopy();
        auto layerOfOther = other.getChildWithName (IDs::LAYER);
        // Takes away the small sample, which was added last. What sounds below can then come from
        // the large one alone.
        layerOfOther.removeChild (layerOfOther.getNumChildren() - 1, nullptr);
        instrument.tree.appendChild (other, nullptr);
        instrument.engine.instrumentParameters.selectPreset (1);
        // Each try strikes the key anew, as the sample may arrive some time after the preset was
        // selected.
        expect (runMessagesUntil ([&]
        {
            return instrument.play (512, { { 0, TestInstrument::on (60) } }).getMagnitude (0, 512) > 0.1f;
        }));
    }
};

static FullMemoryTests fullMemoryTests;

#endif
