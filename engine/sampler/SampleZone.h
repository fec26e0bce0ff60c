#pragma once

#include "engine/sampler/SampleLoop.h"
#include "model/SampleValues.h"

/** One sample of a layer as the sampler plays it. The values are live; what stands here counts from the next note. */
struct SampleZone
{
    /** Message thread. Data are the whole file, turned round for a reversed sample. */
    SampleZone (SampleValues::Ptr, SampleData::Ptr);

    bool answers (int key, int velocity) const noexcept;

    SampleValues::Ptr values;
    SampleData::Ptr data;
    SampleLoop::Ptr loop;                           // null when it plays once
    int start = 0, end = 0;                         // the part of the data that plays, end excluded
    bool startsSoftly = false, endsSoftly = false;  // else a voice rounds the edge
};
