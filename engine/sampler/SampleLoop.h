#pragma once

#include "engine/sampler/SampleData.h"

/** The seam of a sample's loop: its end, crossfaded into what comes before its start, then the loop's first frames once
    more. A voice plays the sample up to getSeamStart(), the seam up to getSeamEnd(), and goes on getJump() frames
    earlier: back in the sample or, when the loop is short, still in the seam, which then holds all of it, even several
    times. All positions are those of the sample. */
class SampleLoop final : public juce::ReferenceCountedObject
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<SampleLoop>;

    /** Message thread. The fade is a share (0..1) of the loop. Null when the loop is too short to be one. */
    static Ptr create (const SampleData&, int loopStart, int loopEnd, float fade);

    int getSeamStart() const noexcept           { return seamStart; }
    int getSeamEnd() const noexcept             { return seamEnd; }
    int getJump() const noexcept                { return jump; }

    const SampleData& getSeam() const noexcept  { return seam; } // its first frame is at getSeamStart()

    /** Where in the sample itself the same is heard as at this position; -1 when it is heard only here. */
    int findPlainFrame (int position) const noexcept;

private:
    struct Shape { int loopStart, length, fadeLength, seamStart, seamEnd, jump; };

    SampleLoop (const SampleData&, const Shape&);

    const int seamStart, seamEnd, jump, loopStart, length, fadeStart;
    SampleData seam;
};
