#include "plugin/interface/browsers/BrowserField.h"

#include "plugin/interface/browsers/BrowserColours.h"

BrowserField::BrowserField (const juce::String& placeholder) : TextEditor (placeholder)
{
    setColour (backgroundColourId, BrowserColours::background);
    setColour (outlineColourId, BrowserColours::outline);
    setColour (textColourId, BrowserColours::text);
    setJustification (juce::Justification::centredLeft);
    setIndents (4, 0);
    setTextToShowWhenEmpty (placeholder, juce::Colours::grey);
}

void BrowserField::mouseUp (const juce::MouseEvent& event)
{
    TextEditor::mouseUp (event);

    // Some window managers give the keyboard to the host's window at every click. When it comes back a moment later, the
    // framework hands it to whatever had it before the click, and no field could be chosen with the mouse.
    juce::Timer::callAfterDelay (30, [field = SafePointer (this)]
    {
        if (field != nullptr && field->isShowing() && ! field->isCurrentlyBlockedByAnotherModalComponent())
            field->grabKeyboardFocus();
    });
}
