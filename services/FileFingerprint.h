#pragma once

/** Bytes as 16 hexadecimal digits: XXH64 with the seed 0. They stand in names and files that customers' songs rely on, so this
    can never change. */
class Fingerprint
{
public:
    Fingerprint();

    void add (const void* bytes, size_t size);
    juce::String get() const;

private:
    static constexpr size_t blockSize = 32;
    void addBlock (const char* block) noexcept;

    std::array<juce::uint64, 4> lanes;
    juce::uint64 length = 0;
    std::vector<char> rest; // shorter than a block
};

/** The file's fingerprint. Empty when it can't be read to its end, or shouldStop said so. Any thread. */
juce::String getFingerprint (const juce::File&, const std::function<bool()>& shouldStop = {});

/** The same for what is left of a stream. */
juce::String getFingerprint (juce::InputStream&, const std::function<bool()>& shouldStop = {});
