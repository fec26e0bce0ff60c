#include "model/instrument/RecordingName.h"

#include "services/FileFingerprint.h"
#include "services/FileUtil.h"

namespace
{
    /** Takes "_0123456789abcdef" off the end. Empty when there is none. */
    juce::String takeFingerprint (juce::String& stem)
    {
        const auto end = stem.getLastCharacters (17);

        if (end.length() < 17 || end[0] != '_' || ! end.substring (1).containsOnly ("0123456789abcdef"))
            return {};

        stem = stem.dropLastCharacters (17);
        return end.substring (1);
    }

    /** Takes "(2)" off the end, which the sample editor gives to what it writes beside a file. 0 when there is none: the files
        "Snare (1)" and "Snare (2)" are recordings of their own, numbered by a file manager. */
    int takeEdit (juce::String& stem)
    {
        const auto start = stem.lastIndexOfChar ('(');
        const auto number = stem.substring (start + 1).dropLastCharacters (1);

        if (start < 1 || stem[start - 1] == ' ' || ! stem.endsWithChar (')')
             || ! number.containsOnly ("0123456789") || number.getIntValue() < 2)
            return 0;

        stem = stem.substring (0, start);
        return number.getIntValue();
    }

    /** An edited form is always a WAV file, its original need not be one. */
    juce::File findOriginal (const juce::File& edited)
    {
        auto stem = edited.getFileNameWithoutExtension();
        takeEdit (stem);
        juce::File found;

        for (const auto* extension : { ".wav", ".aif", ".aiff", ".flac", ".ogg", ".mp3" })
        {
            for (const auto& ending : { juce::String (extension), juce::String (extension).toUpperCase() })
            {
                if (const auto file = edited.getSiblingFile ("./" + stem + ending); file.existsAsFile())
                {
                    if (found != juce::File() && file.getFileIdentifier() != found.getFileIdentifier())
                        return {}; // it may be either's

                    found = file;
                }
            }
        }

        return found;
    }
}

RecordingName::RecordingName (const juce::String& fileName)
    : title (fileName.contains (".") ? fileName.upToLastOccurrenceOf (".", false, false) : fileName),
      extension (fileName.substring (title.length()))
{
    fingerprint = takeFingerprint (title);
    edit = takeEdit (title);

    // shipped recordings are edited again
    for (auto next = takeFingerprint (title); next.isNotEmpty(); next = takeFingerprint (title))
    {
        original = next;
        takeEdit (title);
    }

    if (edit == 0)
        original = fingerprint;
}

juce::String RecordingName::createFor (const juce::File& file, const juce::String& fileName, const std::function<bool()>& shouldStop)
{
    constexpr size_t longestName = 240; // bytes; systems allow 255
    const auto fingerprint = getFingerprint (file, shouldStop);
    RecordingName name (fileName);

    if (fingerprint.isEmpty())
        return {};

    if (name.fingerprint == fingerprint)
        return FileUtil::safePathPart (fileName);

    juce::String ending;

    if (name.edit > 0)
    {
        if (name.original.isEmpty())
            name.original = getFingerprint (findOriginal (file.getSiblingFile ("./" + fileName)), shouldStop);

        ending << (name.original.isEmpty() ? "" : "_") << name.original << "(" << name.edit << ")";
    }

    ending << "_" << fingerprint << name.extension;

    while (name.title.isNotEmpty() && (name.title + ending).getNumBytesAsUTF8() > longestName)
        name.title = name.title.dropLastCharacters (1);

    return FileUtil::safePathPart (name.title + ending);
}

RecordingName::Kinship RecordingName::isEditOf (const RecordingName& lost) const
{
    if (edit == 0 || fingerprint.isEmpty() || lost.fingerprint.isEmpty())
        return Kinship::none;

    if (original.isNotEmpty() && lost.original.isNotEmpty())
        return original == lost.original ? Kinship::certain : Kinship::none;

    return title.equalsIgnoreCase (lost.title) ? Kinship::possible : Kinship::none;
}
