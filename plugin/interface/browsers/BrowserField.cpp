#include "plugin/interface/browsers/BrowserField.h"

#include "controls/ClickFocus.h"
#include "plugin/interface/browsers/BrowserColours.h"
#include "services/XmlText.h"

BrowserField::BrowserField (const juce::String& placeholder) : TextEditor (placeholder)
{
    setColour (backgroundColourId, BrowserColours::background);
    setColour (outlineColourId, BrowserColours::outline);
    setColour (textColourId, BrowserColours::text);
    setInputRestrictions (longestTypedText); // songs hold what is typed here
    setJustification (juce::Justification::centredLeft);
    setIndents (4, 0);
    setTextToShowWhenEmpty (placeholder, juce::Colours::grey);
}

void BrowserField::mouseUp (const juce::MouseEvent& event)
{
    TextEditor::mouseUp (event);
    takeFocusAfterClick (*this); // no field could be chosen with the mouse otherwise
}
