#pragma once

/** The name of a recording in a plug-in or pack. Customers' songs and presets keep it and are opened with each later version,
    so it never comes to mean another recording, and its form can't change:

        C3_<fingerprint>.wav                   the file's own name and what is in it
        C3_<original>(2)_<fingerprint>.wav     an edited form: "C3(2).wav" lay beside the "C3.wav" of that fingerprint
        C3(2)_<fingerprint>.wav                one whose original was gone
*/
struct RecordingName
{
    explicit RecordingName (const juce::String& fileName);

    /** Reads the whole file, which may be a copy of the one that has the name. Empty when that fails or is stopped. A shipped
        recording keeps its name. */
    static juce::String createFor (const juce::File&, const juce::String& fileName, const std::function<bool()>& shouldStop = {});

    /** Whether this is the edited form that a song needs when the recording it names is gone. */
    enum class Kinship { none, possible, certain };
    Kinship isEditOf (const RecordingName& lost) const;

    juce::String title, extension;   // "C3" and ".wav"
    int edit = 0;                    // the number in brackets; 0 for a recording of its own
    juce::String original;           // the fingerprint of what was edited, or its own; empty when unknown
    juce::String fingerprint;        // empty in a name that neither export nor pack has given
};
