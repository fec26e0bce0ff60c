#include "mapping/waveform/ZeroCrossings.h"
#include "model/instrument/SampleEncryption.h"
#include "services/FileUtil.h"
#include "tests/mapping/SamplePage.h"
#include "tests/support/FullDisk.h"

struct SampleEditingTests final : public juce::UnitTest
{
    SampleEditingTests() : UnitTest ("Waveform editor", "mapping") {}

    /** Each frame tells its place: from 0 up to 0.5 on the left, half of that on the right. */
    static juce::AudioBuffer<float> makeRamp (int numFrames)
    {
        juce::AudioBuffer<float> ramp (2, numFrames);

        for (int i = 0; i < numFrames; ++i)
            for (int channel = 0; channel < 2; ++channel)
                ramp.setSample (channel, i, 0.5f * (float) i / (float) numFrames / (float) (channel + 1));

        return ramp;
    }

    struct Scene : SamplePage
    {
        Scene (const juce::String& name, const juce::AudioBuffer<float>& sound, double rate = sampleRate)
            : file (write (name, sound, rate))
        {
            page.loadSamples ({ file });
            RUndoManager::get()->clearUndoHistory();
        }

        juce::String ranges()    { return toText (sample (0).getLoopRange()) + " " + toText (sample (0).getPlaybackRange()); }

        /** The left channel of a note of the sample. */
        std::vector<float> hear (int numFrames)
        {
            const auto key = sample (0).getRootNote();
            const auto sound = play (numFrames, { { 0, on (key) } });
            play (4800, { { 0, juce::MidiMessage::allSoundOff (1) } });
            return { sound.getReadPointer (0), sound.getReadPointer (0) + numFrames };
        }

        const juce::File file;
        AdvancedSampleEditor& editor = page.sampleEditor;
        WaveformViewport& view = editor.waveformView;
    };

    void runTest() override
    {
        testEdits();
        testFiles();
        testLoop();
        testWrongSample();
    }

    void expectText (const juce::String& actual, const char* expected)    { expectEquals (actual, juce::String (expected)); }

    void testEdits()
    {
        beginTest ("each edit, of each kind of file, is in a new file and is heard; undo brings the old sound back");

        constexpr int length = 48000;
        struct Case { const char* button; int newLength, frame; float value; };

        for (const auto* fileName : { "C3.wav", "C3.aiff", "C3.flac" })
        {
            for (const auto& c : { Case { "Normalize", length, 24000, 0.5f },
                                   Case { "Reverse", length, 12000, 0.375f },
                                   Case { "Trim", length / 2, 12000, 0.175f },
                                   Case { "Fade", length, 2400, 0.0125f },
                                   Case { "x2", 2 * length, length + 12000, 0.125f },
                                   Case { "x4", 4 * length, 3 * length + 12000, 0.125f } })
            {
                const auto what = fileName + juce::String (" ") + c.button;
                Scene scene (fileName, makeRamp (length));
                scene.reload();
                const auto gain = scene.hear (length)[24000] / 0.25f;

                scene.editor.loopStartSlider.setValue (0.1);
                scene.editor.loopEndSlider.setValue (0.6);
                const auto before = scene.tree.createCopy();
                const auto oldSize = scene.file.getSize();
                scene.press (c.button);

                const auto edited = scene.sample (0).getSampleAudioFile();
                const auto sound = Scene::read (edited);
                expectText (edited.getFileName(), "C3(2).wav");
                expectEquals ((int) openSound (edited)->bitsPerSample, 24);
                expectEquals (sound.getNumSamples(), c.newLength, what);
                expectWithinAbsoluteError (sound.getSample (0, c.frame), c.value, 2.0e-5f, what);
                expectWithinAbsoluteError (sound.getSample (1, c.frame), c.value / 2.0f, 2.0e-5f, what);

                const auto whole = "0.." + juce::String (c.newLength);
                expectEquals (scene.ranges(), whole + " " + whole, what);
                expect (scene.editor.loopStartSlider.getValue() < 0.0001 && scene.editor.loopEndSlider.getValue() > 0.9999, what);

                const auto isHeard = [&] (int frame, float value)
                {
                    const auto getValue = [&] { return scene.hear (frame + 1).back() / gain; };
                    return runMessagesUntil ([&] { return std::abs (getValue() - value) < 0.001f; });
                };

                expect (isHeard (c.frame, c.value), what);
                expect (runMessagesUntil ([&] { return scene.view.isOverviewComplete(); }), what);

                scene.undo();
                expect (scene.tree.isEquivalentTo (before) && scene.file.getSize() == oldSize, what);
                expect (isHeard (12000, 0.175f), what); // from the loop's start on
            }
        }

        beginTest ("an edit leaves old files, other samples and peaks above full scale alone; undo takes back no more");
        {
            SamplePage scene;
            auto loud = makeRamp (1000);
            loud.applyGain (4.0f);
            const auto file = scene.writeFile ("loud.wav", loud, SamplePage::sampleRate);
            scene.page.loadSamples ({ file, file });
            const auto before = scene.tree.createCopy();

            for (const auto* newFile : { "loud(2)", "loud(3)" })
            {
                scene.press ("Reverse");
                expectText (scene.names(), ("loud " + juce::String (newFile)).toRawUTF8());
            }

            const auto reversed = SamplePage::read (scene.folder.getChildFile ("loud(2).wav"));
            expectEquals (reversed.getSample (0, 0), loud.getSample (0, 999));
            expectEquals (SamplePage::read (file).getSample (0, 0), 0.0f);
            scene.undo();
            scene.undo();
            expect (scene.tree.isEquivalentTo (before));
        }

        beginTest ("lengths are exact; silence, an empty loop and one beyond the end leave the file alone");

        Scene scene ("C3.wav", makeRamp (1000), 44100.0);
        scene.press ("x4");
        expectText (scene.ranges(), "0..4000 0..4000");

        scene.editor.loopStartSlider.setValue (0.25);
        scene.editor.loopEndSlider.setValue (0.25);
        const auto edited = scene.sample (0).getSampleAudioFile();
        scene.press ("Trim");
        expect (scene.sample (0).getSampleAudioFile() == edited);

        scene.editor.loopEndSlider.setValue (0.5);
        scene.press ("Trim");
        scene.undo();
        expectText (scene.ranges(), "1000..2000 1000..2000");
        scene.press ("Trim");
        expectEquals (Scene::read (scene.sample (0).getSampleAudioFile()).getNumSamples(), 1000);

        scene.page.loadSamples ({ scene.writeSilence ("silence.aiff") });
        scene.press ("Normalize");
        expectText (scene.sample (1).getSampleAudioFile().getFileName(), "silence.aiff");
    }

    void testFiles()
    {
        beginTest ("an edit that can't be written keeps the old audio and says so");
        {
            Scene scene ("C3.wav", makeRamp (10000));
            const auto before = scene.tree.createCopy();

            {
                const FullDisk fullDisk (100000);
                scene.press ("x2");
            }

            expect (scene.answer ("OK").startsWith ("x2 failed"));
            expect (scene.tree.isEquivalentTo (before));
            expectEquals (Scene::read (scene.file).getNumSamples(), 10000);
            expectEquals (scene.sounds.getNumberOfChildFiles (juce::File::findFiles), 1);

            scene.press ("x2");
            expectEquals (scene.sounds.getNumberOfChildFiles (juce::File::findFiles), 2, "no more than the new one");
        }

        beginTest ("no namesake is overwritten, beside it or in the library, nor the rescue of another lost sample");
        {
            Scene scene ("C3.flac", makeRamp (1000));
            const auto neighbour = scene.writeSilence ("C3.wav");
            scene.press ("Reverse");
            expectEquals (Scene::read (neighbour).getNumSamples(), 100);

            const auto namesake = scene.home.createFile (FileUtil::getSampleLibraryFolder().getChildFile ("lost.wav").getFullPathName());
            juce::Array<juce::File> rescued;

            for (const auto index : { 1, 2 })
            {
                scene.page.loadSamples ({ scene.write ("lost.wav", makeRamp (1000 * index)) });
                scene.sounds.getChildFile ("lost.wav").deleteFile();
                scene.press ("Reverse");
                rescued.add (scene.sample (index).getSampleAudioFile());
            }

            for (const auto index : { 1, 2 })
            {
                const auto& file = rescued[index - 1];
                expect (file.isAChildOf (FileUtil::getSampleLibraryFolder()), file.getFullPathName());
                expect (! file.getFileName().startsWith ("lost"), "undo could find it in the lost one's place");
                expectEquals (Scene::read (file).getNumSamples(), 1000 * index);
            }

            expectText (namesake.loadFileAsString(), "x");
        }

        beginTest ("an encrypted sample becomes a plain one, in a file that outlasts the program");
        {
            Scene scene ("C3.wav", makeRamp (1000));
            auto& sample = scene.sample (0);
            juce::MemoryBlock bytes;
            scene.file.loadFileAsData (bytes);
            SampleEncryption::encryptBlock (bytes, "secret");
            sample.getEncryptedFile().create();
            sample.getEncryptedFile().replaceWithData (bytes.getData(), bytes.getSize());
            sample.setIsEncrypted (true);
            sample.setEncryptionKey ("secret");
            scene.file.deleteFile();

            scene.page.selectSample (0);
            scene.press ("x2");
            expect (! sample.isEncrypted() && sample.getEncryptionKey() == "none");
            expect (sample.getSampleAudioFile().isAChildOf (FileUtil::getSampleLibraryFolder()));
            expectEquals (Scene::read (sample.getSampleAudioFile()).getNumSamples(), 2000);
        }
    }

    void testLoop()
    {
        beginTest ("Auto Loop finds crossings and switches the loop on; attack and end stay, also when its markers move");

        constexpr int length = 100000;

        for (const auto frequency : { 110.3, 111.1, 112.7, 997.0 })
        {
            const auto tone = Scene::makeSine (frequency, Scene::sampleRate, length);
            const auto loop = ZeroCrossings::findLoop (tone);
            const auto step = [&] (int from, int to) { return tone.getSample (0, to) - tone.getSample (0, from); };
            expectWithinAbsoluteError (step (loop.getEnd() - 1, loop.getStart()), step (loop.getStart() - 1, loop.getStart()),
                                       std::abs (step (loop.getStart() - 1, loop.getStart())), "the sound runs on");
        }

        Scene scene ("C3.wav", Scene::makeSine (110.3, Scene::sampleRate, length));
        const auto sound = Scene::read (scene.file);
        const auto getJump = [&] (int frame) { return std::abs (sound.getSample (0, frame)); };

        scene.press ("Auto Loop");
        const auto found = scene.sample (0).getLoopRange();
        expect (juce::Range (length / 10, length * 9 / 10).contains (found) && found.getLength() > length * 0.79);
        expectLessThan (getJump (found.getStart()) + getJump (found.getEnd()), 0.015f);
        expect (scene.sample (0).getPlaybackRange() == juce::Range (0, length) && scene.sample (0).getValues().loopMode == 1);
        scene.undo();
        expect (scene.sample (0).getLoopRange() == juce::Range (0, length) && scene.sample (0).getValues().loopMode == 0);
        scene.redo();
        expectEquals (scene.countUndoSteps(), 1);

        scene.editor.loopStartSlider.setValue (0.2);
        expect (scene.sample (0).getLoopRange() == found.withStart (20000));
        expect (scene.sample (0).getPlaybackRange() == juce::Range (0, length));
        scene.undo();
        expectWithinAbsoluteError (scene.editor.loopStartSlider.getValue(), 0.1, 0.003);

        beginTest ("dragging a marker is one undo step; with Shift it ends on a crossing; it stops before the other one");

        const auto dragMarker = [&] (int frame, int beside, int toX, int modifiers)
        {
            scene.drag (scene.view, { scene.view.frameToPixel (frame) + beside, 50 }, { toX, 50 }, modifiers);
            return scene.sample (0).getLoopRange();
        };

        expect (dragMarker (found.getStart(), 13, 150, Scene::left) == found, "out of reach");

        const auto dropped = dragMarker (found.getStart(), 12, 150, Scene::left);
        expectWithinAbsoluteError (scene.view.frameToPixel (dropped.getStart()), 150, 1);
        expectGreaterThan (getJump (dropped.getStart()), 0.05f);
        expectEquals (scene.countUndoSteps(), 2);

        const auto snapped = dragMarker (dropped.getStart(), -5, 150, Scene::shift);
        expectLessThan (getJump (snapped.getStart()), 0.0075f);
        expectWithinAbsoluteError (snapped.getStart(), dropped.getStart(), 110);
        expectEquals (dragMarker (found.getEnd(), 0, -50, Scene::left).getEnd(), snapped.getStart() + length / 1000);
        expectEquals (scene.countUndoSteps(), 4);

        beginTest ("the markers show what plays; what a drag brings along goes back with it");
        {
            Scene dragged ("D3.wav", Scene::makeSine (110.3, Scene::sampleRate, length));
            const auto drag = [&] (int from, std::initializer_list<double> shares)
            {
                const auto at = [&] (int frame) { return dragged.page.getLocalPoint (&dragged.view, juce::Point (dragged.view.frameToPixel (frame), 50)); };
                dragged.mouse.press (at (from), Scene::left);

                for (const auto share : shares)
                    dragged.mouse.dragTo (at ((int) (share * length)));

                dragged.mouse.release();
                runPendingMessages();
            };
            const auto percent = [&]
            {
                juce::String text;

                for (const auto& range : { dragged.sample (0).getLoopRange(), dragged.sample (0).getPlaybackRange() })
                    text << juce::roundToInt (range.getStart() * 100.0 / length) << "-" << juce::roundToInt (range.getEnd() * 100.0 / length) << " ";

                return text.trimEnd();
            };
            const auto getFrame = [&] (double share) { return (int) (share * length); };

            drag (0, { 0.2 });
            expectText (percent(), "20-100 20-100");
            dragged.press ("Loop");
            drag (getFrame (0.2), { 0.05, 0.4 });
            expectText (percent(), "40-100 20-100");
            drag (getFrame (0.995), { 0.6 });
            expectText (percent(), "40-60 20-100");

            dragged.press ("Loop");
            expectWithinAbsoluteError (dragged.editor.loopStartSlider.getValue(), 0.2, 0.01, "the whole range plays");
            drag (getFrame (0.2), { 0.9, 0.3 });
            expectText (percent(), "40-60 30-100");
            drag (getFrame (0.3), { 0.5 });
            expectText (percent(), "50-60 50-100");
            dragged.undo();
            expectText (percent(), "40-60 30-100");
            dragged.press ("Loop");
            expectWithinAbsoluteError (dragged.editor.loopStartSlider.getValue(), 0.4, 0.01);
        }

        beginTest ("loop switch and round-robin group follow the selected sample");

        scene.page.loadSamples ({ scene.writeSilence ("second.wav") });
        expect (! findButton (scene.editor, "Loop")->getToggleState());
        expectText (scene.editor.rrStatusLabel.getText(), "Group 1 (2 samples)");
        scene.editor.rrGroupSlider.setValue (5.0);
        expectText (scene.editor.rrStatusLabel.getText(), "Group 5 (single sample)");
        scene.page.selectSample (0);
        expect (findButton (scene.editor, "Loop")->getToggleState() && scene.sample (0).getValues().loopMode == 1);
    }

    void testWrongSample()
    {
        beginTest ("with no sample selected, or in another preset, an edit touches no file");

        Scene scene ("C3.wav", makeRamp (1000));
        const auto second = scene.write ("D3.wav", makeRamp (2000)), third = scene.write ("E3.wav", makeRamp (3000));
        scene.page.loadSamples ({ second, third });
        scene.clickRow (1);
        scene.clickRow (1);
        scene.choose (scene.page.sampleList.createActionsMenu (0), "Remove Sample");
        scene.press ("x2");

        scene.clickRow (1);
        scene.engine.instrumentParameters.addPreset ("Second");
        scene.engine.instrumentParameters.selectPreset (1);
        scene.press ("x2");

        expectEquals (Scene::read (second).getNumSamples(), 2000);
        expectEquals (Scene::read (third).getNumSamples(), 3000);
    }
};

static SampleEditingTests sampleEditingTests;
