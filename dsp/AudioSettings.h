#pragma once

/** What an audio device runs with. */
struct AudioSettings
{
    double sampleRate = 44100.0;
    int blockSize = 512; // the most samples a block holds
    int numInputChannels = 2, numOutputChannels = 2;
};
