#include "designer/controls/ControlPictures.h"
#include "controls/FilmStrip.h"
#include "designer/canvas/GUIView.h"
#include "model/IDs.h"
#include "model/interface/InterfacePictures.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/RUndoManager.h"

juce::Image findControlPicture (juce::ValueTree node, const ImageProperties& properties)
{
    const auto source = InterfacePictures (node).find (node, properties);
    const auto path = node[properties.path].toString();
    const auto wasFoundByName = path.isNotEmpty() && source.copy.data.isEmpty() && ! FileUtil::getFile (path).existsAsFile()
                             && FileUtil::getFileName (path) == source.file.getFileName();

    if (wasFoundByName && source.file.getParentDirectory() == FileUtil::getImagesFile()
        && source.file != FileUtil::getAssetsFile().getChildFile (path))
        node.setProperty (properties.path, source.file.getFullPathName(), nullptr); // the project comes from another computer

    return source.load();
}

std::vector<juce::Image> loadPictures (const juce::ValueTree& gui)
{
    std::vector<std::function<juce::Image()>> pictures;
    std::set<std::pair<juce::String, juce::String>> known;

    const auto add = [&] (const juce::ValueTree& node, const ImageProperties& properties)
    {
        if (known.emplace (node[properties.name].toString(), node[properties.path].toString()).second)
            pictures.push_back ([source = InterfacePictures (gui).find (node, properties)] { return source.load(); });
    };

    add (gui, getAllImageProperties().front());

    for (const auto& control : gui)
        if (const auto* kind = findControlKind (control))
            for (const auto& properties : kind->images)
                add (control, properties);

    return loadSideBySide (pictures);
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
    InterfacePictures pictures (node);
    pictures.takeAll(); // from now on a name means one picture only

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

    const auto name = pictures.take (picture);

    for (const auto& pair : properties)
        node.setProperty (pair.name, name, RUndoManager::get())
            .setProperty (pair.path, picture.getFullPathName(), RUndoManager::get());

    showInfo ("Asset Applied", appliedMessage);
}
