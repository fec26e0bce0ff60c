#include "export/container/Scrambling.h"

namespace Crypto
{

// Containers that customers have depend on these.
constexpr juce::uint32 multiplier = 1664525, increment = 1013904223;

juce::uint8 StatefulXOR::advance() noexcept
{
    state = state * multiplier + increment;
    return (juce::uint8) (state >> 24);
}

void StatefulXOR::skip (juce::uint64 numBytes) noexcept
{
    // Two steps are again one multiplication and one addition.
    for (auto factor = multiplier, addend = increment; numBytes != 0; numBytes >>= 1)
    {
        if ((numBytes & 1) != 0)
            state = state * factor + addend;

        addend *= factor + 1;
        factor *= factor;
    }
}

void StatefulXOR::process (const void* source, void* destination, size_t size) noexcept
{
    auto running = *this; // the bytes can't overlap this one, so it stays in a register

    for (size_t i = 0; i < size; ++i)
        static_cast<juce::uint8*> (destination)[i] = static_cast<const juce::uint8*> (source)[i] ^ running.advance();

    state = running.state;
}

//==============================================================================
class InputStream::Subregion final : public juce::InputStream
{
public:
    Subregion (Crypto::InputStream* whole, juce::int64 numBytes, bool ownsParent)
        : parent (whole, ownsParent), start (whole->getPosition()), length (numBytes), atStart (whole->scrambler)
    {
    }

    juce::int64 getTotalLength() override    { return length; }
    juce::int64 getPosition() override       { return parent->getPosition() - start; }
    bool isExhausted() override              { return getPosition() >= length || parent->isExhausted(); }

    int read (void* destination, int count) override
    {
        return parent->read (destination, (int) juce::jmin ((juce::int64) count, length - getPosition()));
    }

    bool setPosition (juce::int64 position) override
    {
        position = juce::jlimit ((juce::int64) 0, length, position);

        if (! parent->source->setPosition (start + position))
            return false;

        parent->scrambler = atStart;
        parent->scrambler.skip ((juce::uint64) position);
        return true;
    }

private:
    juce::OptionalScopedPointer<Crypto::InputStream> parent;
    const juce::int64 start, length;
    const StatefulXOR atStart;
};

InputStream::InputStream (juce::InputStream* scrambled, juce::uint32 state, bool ownsSource)
    : scrambler { state }, source (scrambled, ownsSource)
{
}

std::unique_ptr<juce::InputStream> InputStream::subregion (juce::int64 length, bool ownsParent)
{
    return std::make_unique<Subregion> (this, length, ownsParent);
}

int InputStream::read (void* destination, int count)
{
    const auto numRead = count > 0 ? source->read (destination, count) : 0;

    if (numRead > 0)
        scrambler.process (destination, (size_t) numRead);

    return numRead;
}

//==============================================================================
OutputStream::OutputStream (juce::OutputStream* target, juce::uint32 state, bool ownsDestination)
    : scrambler { state }, destination (target, ownsDestination)
{
}

bool OutputStream::write (const void* data, size_t size)
{
    for (size_t done = 0; done < size; done += buffer.size())
    {
        const auto piece = juce::jmin (buffer.size(), size - done);
        scrambler.process (static_cast<const juce::uint8*> (data) + done, buffer.data(), piece);

        if (! destination->write (buffer.data(), piece))
            return false;
    }

    return true;
}

} // namespace Crypto
