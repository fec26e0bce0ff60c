#pragma once

/** A new project: the default instrument and an empty interface. */
juce::ValueTree createBlankAppState();

/** What "New Project" opens: a blank project with the interface of the template "Default", when there is one. */
juce::ValueTree createNewProjectState();

/** The project that the application starts with when there is no other: an instrument and an interface ready to play. */
juce::ValueTree createGreenDefaultAppState();
