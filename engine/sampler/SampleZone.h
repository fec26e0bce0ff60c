#pragma once

#include "engine/sampler/SampleLoop.h"
#include "model/instrument/SampleValues.h"

/** Which part of its file a sample plays, in frames as the user sets them. */
struct SampleRange
{
    static SampleRange read (const SampleValues&) noexcept;

    bool operator== (const SampleRange&) const = default;

    int start, end, loopStart, loopEnd;
    float loopFade; // share of the loop
    bool loops, reversed;
};

/** One sample of a layer as the sampler plays it. The values are live; the rest counts from the next note. */
struct SampleZone
{
    /** Message thread. Data are the whole file, turned round for a reversed sample. */
    SampleZone (SampleValues::Ptr, SampleData::Ptr, const SampleRange&);

    bool answers (int key, int velocity) const noexcept;

    SampleValues::Ptr values;
    SampleData::Ptr data;
    SampleLoop::Ptr loop;                           // null when it plays once
    int start = 0, end = 0;                         // the part of the data that plays, end excluded
    bool startsSoftly = false, endsSoftly = false;  // else a voice rounds the edge
};
