#include "export/compile/BuildProgress.h"

std::optional<float> readPercentage (const juce::String& line)
{
    const auto before = line.substring (0, line.indexOfChar ('%'));
    const auto digits = before.substring (before.trimCharactersAtEnd ("0123456789").length());

    if (digits.isEmpty())
        return {};

    return juce::jmin (1.0f, digits.getFloatValue() / 100.0f);
}

juce::String getProgressPhrase (float progress, const juce::String& step)
{
    struct Phrase { std::vector<const char*> words; float from; const char* text; };

    static const std::vector building { "building", "compiling", "target" };
    static const Phrase phrases[] // the first that fits
    {
        { { "" },                         0.995f, "Launch sequence complete. Plugin cleared for orbit." },
        { { "project directory" },        0.0f,   "Opening the neon launch bay..." },
        { { "template" },                 0.0f,   "Cloning the control deck..." },
        { { "cmakelists", "generating" }, 0.0f,   "Writing the star map..." },
        { { "embedding" },                0.0f,   "Packing presets into the cargo hold..." },
        { { "resources" },                0.0f,   "Loading samples and artwork into the matter vault..." },
        { { "configure", "cmake" },       0.0f,   "Aligning quantum build matrices..." },
        { building,                       0.82f,  "Polishing the VST3 hull..." },
        { building,                       0.75f,  "Teaching knobs their flight paths..." },
        { building,                       0.68f,  "Calibrating DSP warp coils..." },
        { building,                       0.0f,   "Firing up photon generators..." },
        { { "copying output" },           0.0f,   "Sealing the plugin capsule..." },
        { { "installing" },               0.0f,   "Docking with the system plugin bay..." }
    };

    for (const auto& phrase : phrases)
        for (const auto* word : phrase.words)
            if (juce::jmax (0.0f, progress) >= phrase.from && (*word == 0 || step.containsIgnoreCase (word)))
                return phrase.text;

    return "Running final systems check...";
}
