#include "app/dialogs/FileDialog.h"

using Browser = juce::FileBrowserComponent;

void FileDialog::launch (const juce::String& title, const juce::File& start, const juce::String& patterns, int flags, OnChosen onChosen)
{
    chooser = std::make_unique<juce::FileChooser> (title, start, patterns);
    chooser->launchAsync (flags, [onChosen = std::move (onChosen)] (const juce::FileChooser& finished)
    {
        const auto file = finished.getResult();
        const auto report = onChosen; // which may open the next dialog, and end this one

        if (file != juce::File())
            report (file);
    });
}

void FileDialog::open (const juce::String& title, const juce::File& start, const juce::String& patterns, OnChosen onChosen)
{
    launch (title, start, patterns, Browser::openMode | Browser::canSelectFiles, std::move (onChosen));
}

void FileDialog::openFolder (const juce::String& title, const juce::File& start, OnChosen onChosen)
{
    launch (title, start, {}, Browser::openMode | Browser::canSelectDirectories, std::move (onChosen));
}

void FileDialog::save (const juce::String& title, const juce::File& start, const juce::String& extension, OnChosen onChosen)
{
   #if JUCE_MAC
    constexpr int ownWarning = 0; // the system's dialog asks
   #else
    constexpr int ownWarning = Browser::warnAboutOverwriting;
   #endif

    launch (title, start, "*" + extension, Browser::saveMode | Browser::canSelectFiles | ownWarning,
            [self = juce::WeakReference<FileDialog> (this), extension, onChosen] (const juce::File& chosen)
    {
        const auto file = chosen.withFileExtension (extension);

        if (file == chosen || ! file.existsAsFile())
        {
            onChosen (file);
            return;
        }

        // nobody has asked about this one
        juce::AlertWindow::showOkCancelBox (juce::MessageBoxIconType::WarningIcon, "File already exists",
                                            "There's already a file called: " + file.getFullPathName() + "\n\nDo you want to replace it?", "Replace", "Cancel", nullptr,
                                            juce::ModalCallbackFunction::create ([self, file, onChosen] (int result)
        {
            if (result == 1 && self != nullptr)
                onChosen (file);
        }));
    });
}
