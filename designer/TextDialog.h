#pragma once

/** Asks for a text, and hands over what the user confirms. Nothing is called once the owner is gone. */
void askForText (juce::Component& owner, const juce::String& title, const juce::String& question, const juce::String& currentText,
                 std::function<void (const juce::String& newText)> onConfirmed);
