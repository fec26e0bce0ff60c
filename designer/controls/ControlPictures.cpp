#include "designer/controls/ControlPictures.h"
#include "controls/FilmStrip.h"
#include "designer/canvas/GUIView.h"
#include "model/IDs.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/RUndoManager.h"
#include "services/TreeFiles.h"
#include "services/XmlNames.h"

juce::Image findEmbeddedPicture (const juce::ValueTree& gui, const juce::String& name)
{
    if (name.isEmpty())
        return {};

    const auto entry = gui.getChildWithName (IDs::IMAGES).getChildWithName (removeInValidXMLCharacters (name));
    return getCachedImageFromString (entry[IDs::imageData].toString());
}

juce::Image findControlPicture (juce::ValueTree node, const ImageProperties& properties)
{
    const auto name = node[properties.name].toString(), path = node[properties.path].toString();
    const auto images = FileUtil::getImagesFile();

    if (name.startsWith ("default_"))
        if (const auto file = images.getChildFile (name + ".png"); file.existsAsFile())
            return loadCachedPicture (file);

    if (const auto file = FileUtil::getFile (path); file.existsAsFile())
        return loadCachedPicture (file);

    for (const auto& file : { FileUtil::resolveAssetFile (path), images.getChildFile (FileUtil::getFileName (path)) })
    {
        if (! file.existsAsFile())
            continue;

        if (file.getParentDirectory() == images && file != FileUtil::getAssetsFile().getChildFile (path))
            node.setProperty (properties.path, file.getFullPathName(), nullptr); // the project comes from another computer

        return loadCachedPicture (file);
    }

    return findEmbeddedPicture (node.getParent(), name);
}

std::vector<juce::Image> loadPictureFiles (const juce::ValueTree& gui)
{
    std::set<juce::String> paths;

    const auto add = [&paths] (const juce::ValueTree& node, const ImageProperties& properties)
    {
        if (! node[properties.name].toString().startsWith ("default_"))
            paths.insert (node[properties.path].toString());
    };

    add (gui, getAllImageProperties().front());

    for (const auto& control : gui)
        if (const auto* kind = findControlKind (control))
            for (const auto& properties : kind->images)
                add (control, properties);

    std::vector<juce::File> files;

    for (const auto& path : paths)
        if (const auto file = FileUtil::getFile (path); file.existsAsFile())
            files.push_back (file);

    return loadCachedPictures (files);
}

bool looksLikeFilmStrip (juce::Rectangle<int> picture)    { return FilmStrip (picture).numFrames >= 10; }

juce::Rectangle<int> shrinkInto (juce::Rectangle<int> area, juce::Rectangle<int> picture)
{
    using Placement = juce::RectanglePlacement;
    const auto fitting = Placement (Placement::xLeft | Placement::yTop | Placement::onlyReduceInSize).appliedTo (picture, area);
    return fitting.withSize (juce::jmax (1, fitting.getWidth()), juce::jmax (1, fitting.getHeight()));
}

juce::Image loadChosenPicture (const juce::File& file)
{
    const auto picture = loadCachedPicture (file);

    if (! picture.isValid())
        AlertBox::tell ("Asset Not Replaced",
                        "'" + file.getFileName() + "' is no picture that can be read. Use a PNG, JPEG or GIF file of up to 100 megapixels.",
                        juce::MessageBoxIconType::WarningIcon);

    return picture;
}

DesignFrame::MenuItem PictureReplacement::createMenuItem (DesignFrame& frame, juce::Component& control, const juce::ValueTree& node) const
{
    return { "Replace Image/Asset", [this, &frame, &control, node] { start (frame, control, node); } };
}

void PictureReplacement::start (DesignFrame& frame, juce::Component& control, juce::ValueTree node) const
{
    frame.fileDialog.open (chooserTitle, {}, "*.png;*.jpg;*.jpeg;*.gif",
                           [replacement = *this, &control, node] (const juce::File& chosen)
    {
        if (chosen.existsAsFile())
            replacement.apply (control, node, chosen);
    });
}

static void showInfo (const juce::String& title, const juce::String& text)
{
    AlertBox::tell (title, text, juce::MessageBoxIconType::InfoIcon);
}

void PictureReplacement::apply (juce::Component& control, juce::ValueTree node, const juce::File& picture) const
{
    if (! loadChosenPicture (picture).isValid())
        return;

    const auto& properties = findControlKind (node)->images;
    const auto current = node[properties.front().name].toString(); // a button's "on" picture

    if (current.isNotEmpty() && current != defaultName)
    {
        if (auto* canvas = control.findParentComponentOfClass<GUIView>())
        {
            canvas->replaceAssetGlobally (current, picture.getFullPathName());
            showInfo ("Asset Replaced", "All instances of '" + current + "' have been replaced with the new asset.");
        }

        return;
    }

    for (const auto& pair : properties)
    {
        node.setProperty (pair.name, getStoredImageName (picture.getFileNameWithoutExtension()), RUndoManager::get());
        node.setProperty (pair.path, picture.getFullPathName(), RUndoManager::get());
    }

    showInfo ("Asset Applied", appliedMessage);
}
