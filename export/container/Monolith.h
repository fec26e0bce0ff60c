#pragma once

/** A project with its samples and pictures in one file: a row of chunks without a header, each of them

        4 bytes   the scrambler's state for the rest of the chunk, in the clear
        4 bytes   kind
        8 bytes   length of id and payload
        8 bytes   id
        payload

    with the lowest byte of each number first.
*/
namespace Monolith
{

enum class ChunkID : juce::int32
{
    RawData,
    Instrument,
    Sample,
    Image
};

inline constexpr auto fileName = "PluginData.rom";
inline constexpr juce::int64 idSize = 8, headerSize = 24;

/** The id of a sample or picture, the same on every system. */
inline juce::int64 hashPath (const juce::String& path)    { return path.replaceCharacter ('\\', '/').hashCode64(); }

} // namespace Monolith
