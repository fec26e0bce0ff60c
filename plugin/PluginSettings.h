#pragma once

/** The settings that controls of an exported interface move. The first ones sound; the plug-in only keeps the others in
    its presets. */
namespace Setting
{
enum Index
{
    filterType, filterCutoff, filterSlope,
    delayMix, delayTime, delayFeedback, delaySync, delayDivision,
    reverbMix, reverbSize, reverbDamping,
    chorusMix, chorusRate, chorusDepth,
    phaserMix, phaserRate, phaserDepth, phaserFeedback, phaserCentre,
    eqLowGain, eqLowFrequency, eqLowQ,
    eqMidGain, eqMidFrequency, eqMidQ,
    eqHighGain, eqHighFrequency, eqHighQ,
    distortionInput, distortionOutput, distortionMix,
    compressorThreshold, compressorRatio, compressorAttack, compressorRelease, compressorMakeup, compressorMix,
    drive, driveOn,
    roomIndex, roomMix,
    limiterOn,
    masterGain,
    numSounding,
    none = -1
};
}

struct PluginSetting
{
    enum Unit
    {
        number,       // as it is, also dB and Hz
        percent,      // presets may hold a fraction up to 1 instead
        milliseconds, // presets may hold seconds up to 1 instead
        choice,
        flag
    };

    /** How a control's 0 to 1 covers the range. */
    enum Shape
    {
        linear,
        logarithmic
    };

    Setting::Index index; // none for what is only kept in presets
    juce::Identifier property, otherProperty; // of a preset; the other one counts when the first is missing
    double standard;
    Unit unit;
    double lowest, highest;
    Shape shape = linear;
    double lowestValid = lowest, highestValid = 1.0e6; // of values that don't come from a control's position

    /** Above 1 the value is the setting itself. */
    double fromControl (float value) const;
    float toControl (double setting) const;

    double read (const juce::ValueTree& preset) const;
    void write (juce::ValueTree preset, double setting) const;

    /** A number that the setting can stand, whatever comes in. */
    double limit (double setting) const;
};

const PluginSetting& getSetting (int index);

/** The setting that a control's link id names, in any spelling that designers use; -1 when it names none. */
int findSetting (const juce::String& linkID);
