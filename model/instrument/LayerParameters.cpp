#include "model/instrument/LayerParameters.h"

#include "model/IDs.h"
#include "model/instrument/DefaultTrees.h"

LayerParameters::LayerParameters (juce::ValueTree layer)
    : node (std::move (layer)), values (new LayerValues (node)), samples (IDs::SAMPLE)
{
    samples.rebuild (node);
}

juce::String LayerParameters::getLayerName() const       { return node[IDs::layerName]; }
juce::Range<int> LayerParameters::getKeyRange() const    { return { values->keyStart.load(), values->keyEnd.load() }; }

juce::StringArray LayerParameters::getSampleNames() const
{
    juce::StringArray names;

    for (const auto* sample : samples.getAll())
        names.add (sample->getSampleName());

    return names;
}

//==============================================================================
void LayerParameters::addSample (const juce::File& file, int rootNote, int keyStart, int keyEnd, int velStart, int velEnd)
{
    node.appendChild (createSampleState (file, rootNote, { keyStart, keyEnd }, { velStart, velEnd }), nullptr);
}

void LayerParameters::removeSample (int index)
{
    if (const auto* sample = samples[index])
        node.removeChild (sample->getNode(), nullptr);
}

void LayerParameters::removeAllSamples()
{
    for (int i = node.getNumChildren(); --i >= 0;)
        if (node.getChild (i).hasType (IDs::SAMPLE)) // modules of the synthesiser may stand between them
            node.removeChild (i, nullptr);
}

void LayerParameters::moveSample (int from, int to)
{
    if (samples[from] != nullptr && samples[to] != nullptr)
        node.moveChild (node.indexOf (samples[from]->getNode()), node.indexOf (samples[to]->getNode()), nullptr);
}

void LayerParameters::moveSampleUp (int index)      { moveSample (index, index - 1); }
void LayerParameters::moveSampleDown (int index)    { moveSample (index, index + 1); }

void LayerParameters::copyAndPasteSampleSettings (int sourceIndex, int targetIndex)
{
    const auto* source = samples[sourceIndex];
    auto* target = samples[targetIndex];

    if (source == nullptr || target == nullptr)
        return;

    const auto scale = (double) juce::jmax (1, target->getValues().length.load())
                              / juce::jmax (1, source->getValues().length.load());

    const auto stretched = [scale] (juce::Range<int> range)
    {
        return juce::Range<int> { juce::roundToInt (range.getStart() * scale), juce::roundToInt (range.getEnd() * scale) };
    };

    const auto get = [&from = source->getNode()] (const juce::Identifier& property, double standard = 0.0)
    {
        return (double) from.getProperty (property, standard);
    };

    target->setPlaybackRange (stretched (source->getPlaybackRange()));
    target->setLoopRange (stretched (source->getLoopRange()));
    target->setLoopMode ((LoopMode) source->getValues().loopMode.load());
    target->setOneShot (source->getValues().oneShot);
    target->setSampleGain (get (IDs::sampleGain));
    target->setSamplePan (get (IDs::samplePan));
    target->setSampleTune (get (IDs::sampleTune));
    target->setFadeIn (get (IDs::sampleFadein));
    target->setFadeOut (get (IDs::sampleFadeout));
    target->setDecayPct (get (IDs::decayPct, 100.0));
    target->setSustainPct (get (IDs::sustainPct, 100.0));
    target->setReversed (source->getValues().reversed);
}
