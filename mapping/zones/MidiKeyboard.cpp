#include "mapping/zones/MidiKeyboard.h"

#include "mapping/MappingColours.h"

void MidiKeyboard::setRootNote (int note)
{
    if (std::exchange (rootNote, note) != note)
        repaint();
}

/** The names of the Cs, over the white keys beside them. */
void MidiKeyboard::paintOverChildren (juce::Graphics& g)
{
    g.setFont (juce::FontOptions (12.0f));
    g.setColour (findColour (textLabelColourId));

    for (int note = 0; note < 128; note += 12)
    {
        const auto area = getRectangleForKey (note).withWidth (5.0f * getKeyWidth()).reduced (2.0f);
        g.drawText (juce::MidiMessage::getMidiNoteName (note, true, true, getOctaveForMiddleC()), area,
                    juce::Justification::bottomLeft, false);
    }
}

/** The map scrolls, not the keys in it. */
void MidiKeyboard::mouseWheelMove (const juce::MouseEvent& event, const juce::MouseWheelDetails& wheel)
{
    Component::mouseWheelMove (event, wheel);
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

    RKeyboard::drawWhiteNote (note, g, area, isDown && note != rootNote, isOver, line, text);
}

void MidiKeyboard::drawBlackNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool isOver,
                                  juce::Colour fill)
{
    RKeyboard::drawBlackNote (note, g, area, isDown && note != rootNote, isOver,
                              note == rootNote ? MappingColours::highlight : fill);
}
