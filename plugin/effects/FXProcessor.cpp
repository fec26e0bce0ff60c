#include "plugin/effects/FXProcessor.h"

void FXProcessor::prepare (double sampleRate, int blockSize)    { visualEQ.prepare (sampleRate, blockSize); }
