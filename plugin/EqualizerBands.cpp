#include "plugin/EqualizerBands.h"

#include "model/FiniteValue.h"
#include "model/IDs.h"
#include "model/visualeq/VisualEQIDs.h"
#include "model/visualeq/VisualEQLinking.h"

#include <array>

namespace VisualEQIDs = Vantrel::VisualEQIDs;

namespace
{
    const juce::Identifier showsEqualizer { "showsEqualizer" }; // the mark

    enum { bell, lowShelf, highShelf };

    /** Where a band's values stand in a preset, and which band of the Visual EQ shows it. */
    struct Band
    {
        juce::Identifier frequency, gain, q;
        float standardFrequency;
        int place, type;

        bool isIn (const juce::ValueTree& preset) const
        {
            return preset.hasProperty (frequency) || preset.hasProperty (gain) || preset.hasProperty (q);
        }
    };

    const Band& getBand (EqualizerBand band)
    {
        static const std::array bands { Band { IDs::eqLowFc, IDs::eqLowGain, IDs::eqLowQ, 125.0f, 0, lowShelf },
                                        Band { IDs::eqMidFc, IDs::eqMidGain, IDs::eqMidQ, 1000.0f, 2, bell },
                                        Band { IDs::eqHighFc, IDs::eqHighGain, IDs::eqHighQ, 8000.0f, 4, highShelf } };
        return bands[(size_t) band];
    }

    juce::ValueTree getShownBand (const juce::ValueTree& preset, int place)
    {
        return preset.getChildWithName (IDs::visualEQState).getChildWithName (VisualEQIDs::parametricEQ).getChild (place);
    }

    /** All three values, or the one that the preset holds under that property. */
    void writeValues (const Band& band, const juce::ValueTree& preset, const juce::Identifier& only = {})
    {
        const auto copy = [&] (const juce::Identifier& from, const juce::Identifier& to, float standard, float lowest, float highest)
        {
            if (only.isNull() || only == from)
                getShownBand (preset, band.place)
                    .setProperty (to, juce::jlimit (lowest, highest, getFiniteValue (preset, from, standard)), nullptr);
        };

        copy (band.frequency, VisualEQIDs::frequency, band.standardFrequency, 20.0f, 20000.0f);
        copy (band.gain, VisualEQIDs::gain, 0.0f, -24.0f, 24.0f);
        copy (band.q, VisualEQIDs::q, 0.707f, 0.1f, 20.0f);
    }

    void write (const Band& band, juce::ValueTree preset, int type, const juce::Identifier& only = {})
    {
        Vantrel::VisualEQLinking::ensureState (preset);

        getShownBand (preset, band.place).setProperty (VisualEQIDs::enabled, true, nullptr)
                                         .setProperty (VisualEQIDs::bandEnabled, true, nullptr)
                                         .setProperty (VisualEQIDs::type, type, nullptr)
                                         .setProperty (VisualEQIDs::bandType, type, nullptr);
        writeValues (band, preset, only);
    }

    void mark (const juce::ValueTree& preset, const Band& band)
    {
        getShownBand (preset, band.place).setProperty (showsEqualizer, true, nullptr);
    }
}

bool isShownInVisualEQ (const juce::ValueTree& preset, EqualizerBand band)
{
    return getShownBand (preset, getBand (band).place)[showsEqualizer];
}

std::optional<std::array<double, 3>> readFromVisualEQ (const juce::ValueTree& preset, EqualizerBand band)
{
    if (! isShownInVisualEQ (preset, band))
        return {};

    const auto shown = getShownBand (preset, getBand (band).place);

    return std::array<double, 3> { shown[VisualEQIDs::frequency],
                                   shown.getProperty (VisualEQIDs::enabled, true) ? (double) shown[VisualEQIDs::gain] : 0.0,
                                   shown[VisualEQIDs::q] };
}

void showInVisualEQ (juce::ValueTree preset, EqualizerBand band, const juce::Identifier& changed)
{
    const auto isOn = isVisualEQOn (preset);
    Vantrel::VisualEQLinking::ensureState (preset);

    const auto place = getShownBand (preset, getBand (band).place);
    const int type = place[VisualEQIDs::type];

    if (isShownInVisualEQ (preset, band))
    {
        write (getBand (band), preset, type, changed); // its other values may have been dragged there
    }
    else if (std::abs ((float) place[VisualEQIDs::gain]) < 0.01f && type <= highShelf) // without effect so far
    {
        write (getBand (band), preset, getBand (band).type);
        mark (preset, getBand (band));
    }

    setVisualEQOn (preset, isOn);
}

bool isVisualEQOn (const juce::ValueTree& preset)
{
    return preset.getProperty (IDs::visualEQEnabled, preset.getChildWithName (IDs::visualEQState).getProperty (VisualEQIDs::enabled, true));
}

void setVisualEQOn (juce::ValueTree preset, bool isOn)
{
    preset.setProperty (IDs::visualEQEnabled, isOn, nullptr);
    preset.getChildWithName (IDs::visualEQState).setProperty (VisualEQIDs::enabled, isOn, nullptr);
}

void bridgeLegacyFXStateToVisualEQ (juce::ValueTree preset)
{
    if (! preset.isValid() || preset.getChildWithName (IDs::visualEQState).isValid())
        return;

    static const Band parametric { "parametricEQFc", "parametricEQGain", "parametricEQQ", 1000.0f, 2, bell };
    static const std::array<juce::Identifier, 3> graphic { "graphicEQLow", "graphicEQMid", "graphicEQHigh" };

    const auto& low = getBand (EqualizerBand::low);
    const auto& mid = getBand (EqualizerBand::mid);
    const auto& high = getBand (EqualizerBand::high);
    const auto hasGraphic = std::any_of (graphic.begin(), graphic.end(), [&] (const auto& id) { return preset.hasProperty (id); });

    if (! (low.isIn (preset) || mid.isIn (preset) || high.isIn (preset) || parametric.isIn (preset) || hasGraphic))
        return;

    const bool isOn = preset[IDs::visualEQEnabled];

    const auto show = [&] (const Band& band)
    {
        if (band.isIn (preset))
        {
            write (band, preset, band.type);
            mark (preset, band);
        }
    };

    show (low);
    show (high);

    if (parametric.isIn (preset))
        write (parametric, preset, bell); // an equaliser of its own: both sound
    else
        show (mid);

    if (hasGraphic)
    {
        constexpr std::array rangeOfBand { 0, 0, 0, 1, 1, 1, 1, 2, 2, 2 };

        for (size_t i = 0; i < rangeOfBand.size(); ++i)
        {
            const auto gain = getFiniteValue (preset, graphic[(size_t) rangeOfBand[i]], 0.0f);
            Vantrel::VisualEQLinking::setControlValue (preset, "veq:graphic:" + juce::String (i),
                                                       juce::jlimit (0.0f, 1.0f, (gain + 12.0f) / 24.0f));
        }
    }

    Vantrel::VisualEQLinking::ensureState (preset);
    setVisualEQOn (preset, isOn);
}
