#include "plugin/effects/LinkSpelling.h"

#include "model/instrument/Catalogue.h"
#include "model/links/ModuleLink.h"

#include <array>
#include <unordered_map>

namespace
{
    /** Ids that are spelled like neither property nor display name, and words that give a parameter away; the first line
        that fits counts. */
    struct Spelling
    {
        std::array<const char*, 3> words;
        Index::CatalogueIndex parameter;
        bool isWhole = false;

        bool fits (const juce::String& id) const
        {
            if (isWhole)
                return id == words[0];

            return std::all_of (words.begin(), words.end(), [&] (auto* word) { return word == nullptr || id.contains (word); });
        }
    };

    constexpr Spelling spellings[]
    {
        { { "convolutionreverbird" }, Index::convReverbIR, true },
        { { "eqlowfreq" }, Index::eqLowFc, true },
        { { "eqmidfreq" }, Index::eqMidFc, true },
        { { "eqhighfreq" }, Index::eqHighFc, true },
        { { "filterfrequency" }, Index::filterCutoff, true },
        { { "voicemode" }, Index::synthMode, true },
        { { "glide" }, Index::glideTime, true },
        { { "mastergain" }, Index::gain, true },
        { { "mastergaindb" }, Index::gain, true },

        { { "monopoly" }, Index::synthMode },
        { { "portamento" }, Index::glideTime },

        { { "delay", "mix" }, Index::delayMix },
        { { "delay", "time" }, Index::delayTimeMSec },
        { { "delay", "rate" }, Index::delayTimeMSec },
        { { "delay", "feedback" }, Index::delayFeedbackPct },
        { { "delay", "sync" }, Index::delaySync },
        { { "delay", "division" }, Index::delayDivision },
        { { "dist", "input" }, Index::distInputGain },
        { { "dist", "output" }, Index::distOutputGain },
        { { "dist", "mix" }, Index::distFilterGain },
        { { "dist", "filter", "freq" }, Index::distFilterFrequency },
        { { "dist", "filter" }, Index::distFilterGain },
        { { "reverb", "convolution", "ir" }, Index::convReverbIR },
        { { "reverb", "convolution", "mix" }, Index::convReverbMix },
        { { "reverb", "mix" }, Index::reverbMix },
        { { "reverb", "size" }, Index::reverbSize },
        { { "reverb", "time" }, Index::reverbSize },
        { { "reverb", "damp" }, Index::reverbDamping },
        { { "chorus", "mix" }, Index::chorusMix },
        { { "chorus", "rate" }, Index::chorusRate },
        { { "chorus", "depth" }, Index::chorusDepth },
        { { "phaser", "mix" }, Index::phaserMix },
        { { "phaser", "rate" }, Index::phaserRate },
        { { "phaser", "depth" }, Index::phaserDepth },
        { { "phaser", "feed" }, Index::phaserFeedback },
        { { "phaser", "center" }, Index::phaserCenterFreq }
    };

    juce::String toLettersAndDigits (const juce::String& linkID)
    {
        juce::String result;

        for (auto text = linkID.getCharPointer(); ! text.isEmpty();)
            if (const auto character = text.getAndAdvance(); juce::CharacterFunctions::isLetterOrDigit (character))
                result += juce::CharacterFunctions::toLowerCase (character);

        return result;
    }

    /** By letters and digits alone; -1 when it is no parameter's property or display name. */
    int findName (const juce::String& name)
    {
        static const auto indices = []
        {
            std::unordered_map<juce::String, int> result;

            for (int i = 0; i < numInstParams; ++i)
                result.emplace (toLettersAndDigits (instIDs[(size_t) i].toString()), i);

            for (int i = 0; i < numInstParams; ++i)
                result.emplace (toLettersAndDigits (linkIDs[(size_t) i]), i); // never replaces a property's name

            return result;
        }();

        const auto found = indices.find (name);
        return found != indices.end() ? found->second : -1;
    }

    int findParameter (const juce::String& linkID)
    {
        const auto id = toLettersAndDigits (linkID);

        if (const auto index = findName (id); index >= 0)
            return index;

        for (const auto& spelling : spellings)
            if (spelling.fits (id))
                return spelling.parameter;

        return -1;
    }
}

juce::String resolveLinkSpelling (const juce::String& linkID)
{
    if (ModuleLink::isModuleLink (linkID))
    {
        const auto link = ModuleLink::parse (linkID);
        return link.moduleId.isEmpty() ? resolveLinkSpelling (link.parameter) : linkID;
    }

    const auto index = findParameter (linkID);
    return index >= 0 ? instIDs[(size_t) index].toString() : linkID;
}
