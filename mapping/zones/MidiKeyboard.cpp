#include "mapping/zones/MidiKeyboard.h"

#include "mapping/MappingColours.h"

void MidiKeyboard::setRootNote (int note)
{
    if (std::exchange (rootNote, note) != note)
        repaint();
}

bool MidiKeyboard::mouseDownOnKey (int note, const juce::MouseEvent& event)
{
    if (event.mods.isRightButtonDown() && rightClickOnMidiNote != nullptr)
        rightClickOnMidiNote (note);

    return true;
}

void MidiKeyboard::drawWhiteNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool isOver,
                                  juce::Colour line, juce::Colour text)
{
    if (note == rootNote)
    {
        g.setColour (MappingColours::highlight);
        g.fillRect (area);
    }

    MidiKeyboardComponent::drawWhiteNote (note, g, area, isDown && note != rootNote, isOver, line, text);
}

void MidiKeyboard::drawBlackNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool isOver,
                                  juce::Colour fill)
{
    MidiKeyboardComponent::drawBlackNote (note, g, area, isDown && note != rootNote, isOver,
                                          note == rootNote ? MappingColours::highlight : fill);
}
