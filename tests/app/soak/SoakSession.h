#pragma once

#include "tests/app/soak/RandomUser.h"
#include "tests/support/TestProgram.h"

/** The program, with a user in front of it who owns a few sounds, pictures and projects. */
struct SoakSession : TestProgram
{
    explicit SoakSession (juce::int64 seed);

    static constexpr int numProjects = 5;
    juce::File getProject (int number) const;

    /** With its left panel and the dock. */
    void show (AppNavigation::Page);

    /** Without saving the open one. False when the pages were not made anew. */
    bool open (const juce::File& projectFile);

    Pages& pages = main.getPages();
    RandomUser user;
};

/** Something that a user does. It has to cope with any page and any project. */
struct SoakStep
{
    const char* what;
    int weight;
    void (*run) (SoakSession&);
};

using SoakSteps = std::vector<SoakStep>;

SoakSteps getProgramSteps();
SoakSteps getRowSteps();
SoakSteps getZoneSteps();
SoakSteps getSynthSteps();
SoakSteps getPresetSteps();
SoakSteps getPackSteps();
