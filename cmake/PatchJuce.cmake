# Run in a fresh copy of JUCE (cmake -P): takes the arguments from a constructor that nobody calls, and that clang refuses
# from version 22 on.
set (header modules/juce_audio_processors/processors/juce_AudioPluginInstance.h)
file (READ ${header} text)
string (REPLACE " : AudioProcessor (channelLayoutList)" "" text "${text}")
file (WRITE ${header} "${text}")
