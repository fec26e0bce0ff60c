#pragma once

/** With each letter and its accents as one character, as keyboards type them. Macs take file names apart, so a name that was
    copied from there looks the same, but is another one. */
juce::String composeLetters (const juce::String&);
