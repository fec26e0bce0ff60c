#pragma once

#include "mapping/MappingEditor.h"
#include "services/RUndoManager.h"
#include "services/SoundFiles.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"
#include "tests/support/TestInstrument.h"
#include "tests/support/TestMouse.h"

/** The sample page at its size in a new window, over an instrument that can be played. */
struct SamplePage : TestInstrument
{
    static constexpr double sampleRate = 48000.0;
    static constexpr int left = juce::ModifierKeys::leftButtonModifier, right = juce::ModifierKeys::rightButtonModifier,
                         shift = left | juce::ModifierKeys::shiftModifier, control = left | juce::ModifierKeys::ctrlModifier;

    SamplePage()
    {
        engine.prepare (sampleRate, 512);
        page.onPreviewFile = [this] (const juce::File& file) { previews.add (file.getFileNameWithoutExtension()); };
        page.onStopPreview = [this] { previews.add ("stop"); };
        RUndoManager::get()->clearUndoHistory();
    }

    ~SamplePage()    { RUndoManager::get()->clearUndoHistory(); }

    /** In the format that its name says, in a folder whose name holds no note. */
    juce::File write (const juce::String& name, const juce::AudioBuffer<float>& sound, double rate = sampleRate) const
    {
        const auto file = sounds.getChildFile (name);
        file.create();

        juce::AudioFormatManager formats;
        formats.registerBasicFormats();
        auto* format = formats.findFormatForFileExtension (file.getFileExtension());
        const std::unique_ptr<juce::AudioFormatWriter> writer (format->createWriterFor (
            file.createOutputStream().release(), rate, (unsigned int) sound.getNumChannels(), 24, {}, 0));
        writer->writeFromAudioSampleBuffer (sound, 0, sound.getNumSamples());
        return file;
    }

    juce::File writeSilence (const juce::String& name) const    { return write (name, makeSine (0.0, sampleRate, 100)); }

    static juce::AudioBuffer<float> read (const juce::File& file)
    {
        const auto reader = openSound (file);
        juce::AudioBuffer<float> sound ((int) reader->numChannels, (int) reader->lengthInSamples);
        reader->read (sound.getArrayOfWritePointers(), sound.getNumChannels(), 0, sound.getNumSamples());
        return sound;
    }

    /** Samples named "0", "1" and so on, on the keys from 60 up. They are no part of the undo history. */
    void addNumberedSamples (int count)
    {
        juce::Array<juce::File> files;

        for (int i = 0; i < count; ++i)
            files.add (writeSilence (juce::String (i) + ".wav"));

        page.loadSamples (files);
        RUndoManager::get()->clearUndoHistory();
    }

    PresetParameters& preset()              { return *engine.instrumentParameters.getCurrentPreset(); }
    LayerParameters& layer()                { return *preset().getLayerParameters (0); }
    SampleParameters& sample (int index)    { return *layer().getSampleParameters (index); }
    juce::String names()                    { return layer().getSampleNames().joinIntoString (" "); }

    static juce::String toText (juce::Range<int> range)
    {
        return juce::String (range.getStart()) + ".." + juce::String (range.getEnd());
    }

    juce::String selectedRows() const
    {
        juce::StringArray rows;

        for (const auto& row : page.sampleList.getSampleInfos())
            if (row.selected)
                rows.add (row.name);

        return rows.joinIntoString (" ");
    }

    /** With the mouse, so it has to be within reach. */
    void press (const juce::String& buttonText)
    {
        const auto* button = findButton (page, buttonText);
        drag (*button, button->getLocalBounds().getCentre(), button->getLocalBounds().getCentre());
    }

    void drag (const juce::Component& part, juce::Point<int> from, juce::Point<int> to, int modifiers = left)
    {
        const juce::ScopedValueSetter keys (juce::ModifierKeys::currentModifiers, juce::ModifierKeys (modifiers).withoutMouseButtons());
        mouse.press (page.getLocalPoint (&part, from), modifiers);
        mouse.dragTo (page.getLocalPoint (&part, from + (to - from) / 2));
        mouse.dragTo (page.getLocalPoint (&part, to));
        mouse.release();
        runPendingMessages();
    }

    static juce::Point<int> onRow (int row)    { return { 100, SampleList::headerHeight + row * SampleList::rowHeight + 10 }; }
    void clickRow (int row, int modifiers = left)    { drag (page.sampleList, onRow (row), onRow (row), modifiers); }

    static void choose (const juce::PopupMenu& menu, const juce::String& text)
    {
        for (juce::PopupMenu::MenuItemIterator items (menu); items.next();)
            if (items.getItem().text == text)
                items.getItem().action();

        runPendingMessages();
    }

    /** Title and message of the alert that is shown, which this button then closes. Empty when there is none. */
    static juce::String answer (const juce::String& buttonText, const juce::String& typed = {})
    {
        auto* alert = dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent());

        if (alert == nullptr)
            return {};

        for (auto* child : alert->getChildren())
            if (auto* field = dynamic_cast<juce::TextEditor*> (child))
                field->setText (typed);

        const auto text = alert->getDescription();
        alert->triggerButtonClick (buttonText);
        runPendingMessages();
        return text;
    }

    static void undo()    { RUndoManager::undoLast(); runPendingMessages(); }
    static void redo()    { RUndoManager::redoLast(); runPendingMessages(); }
    static int countUndoSteps()    { return RUndoManager::get()->getUndoDescriptions().size(); }

    static juce::Component& withWindowSize (juce::Component& component)
    {
        component.setSize (736, 752);
        return component;
    }

    ScopedHome home;
    const juce::File sounds = folder.getChildFile ("sounds");
    MappingEditor page { engine.instrumentParameters, keyboard };
    TestMouse mouse { withWindowSize (page) };
    juce::StringArray previews;
};
