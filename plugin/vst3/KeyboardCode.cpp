// The framework's on-screen keyboard, compiled once more for the module. Taken from the framework's library it would bring
// all audio devices along, and the plug-in would load only where their libraries are installed.

#include <juce_audio_utils/gui/juce_KeyboardComponentBase.cpp>
#include <juce_audio_utils/gui/juce_MidiKeyboardComponent.cpp>
