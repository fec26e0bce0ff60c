#include "projects/InterfaceAssets.h"

#include "controls/FontLibrary.h"
#include "model/IDs.h"
#include "model/instrument/TestValues.h"
#include "model/interface/ControlKinds.h"
#include "model/interface/TriedStates.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/TreeFiles.h"
#include "services/XmlNames.h"

#include <map>

namespace
{
    struct ImageReference
    {
        juce::ValueTree node;
        juce::Identifier nameProperty;
        juce::String name;
        juce::File file; // doesn't exist when it can't be found
    };

    /** A picture that moved is looked for only when the project holds no copy: what is found may be another one of that name. */
    juce::File findImage (const juce::String& path, bool hasCopy)
    {
        if (const auto file = FileUtil::getFile (path); file.existsAsFile())
            return file;

        return hasCopy ? juce::File() : FileUtil::resolveAssetFile (path);
    }

    void collectImages (const juce::ValueTree& node, const juce::ValueTree& embedded, std::vector<ImageReference>& images)
    {
        for (const auto& property : getAllImageProperties())
        {
            if (node[property.name].toString().isEmpty())
                continue;

            const auto name = getStoredImageName (node[property.name].toString());
            images.push_back ({ node, property.name, name, findImage (node[property.path].toString(), embedded.getChildWithName (name).isValid()) });
        }

        for (const auto& child : node)
            if (child != embedded)
                collectImages (child, embedded, images);
    }

    /** The pictures of one project while they are being embedded. */
    class Embedder
    {
    public:
        explicit Embedder (juce::ValueTree imagesNode) : images (std::move (imagesNode)) {}

        /** Keeps what is there: it is the only copy left. */
        void keep (const juce::String& name)
        {
            if (const auto entry = images.getChildWithName (name); entry.isValid())
                stored.emplace (name, entry[IDs::imageData].toString());
        }

        /** Returns the name under which the picture now stands. */
        juce::String embed (const juce::File& file, const juce::String& wantedName)
        {
            const auto& data = getData (file);

            if (data.isEmpty())
            {
                keep (wantedName);
                return wantedName;
            }

            for (int number = 1;; ++number)
            {
                const auto name = wantedName + (number > 1 ? "_" + juce::String (number) : juce::String());

                if (const auto taken = stored.find (name); taken != stored.end() && taken->second != data)
                    continue;

                write (name, data);
                return name;
            }
        }

    private:
        const juce::String& getData (const juce::File& file)
        {
            const auto path = file.getFullPathName();

            if (const auto known = encoded.find (path); known != encoded.end())
                return known->second;

            return encoded.emplace (path, encode (file)).first->second;
        }

        /** The file's own bytes when they are PNG or JPEG: quicker, and no loss. Empty when it holds no picture. */
        juce::String encode (const juce::File& file) const
        {
            juce::MemoryBlock bytes;

            if (! file.loadFileAsData (bytes))
                return {};

            const auto decode = [&] { return decodePicture (bytes.getData(), bytes.getSize()); };

            juce::MemoryInputStream stream { bytes, false };
            auto* format = juce::ImageFileFormat::findImageFormatForStream (stream);

            if (format == nullptr || (format->getFormatName() != "PNG" && format->getFormatName() != "JPEG"))
                return getStringFromImage (decode(), file);

            const auto data = getStringFromData (bytes);
            return isStored (data) || decode().isValid() ? data : juce::String();
        }

        bool isStored (const juce::String& data) const
        {
            return std::any_of (images.begin(), images.end(), [&] (const auto& entry) { return entry[IDs::imageData] == data; });
        }

        void write (const juce::String& name, const juce::String& data)
        {
            auto entry = images.getOrCreateChildWithName (name, nullptr);
            entry.setProperty (IDs::imageScale, 1.0, nullptr)
                 .setProperty (IDs::imageData, data, nullptr);

            stored.emplace (name, data);
        }

        juce::ValueTree images;
        std::map<juce::String, juce::String> encoded; // by path
        std::map<juce::String, juce::String> stored;  // by name: what this pass has put there, or found worth keeping
    };
}

void embedInterfaceImages (juce::ValueTree project)
{
    auto gui = project.getChildWithName (IDs::GUI);

    if (! gui.isValid())
        return;

    const auto images = gui.getOrCreateChildWithName (IDs::IMAGES, nullptr);
    std::vector<ImageReference> references;
    collectImages (gui, images, references);
    Embedder embedder { images };

    for (const auto& reference : references)
        if (! reference.file.existsAsFile())
            embedder.keep (reference.name);

    for (auto& reference : references)
        reference.node.setProperty (reference.nameProperty,
                                    reference.file.existsAsFile() ? embedder.embed (reference.file, reference.name) : reference.name,
                                    nullptr);
}

juce::ValueTree createSelfContainedCopy (juce::ValueTree project)
{
    embedInterfaceImages (project);

    auto copy = project.createCopy();
    removeTestValues (copy);
    returnToNotedStates (copy.getChildWithName (IDs::GUI));

    if (auto gui = copy.getChildWithName (IDs::GUI); gui.isValid())
        FontLibrary::embedFontsToValueTree (gui);

    return copy;
}
