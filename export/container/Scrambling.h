#pragma once

/** Streams that hide their bytes from a casual look. No protection: whoever has the state has the bytes. */
namespace Crypto
{

/** Combines each byte with the next of a keystream; doing that twice gives the byte back. */
struct StatefulXOR
{
    void init (juce::uint32 seed) noexcept    { state = seed; }
    juce::uint8 advance() noexcept;

    /** As that many calls of advance, in next to no time. */
    void skip (juce::uint64 numBytes) noexcept;

    void process (void* bytes, size_t size) noexcept    { process (bytes, bytes, size); }
    void process (const void* source, void* destination, size_t size) noexcept;

    juce::uint32 state = 0;
};

/** Unscrambles from the source's position on. It can't seek; a Subregion can. */
class InputStream final : public juce::InputStream
{
public:
    InputStream (juce::InputStream* source, juce::uint32 state, bool ownsSource);

    /** The next bytes as a stream of their own. Reading it moves this one. */
    std::unique_ptr<juce::InputStream> subregion (juce::int64 length, bool ownsParent);

    juce::int64 getTotalLength() override      { return source->getTotalLength(); }
    bool isExhausted() override                { return source->isExhausted(); }
    int read (void* destination, int count) override;
    juce::int64 getPosition() override         { return source->getPosition(); }
    bool setPosition (juce::int64) override    { return false; }

    StatefulXOR scrambler;

private:
    class Subregion;

    juce::OptionalScopedPointer<juce::InputStream> source;
};

/** Scrambles from the destination's position on. It can't seek. */
class OutputStream final : public juce::OutputStream
{
public:
    OutputStream (juce::OutputStream* destination, juce::uint32 state, bool ownsDestination);

    void flush() override                      { destination->flush(); }
    bool setPosition (juce::int64) override    { return false; }
    juce::int64 getPosition() override         { return destination->getPosition(); }
    bool write (const void* data, size_t size) override;

    StatefulXOR scrambler;

private:
    std::vector<juce::uint8> buffer = std::vector<juce::uint8> (16384);
    juce::OptionalScopedPointer<juce::OutputStream> destination;
};

} // namespace Crypto
