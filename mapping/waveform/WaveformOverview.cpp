#include "mapping/waveform/WaveformOverview.h"

#include "services/SoundFiles.h"

static constexpr int blockLength = 65536, mostPoints = 32768;

WaveformOverview::~WaveformOverview()    { cache.getTimeSliceThread().removeTimeSliceClient (this); }

void WaveformOverview::load (const juce::File& file)
{
    cache.getTimeSliceThread().removeTimeSliceClient (this);
    thumbnail.reset();
    reader = file.existsAsFile() ? openSound (file) : nullptr;

    if (reader == nullptr || reader->lengthInSamples > (juce::int64) blockLength * mostPoints)
        return;

    // A power of two, so that each block holds whole points
    const auto framesPerPoint = juce::nextPowerOfTwo ((int) ((reader->lengthInSamples + mostPoints - 1) / mostPoints));

    thumbnail = std::make_unique<juce::AudioThumbnail> (framesPerPoint, noFormats, cache);
    thumbnail->reset ((int) reader->numChannels, reader->sampleRate, reader->lengthInSamples);
    thumbnail->addChangeListener (this);

    block.setSize ((int) reader->numChannels, blockLength, false, false, true);
    position = 0;
    cache.getTimeSliceThread().addTimeSliceClient (this);
}

bool WaveformOverview::isComplete() const    { return thumbnail != nullptr && thumbnail->isFullyLoaded(); }

int WaveformOverview::useTimeSlice()
{
    const auto length = (int) juce::jmin ((juce::int64) blockLength, reader->lengthInSamples - position);

    if (length <= 0 || ! reader->read (block.getArrayOfWritePointers(), block.getNumChannels(), position, length))
    {
        reader.reset();
        return -1;
    }

    thumbnail->addBlock (position, block, 0, length);
    position += length;
    return 0;
}

void WaveformOverview::draw (juce::Graphics& g, juce::Rectangle<int> area, juce::Range<double> part) const
{
    if (thumbnail == nullptr || area.isEmpty())
        return;

    const auto seconds = thumbnail->getTotalLength();
    thumbnail->drawChannels (g, area, part.getStart() * seconds, part.getEnd() * seconds, 1.0f);
}
