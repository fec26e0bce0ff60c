#pragma once

/** The three bands of the equaliser and the Visual EQ.

    The interface's Visual EQ also draws the equaliser, so a preset's state for it holds a band for each of the three. Such
    a band is marked: while the Visual EQ is on it is the one that sounds, else the equaliser's own. Message thread. */
enum class EqualizerBand { low, mid, high };

/** Brings a changed property of the equaliser's band into the preset's Visual EQ; the first time, the whole band. A band
    there that the user has put to another use stays as it is. */
void showInVisualEQ (juce::ValueTree preset, EqualizerBand band, const juce::Identifier& changed);
bool isShownInVisualEQ (const juce::ValueTree& preset, EqualizerBand band);

/** Frequency, gain and Q of the marked band, if there is one. Switched off, it has no gain. */
std::optional<std::array<double, 3>> readFromVisualEQ (const juce::ValueTree& preset, EqualizerBand band);

/** A preset without a switch or state of its own has it on. */
bool isVisualEQOn (const juce::ValueTree& preset);
void setVisualEQOn (juce::ValueTree preset, bool isOn);

/** Gives a preset from before the Visual EQ the state for it that its equalisers ask for. */
void bridgeLegacyFXStateToVisualEQ (juce::ValueTree preset);
