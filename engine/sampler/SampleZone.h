#pragma once

#include "engine/sampler/SampleData.h"
#include "model/SampleValues.h"

/** One sample of a layer as the sampler plays it: the part between start and end, and the loop if it has one. */
struct SampleZone
{
    SampleValues::Ptr values; // live: key and velocity range, root note, gain, pan, tune ...
    SampleData::Ptr data;     // shared by all samples with the same file; a reversed sample has its own
    int start = 0, end = 0;   // frames of data, end excluded
};
