#include "export/container/MonolithReader.h"

#include "export/container/Scrambling.h"
#include "services/FileReading.h"
#include "services/PictureFiles.h"

namespace Monolith
{

std::unique_ptr<juce::InputStream> Reader::findChunk (ChunkID kind, juce::int64 id) const
{
    auto opened = openFile (file);

    if (opened == nullptr)
        return {};

    auto& plain = *opened;
    auto scrambled = std::make_unique<Crypto::InputStream> (opened.release(), 0, true);

    while (plain.getNumBytesRemaining() >= headerSize)
    {
        scrambled->scrambler.init ((juce::uint32) plain.readInt());
        const auto foundKind = (ChunkID) scrambled->readInt();
        const auto length = scrambled->readInt64();

        if (length < idSize || length > plain.getNumBytesRemaining())
            break;

        if (scrambled->readInt64() == id && foundKind == kind)
            return scrambled.release()->subregion (length - idSize, true);

        if (! plain.setPosition (plain.getPosition() + length - idSize))
            break;
    }

    return {};
}

juce::ValueTree Reader::getInstrument() const
{
    const auto stream = findInstrument();

    if (stream == nullptr)
        return {};

    juce::BufferedInputStream buffered (*stream, 16384); // a tree is read byte by byte
    return juce::ValueTree::readFromStream (buffered);
}

juce::Image Reader::getImage (juce::int64 id) const
{
    juce::MemoryBlock bytes;

    if (const auto stream = findImage (id))
        stream->readIntoMemoryBlock (bytes);

    return bytes.isEmpty() ? juce::Image() : decodePicture (bytes.getData(), bytes.getSize());
}

} // namespace Monolith
