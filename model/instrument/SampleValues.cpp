#include "model/instrument/SampleValues.h"

#include "model/FiniteValue.h"
#include "model/IDs.h"

void SampleValues::followAll (const juce::ValueTree& sample)
{
    rootNote = sample.getProperty (IDs::rootNote, 60);
    keyStart = sample.getProperty (IDs::keyStart, 0);
    keyEnd = sample.getProperty (IDs::keyEnd, 127);
    velStart = sample.getProperty (IDs::velStart, 0);
    velEnd = sample.getProperty (IDs::velEnd, 127);

    const int numFrames = sample[IDs::sampleLength];
    length = numFrames;
    start = sample.getProperty (IDs::sampleStart, 0);
    end = sample.getProperty (IDs::sampleEnd, numFrames);
    loopStart = sample.getProperty (IDs::loopStart, 0);
    loopEnd = sample.getProperty (IDs::loopEnd, numFrames);
    loopMode = sample.getProperty (IDs::loopMode, 0);
    rrGroup = sample.getProperty (IDs::rrGroup, 1);

    loopFade = getFiniteValue (sample, IDs::loopFade, 0.0f);
    gain = getFiniteValue (sample, IDs::sampleGain, 0.0f);
    pan = getFiniteValue (sample, IDs::samplePan, 0.0f);
    tune = getFiniteValue (sample, IDs::sampleTune, 0.0f);
    fadeIn = getFiniteValue (sample, IDs::sampleFadein, 0.0f);
    fadeOut = getFiniteValue (sample, IDs::sampleFadeout, 0.0f);
    decayPct = getFiniteValue (sample, IDs::decayPct, 100.0f);
    sustainPct = getFiniteValue (sample, IDs::sustainPct, 100.0f);
    oneShot = (bool) sample[IDs::oneShot];
    reversed = (bool) sample[IDs::sampleReversed];
}
