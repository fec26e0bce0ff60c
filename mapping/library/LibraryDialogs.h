#pragma once

#include "mapping/library/SampleLibrary.h"
#include "widgets/dialogs/AlertBox.h"

/** The menus and questions with which the user renames, deletes and makes things in the sample library. */
class LibraryDialogs
{
public:
    explicit LibraryDialogs (const SampleLibrary& libraryToChange) : library (libraryToChange) {}

    /** For a file or a folder. */
    juce::PopupMenu createContextMenu (const juce::File& item);

    void createNewFolder (const juce::File& parent);

    std::function<void (juce::File oldName, juce::File newName)> onRenamed;

    /** Something was made or deleted, if only in part. */
    std::function<void (juce::File item)> onChanged;

private:
    void askForName (const juce::String& title, const juce::String& message, const AlertBox::Field&, const juce::String& agreeText,
                     std::function<void (const juce::String&)> onNamed);
    void rename (const juce::File& item, bool isFolder);
    void remove (const juce::File& item, bool isFolder);
    void warn (const juce::String& title, const juce::String& message);

    const SampleLibrary& library;
    AlertBox question, warning;

    JUCE_DECLARE_WEAK_REFERENCEABLE (LibraryDialogs)
};
