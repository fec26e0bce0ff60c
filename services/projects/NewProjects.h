#pragma once

/** A new project: the default instrument and an empty interface. */
juce::ValueTree createBlankAppState();

/** The project that the application starts with when there is no other: an instrument and an interface ready to play. */
juce::ValueTree createGreenDefaultAppState();
