#pragma once

#include "controls/RButton.h"
#include "controls/RDropDown.h"
#include "controls/RDrumPad.h"
#include "controls/RFader.h"
#include "controls/RKeyboard.h"
#include "controls/RKnob.h"
#include "controls/RMeter.h"
#include "controls/RMidiMeter.h"
#include "controls/RSpectrumAnalyzer.h"
#include "controls/RStaticImage.h"
#include "controls/RVUMeter.h"
#include "controls/RVendorButton.h"

/** Makes runtime controls that look as their nodes say: the same ones for the designer's canvas and for the finished plug-in.

    The caller finds the pictures. Where one is missing, something else is drawn. Nodes may lack any property.
*/
namespace ControlFactory
{
    using LevelSource = std::function<float()>; // dB

    constexpr float idleOpacity = 0.45f; // of a control that does nothing in the chosen preset

    std::unique_ptr<RKnob> createKnob (const juce::ValueTree& node, const juce::Image& strip);
    std::unique_ptr<RFader> createFader (const juce::ValueTree& node, const juce::Image& cap);
    std::unique_ptr<RButton> createButton (const juce::ValueTree& node, juce::Image on, juce::Image off);
    std::unique_ptr<RMeter> createMeter (const juce::ValueTree& node, juce::Image on, juce::Image off, LevelSource, bool showFull);
    std::unique_ptr<RVUMeter> createVUMeter (const juce::ValueTree& node, juce::Image strip, LevelSource, bool showFirstFrame);
    std::unique_ptr<RMidiMeter> createMidiMeter (const juce::ValueTree& node, const juce::Image& on, const juce::Image& off,
                                                 juce::MidiKeyboardState&, bool useStoredState);
    std::unique_ptr<RKeyboard> createKeyboard (const juce::ValueTree& node, juce::MidiKeyboardState&);
    std::unique_ptr<RDrumPad> createDrumPad (const juce::ValueTree& node, const juce::Image&, juce::MidiKeyboardState&,
                                             bool useStoredState);
    std::unique_ptr<RStaticImage> createStaticImage (const juce::ValueTree& node, const juce::Image&);

    // For controls that follow their nodes' colours at once
    void applyLook (juce::Label&, const juce::ValueTree& node);
    void applyLook (RDropDown&, const juce::ValueTree& node);
    void applyLook (RSpectrumAnalyzer&, const juce::ValueTree& node);
    void applyLook (RVendorButton&, const juce::ValueTree& node);
}
