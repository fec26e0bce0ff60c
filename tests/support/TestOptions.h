#pragma once

/** What the command line of the test program says. */
struct TestOptions
{
    juce::int64 seed = 0x5eed;
    double seconds = 10.0; // how long each long random run lasts

    static const TestOptions& get();
};
