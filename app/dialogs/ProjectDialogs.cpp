#include "app/dialogs/ProjectDialogs.h"

#include "controls/FontLibrary.h"
#include "model/IDs.h"
#include "projects/ProjectAgreement.h"
#include "services/RLog.h"
#include "services/TextDecoding.h"

ProjectDialogs::ProjectDialogs (juce::ValueTree liveProject) : project (std::move (liveProject)) {}

void ProjectDialogs::importFont()
{
    fileDialog.open ("Import a .otf or .ttf font file", {}, "*.otf;*.ttf;", [this] (const juce::File& file) { addFont (file); });
}

void ProjectDialogs::addFont (const juce::File& file)
{
    if (! FontLibrary::importUserAssetFont (file))
    {
        RLog::log (file.getFullPathName()
                   + (FontLibrary::isValidFontFile (file) ? " can't be read as a font" : " is not a valid font file!"));
        alertBox.show ("Font Not Imported",
                       "'" + file.getFileName() + "' is no font that can be read. Use a file that ends in .ttf or .otf.",
                       juce::MessageBoxIconType::WarningIcon);
        return;
    }

    const auto& fonts = FontLibrary::getAssetFonts();
    const auto font = std::find_if (fonts.begin(), fonts.end(), [&file] (const auto& candidate) { return candidate.file == file; });

    project.getChildWithName (IDs::GUI).appendChild ({ IDs::IMPORTEDFONT,
                                                       { { IDs::importedFontName, font != fonts.end() ? font->fullName : "null" },
                                                                            { IDs::importedFontPath, file.getFullPathName() } } }, nullptr);
}

void ProjectDialogs::importEULA()
{
    fileDialog.open ("Import EULA as text file", {}, "*.txt; *.rtf; *.md", [this] (const juce::File& file) { storeEULA (file); });
}

void ProjectDialogs::storeEULA (const juce::File& file)
{
    if (! setProjectAgreement (project, loadText (file)))
        alertBox.show ("EULA Not Imported", "'" + file.getFileName() + "' holds no text that can be read.",
                       juce::MessageBoxIconType::WarningIcon);
}

void ProjectDialogs::showAbout()
{
    alertBox.show ("Vantrel", "developed by Feldmark\n\nFull Version: " VANTREL_VERSION, juce::MessageBoxIconType::InfoIcon);
}

void ProjectDialogs::showDebugInfo (const juce::String& info)
{
    alertBox.show ("Debug Information", info, juce::MessageBoxIconType::InfoIcon);
}
