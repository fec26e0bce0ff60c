#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** Names of the Visual EQ's state below a preset and of its control. Some texts also stand in IDs:
    never open both namespaces with `using`. */
namespace Vantrel::VisualEQIDs
{
// Node types
inline const juce::Identifier parametricEQ { "ParametricEQ" };
inline const juce::Identifier visualEQ { "VisualEQ" };
inline const juce::Identifier band { "Band" };
inline const juce::Identifier graphicEQ { "GraphicEQ" };
inline const juce::Identifier dynamicEQ { "DynamicEQ" };
inline const juce::Identifier multibandDynamics { "MultibandDynamics" };
inline const juce::Identifier transientShaper { "TransientShaper" };
inline const juce::Identifier visualOptions { "VisualOptions" };
inline const juce::Identifier crossover { "crossover" };

// Look, in the state and on the control
inline const juce::Identifier enabled { "enabled" };
inline const juce::Identifier displayMode { "displayMode" };
inline const juce::Identifier useOpenGL { "useOpenGL" };
inline const juce::Identifier showSpectrum { "showSpectrum" };
inline const juce::Identifier showPreEQ { "showPreEQ" };
inline const juce::Identifier showPostEQ { "showPostEQ" };
inline const juce::Identifier spectrumOpacity { "spectrumOpacity" };
inline const juce::Identifier showSpectrogram { "showSpectrogram" };
inline const juce::Identifier enableGlow { "enableGlow" };
inline const juce::Identifier glowIntensity { "glowIntensity" };

// Look, on the control only
inline const juce::Identifier spectrogramOpacity { "spectrogramOpacity" };
inline const juce::Identifier enableGradient { "enableGradient" };
inline const juce::Identifier gradientOpacity { "gradientOpacity" };
inline const juce::Identifier enableAnimations { "enableAnimations" };
inline const juce::Identifier animationSpeed { "animationSpeed" };
inline const juce::Identifier backgroundColor { "backgroundColor" };
inline const juce::Identifier gridColor { "gridColor" };
inline const juce::Identifier curveColor { "curveColor" };
inline const juce::Identifier glowColor { "glowColor" };
inline const juce::Identifier spectrumColor { "spectrumColor" };
inline const juce::Identifier nodeColor { "nodeColor" };
inline const juce::Identifier nodeActiveColor { "nodeActiveColor" };

// Parametric bands
inline const juce::Identifier bandEnabled { "bandEnabled" };
inline const juce::Identifier type { "type" };
inline const juce::Identifier bandType { "bandType" };
inline const juce::Identifier frequency { "frequency" };
inline const juce::Identifier gain { "gain" };
inline const juce::Identifier q { "q" };

// Graphic equaliser; its gains are stored as gain0 to gain30
inline const juce::Identifier preset { "preset" };
inline const juce::Identifier gains { "gains" };

// Dynamic equaliser and multiband dynamics
inline const juce::Identifier threshold { "threshold" };
inline const juce::Identifier ratio { "ratio" };
inline const juce::Identifier attack { "attack" };
inline const juce::Identifier release { "release" };
inline const juce::Identifier maxGain { "maxGain" };
inline const juce::Identifier mode { "mode" };
inline const juce::Identifier numBands { "numBands" };
inline const juce::Identifier crossoverFreq { "crossoverFreq" };
inline const juce::Identifier knee { "knee" };
inline const juce::Identifier makeupGain { "makeupGain" };
inline const juce::Identifier autoMakeup { "autoMakeup" };
inline const juce::Identifier solo { "solo" };
inline const juce::Identifier mute { "mute" };

// Transient shaper
inline const juce::Identifier attackAmount { "attackAmount" };
inline const juce::Identifier sustainAmount { "sustainAmount" };
inline const juce::Identifier attackTime { "attackTime" };
inline const juce::Identifier releaseTime { "releaseTime" };
inline const juce::Identifier outputGain { "outputGain" };
}
