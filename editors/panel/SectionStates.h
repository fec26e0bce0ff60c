#pragma once

/** Which sections of a panel the user keeps open, by title, and the file that holds this between sessions. */
class SectionStates
{
public:
    /** What a value in the file that is neither 0 nor 1 means. */
    enum class OtherValues { open, closed };

    /** Without a file: for this session only. */
    SectionStates() = default;

    /** Reads the file of the panel with this folder in the user's application data, if there is one. */
    SectionStates (const juce::String& folderName, OtherValues);

    static juce::File getStateFile (const juce::String& folderName);

    bool isOpen (const juce::String& title, bool whenUnknown) const;
    void setOpen (const juce::String& title, bool isOpen)    { states[title] = isOpen; }

    /** A failure costs nothing but this convenience, so none is reported. */
    void save() const;

private:
    const juce::File file {};
    std::map<juce::String, bool> states;
};
