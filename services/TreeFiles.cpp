#include "services/TreeFiles.h"

#include "services/FileReplacement.h"
#include "services/PictureFiles.h"
#include "services/TextDecoding.h"
#include "services/XmlNames.h"

static bool hasOnlyStorableNames (const juce::ValueTree& tree)
{
    if (! isStorableXmlName (tree.getType().toString()))
        return false;

    for (int i = 0; i < tree.getNumProperties(); ++i)
        if (! isStorableXmlName (tree.getPropertyName (i).toString()))
            return false;

    for (const auto& child : tree)
        if (! hasOnlyStorableNames (child))
            return false;

    return true;
}

static juce::ValueTree withStorableNames (const juce::ValueTree& tree)
{
    const auto type = tree.getType().toString();
    juce::ValueTree result { isStorableXmlName (type) ? tree.getType() : juce::Identifier (getStoredImageName (type)) };

    for (int i = 0; i < tree.getNumProperties(); ++i)
        if (const auto name = tree.getPropertyName (i); isStorableXmlName (name.toString()))
            result.setProperty (name, tree[name], nullptr);

    for (const auto& child : tree)
        result.appendChild (withStorableNames (child), nullptr);

    return result;
}

bool writeValueTree (const juce::ValueTree& tree, juce::OutputStream& stream)
{
    const auto xml = (hasOnlyStorableNames (tree) ? tree : withStorableNames (tree)).createXml();

    if (xml == nullptr)
        return false;

    // the XML writer drops the stream's results, so its text is made first and handed over in one checked write
    juce::MemoryOutputStream text;
    xml->writeTo (text);
    return stream.write (text.getData(), text.getDataSize());
}

bool saveValueTree (const juce::ValueTree& tree, const juce::File& file, bool)
{
    return tree.isValid() && replaceFile (file, [&] (auto& stream) { return writeValueTree (tree, stream); });
}

juce::ValueTree loadValueTree (const juce::File& file)    { return parseValueTree (loadText (file)); }

/** Trees can't hold text between tags; damaged files do. */
static void removeLooseText (juce::XmlElement& element)
{
    element.deleteAllTextElements();

    for (auto* child : element.getChildIterator())
        removeLooseText (*child);
}

/** The parser calls itself for each level, until the stack ends. */
static bool isNestedTooDeeply (const juce::String& text)
{
    constexpr int deepest = 1000;
    int depth = 0;
    bool isInTag = false;
    char quote = 0;

    for (const auto* place = text.toRawUTF8(); *place != 0 && depth <= deepest; ++place)
    {
        if (quote != 0)
        {
            quote = *place == quote ? '\0' : quote;
        }
        else if (! isInTag)
        {
            isInTag = *place == '<' && place[1] != '!' && place[1] != '?';
            depth += isInTag ? (place[1] == '/' ? -1 : 1) : 0;
        }
        else if (*place == '"' || *place == '\'')
        {
            quote = *place;
        }
        else if (*place == '>')
        {
            isInTag = false;
            depth -= place[-1] == '/' ? 1 : 0;
        }
    }

    return depth > deepest;
}

juce::ValueTree parseValueTree (const juce::String& text)
{
    // the parser takes a file that ends inside its first tag for a whole one without content
    if (! text.getLastCharacters (16).trimEnd().endsWithChar ('>') || isNestedTooDeeply (text))
        return {};

    // its entities can name themselves, or swell without end
    if (text.contains ("<!DOCTYPE"))
        return {};

    const auto xml = juce::parseXML (text);

    if (xml == nullptr)
        return {};

    removeLooseText (*xml);
    return juce::ValueTree::fromXml (*xml);
}

juce::ValueTree loadInstrumentFromDisk (const juce::File& file)
{
    const auto tree = loadValueTree (file);
    return tree.hasType ("VANTREL_STATE") ? tree : juce::ValueTree();
}

juce::String getStringFromImage (const juce::Image& image, const juce::File& sourceFile)
{
    if (! image.isValid())
        return {};

    juce::JPEGImageFormat jpeg;
    juce::PNGImageFormat png;
    auto& format = sourceFile.hasFileExtension ("jpg;jpeg") ? static_cast<juce::ImageFileFormat&> (jpeg) : png;

    juce::MemoryOutputStream data;

    if (! format.writeImageToStream (image, data))
        return {};

    return data.getMemoryBlock().toBase64Encoding();
}

juce::MemoryBlock getDataFromString (const juce::String& text)
{
    juce::MemoryBlock data;

    // The framework reserves whatever number of bytes the text claims to hold.
    const auto numBytes = text.upToFirstOccurrenceOf (".", false, false).getLargeIntValue();

    if (numBytes <= 0 || numBytes > (juce::int64) text.getNumBytesAsUTF8() || ! data.fromBase64Encoding (text))
        data.reset();

    return data;
}

juce::Image getImageFromString (const juce::String& text)
{
    const auto data = getDataFromString (text);
    return decodePicture (data.getData(), data.getSize());
}

juce::Image getCachedImageFromString (const juce::String& text)
{
    const auto key = (juce::int64) std::hash<std::string_view>() (text.toRawUTF8());
    auto image = juce::ImageCache::getFromHashCode (key);

    if (! image.isValid())
    {
        image = getImageFromString (text);
        juce::ImageCache::addImageToCache (image, key);
    }

    return image;
}
