#pragma once

/** With each letter and its accents as one character wherever there is one (Unicode's form C). Macs take file names apart and some
    keyboards type accents by themselves, so two names can look the same and be different ones. */
juce::String composeLetters (const juce::String&);
