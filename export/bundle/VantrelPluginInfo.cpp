#include "export/bundle/VantrelPluginInfo.h"

#include "services/FileReplacement.h"
#include "services/TextDecoding.h"

namespace VantrelPluginInfo
{
namespace
{
    constexpr auto magic = (juce::int32) 0xaa5aa5aa;
    constexpr size_t shortestRecord = 20;

    std::optional<juce::String> readText (juce::MemoryInputStream& in)
    {
        if (in.getNumBytesRemaining() < 4)
            return {};

        const auto length = (juce::uint32) in.readInt();

        if (length > in.getNumBytesRemaining())
            return {};

        const auto text = decodeText (static_cast<const char*> (in.getData()) + in.getPosition(), length);
        in.skipNextBytes (length);
        return text;
    }
}

juce::uint32 packCode (const juce::String& code)
{
    char letters[4] {};
    std::copy_n (code.toRawUTF8(), juce::jmin (sizeof (letters), code.getNumBytesAsUTF8()), letters);
    return juce::ByteOrder::littleEndianInt (letters);
}

void Data::init (const juce::String& name, const juce::String& company, juce::int32 first, juce::int32 second)
{
    pluginName = name;
    companyName = company;
    firstCode = first;
    secondCode = second;

    juce::MemoryOutputStream out (bytes, false);

    for (const auto number : { magic, firstCode, secondCode })
        out.writeInt (number);

    for (const auto& text : { pluginName, companyName })
    {
        out.writeInt ((int) text.getNumBytesAsUTF8());
        out << text;
    }

    out.writeByte (0);
}

void Data::init (const juce::String& name, const juce::String& company, const juce::String& code)
{
    init (name, company, (juce::int32) packCode (code), (juce::int32) packCode (code));
}

bool Data::save (const juce::File& file) const
{
    return replaceFile (file, [this] (auto& stream)
    {
        return bytes.isEmpty() || stream.write (bytes.getData(), bytes.getSize());
    });
}

void Data::load (const juce::File& file)
{
    juce::MemoryBlock record;

    if (! file.loadFileAsData (record) || record.getSize() < shortestRecord)
        return;

    juce::MemoryInputStream in (record, false);

    if (in.readInt() != magic)
    {
        bytes.reset();
        return;
    }

    const auto first = in.readInt(), second = in.readInt();
    const auto name = readText (in), company = readText (in);

    if (name.has_value() && company.has_value())
        *this = { *name, *company, first, second, record };
}

std::unique_ptr<juce::InputStream> Data::createInputStream() const
{
    return std::make_unique<juce::MemoryInputStream> (bytes, true);
}

} // namespace VantrelPluginInfo
