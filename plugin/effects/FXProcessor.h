#pragma once

#include "dsp/visualeq/VisualEQProcessor.h"

/** The exported plug-in's effects: what its settings make of the sound. */
class FXProcessor
{
public:
    void prepare (double sampleRate, int blockSize);

    Vantrel::DSP::VisualEQProcessor visualEQ;
};
