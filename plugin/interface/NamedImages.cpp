#include "plugin/interface/NamedImages.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/TreeFiles.h"

#include <future>
#include <map>

namespace
{
    juce::File findFile (const juce::String& path, const juce::File& folder)
    {
        for (const auto& place : { folder.getChildFile ("Assets"), folder, folder.getChildFile ("Samples") })
            if (const auto file = FileUtil::findInFolder (place, path); file != juce::File())
                return file;

        return FileUtil::resolveAssetFile (path);
    }

    /** What is left of a name when spelling doesn't matter. */
    juce::String toKey (const juce::String& name)
    {
        const auto stem = name.containsChar ('.') ? name.upToLastOccurrenceOf (".", false, false) : name;
        return stem.toLowerCase().retainCharacters ("abcdefghijklmnopqrstuvwxyz0123456789_");
    }
}

/** The pictures of an interface's entries, decoded side by side from the start on: a film strip can take a tenth of a
    second, and the user waits for the window. */
class NamedImages::Decoding
{
public:
    explicit Decoding (const juce::ValueTree& entries)
    {
        for (const auto& entry : entries)
            texts.push_back (entry[IDs::imageData].toString());

        pictures.resize (texts.size());

        for (int i = 0; i < juce::jmin ((int) texts.size(), juce::SystemStats::getNumCpus(), 8); ++i)
            helpers.push_back (std::async (std::launch::async, [this] { work(); }));
    }

    ~Decoding()    { next = texts.size(); } // the helpers' ends are waited for

    bool isFinished (int timeoutMs)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds (timeoutMs);
        return std::all_of (helpers.begin(), helpers.end(),
                            [=] (auto& helper) { return helper.wait_until (end) == std::future_status::ready; });
    }

    const std::vector<juce::Image>& finish()
    {
        for (auto& helper : helpers)
            helper.wait();

        return pictures;
    }

private:
    void work()
    {
        for (size_t i; (i = next++) < texts.size();)
            pictures[i] = getCachedImageFromString (texts[i]);
    }

    std::vector<juce::String> texts;
    std::vector<juce::Image> pictures;
    std::atomic<size_t> next { 0 };
    std::vector<std::future<void>> helpers;
};

NamedImages::NamedImages() = default;
NamedImages::~NamedImages() = default;

bool NamedImages::has (const juce::String& name) const
{
    return std::any_of (images.begin(), images.end(), [&] (const auto* known) { return known->name == name; });
}

void NamedImages::add (const juce::String& name, const juce::Image& image, float scale) const
{
    if (name.isNotEmpty() && image.isValid() && ! has (name))
        images.add (new NamedImage { name, image, scale > 0.0f ? scale : 1.0f });
}

void NamedImages::load (const juce::ValueTree& interfaceTree, const juce::File& folder)
{
    images.clear();
    decoding = nullptr;
    undecoded = interfaceTree;
    pictureFolder = folder;
}

bool NamedImages::prepare (int timeoutMs)
{
    if (! undecoded.isValid())
        return true;

    if (decoding == nullptr)
        decoding = std::make_unique<Decoding> (undecoded.getChildWithName (IDs::IMAGES));

    return decoding->isFinished (timeoutMs);
}

void NamedImages::decode (const juce::ValueTree& interfaceTree) const
{
    const auto stored = interfaceTree.getChildWithName (IDs::IMAGES);

    if (decoding == nullptr)
        decoding = std::make_unique<Decoding> (stored);

    const auto finished = std::exchange (decoding, nullptr);
    const auto& pictures = finished->finish();

    for (int i = 0; i < stored.getNumChildren(); ++i)
        add (stored.getChild (i).getType().toString(), pictures[(size_t) i], stored.getChild (i).getProperty (IDs::imageScale, 1.0f));

    std::map<juce::String, juce::Image> imagesByPath;

    const std::function<void (const juce::ValueTree&)> addPictures = [&] (const juce::ValueTree& node)
    {
        for (const auto& property : getAllImageProperties())
        {
            const auto path = node[property.path].toString();

            if (path.isEmpty())
                continue;

            for (const auto& name : { node[property.name].toString(),
                                      FileUtil::getFileName (path).upToLastOccurrenceOf (".", false, false) })
            {
                if (has (name)) // most pictures stand in the interface itself
                    continue;

                if (! imagesByPath.contains (path))
                    imagesByPath[path] = loadCachedPicture (findFile (path, pictureFolder));

                add (name, imagesByPath[path]);
            }
        }

        for (const auto& child : node)
            addPictures (child);
    };

    addPictures (interfaceTree);
}

NamedImage* NamedImages::find (const juce::String& name) const
{
    if (name.isEmpty())
        return nullptr;

    if (undecoded.isValid())
        decode (std::exchange (undecoded, {}));

    const auto stem = name.containsChar ('.') ? name.upToLastOccurrenceOf (".", false, false) : name;

    for (const auto& wanted : { name, stem })
        for (auto* image : images)
            if (image->name == wanted)
                return image;

    if (const auto key = toKey (name); key.isNotEmpty())
        for (auto* image : images)
            if (toKey (image->name).contains (key))
                return image;

    return nullptr;
}
