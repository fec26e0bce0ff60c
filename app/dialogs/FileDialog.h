#pragma once

/** Lets the user choose a file, one dialog at a time: a new one closes the last, and so does the end of this object. */
class FileDialog
{
public:
    using OnChosen = std::function<void (juce::File)>; // not called when the user cancels

    void open (const juce::String& title, const juce::File& start, const juce::String& patterns, OnChosen);
    void openFolder (const juce::String& title, const juce::File& start, OnChosen);

    /** The file gets this extension, such as ".vntrl". Asks before an existing one is replaced. */
    void save (const juce::String& title, const juce::File& start, const juce::String& extension, OnChosen);

private:
    void launch (const juce::String& title, const juce::File& start, const juce::String& patterns, int flags, OnChosen);

    std::unique_ptr<juce::FileChooser> chooser;

    JUCE_DECLARE_WEAK_REFERENCEABLE (FileDialog)
};
