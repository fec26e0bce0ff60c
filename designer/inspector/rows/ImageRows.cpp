#include "designer/inspector/rows/ImageRows.h"

#include "controls/FilmStrip.h"
#include "designer/canvas/GUIView.h"
#include "designer/controls/ControlPictures.h"
#include "model/IDs.h"
#include "model/interface/ControlBounds.h"
#include "model/interface/InterfacePictures.h"
#include "services/RUndoManager.h"

ImageRow::ImageRow (const Target& target, const juce::Identifier& pathProperty, const juce::String& chooserTitle)
    : PropertyRow (target), path (pathProperty)
{
    button.onClick = [this, chooserTitle]
    {
        chooser.open (chooserTitle, {}, "*.png;*.jpg;*.jpeg", [this] (const juce::File& file) { choose (file); });
    };

    addAndMakeVisible (button);
}

void ImageRow::choose (const juce::File& file)
{
    if (const auto picture = loadChosenPicture (file); picture.isValid())
        edit ([&] { write (file, picture); });
}

void ImageRow::set (const juce::Identifier& name, const juce::var& value)
{
    getNode().setProperty (name, value, RUndoManager::get());
}

void ImageRow::setNameAndPath (const juce::File& file)
{
    const auto name = InterfacePictures (getNode()).take (file);
    set (path, file.getFullPathName());
    set (getProperty(), name);
}

//==============================================================================
LoadBGButton::LoadBGButton (const Target& target) : ImageRow (target, IDs::bgImagePath, "Select background image")
{
    refresh();
}

void LoadBGButton::write (const juce::File& file, const juce::Image& picture)
{
    setNameAndPath (file);
    set (IDs::bgImageOnOff, true);
    set (IDs::guiW, picture.getWidth());
    set (IDs::guiH, picture.getHeight());
}

//==============================================================================
LoadImageButton::LoadImageButton (const Target& target, GUIView& controlCanvas, const juce::Identifier& pathProperty,
                                  PicturePart partToShow, const juce::String& chooserTitle)
    : ImageRow (target, pathProperty, chooserTitle), canvas (controlCanvas), shownPart (partToShow)
{
    refresh();
}

void LoadImageButton::write (const juce::File& file, const juce::Image& picture)
{
    auto size = picture.getBounds();

    if (shownPart == PicturePart::cap)
    {
        setNameAndPath (file);
        return;
    }

    if (shownPart == PicturePart::half)
    {
        size.setWidth (juce::jmax (1, size.getWidth() / 2));
    }
    else if (shownPart == PicturePart::frame || shownPart == PicturePart::still)
    {
        const FilmStrip strip (size);
        const auto isStrip = shownPart == PicturePart::frame || looksLikeFilmStrip (size);

        if (isStrip)
            size = strip.getFrame (0);

        set (IDs::frameHeight, size.getHeight());
        set (IDs::imageWidth, size.getWidth());
        set (IDs::numFrames, isStrip ? strip.numFrames : 1);
    }

    if (const auto room = getInterfaceArea (canvas.getGUIState()); shownPart == PicturePart::still && ! room.isEmpty())
        size = shrinkInto (room, size);

    set (IDs::w, size.getWidth());
    set (IDs::h, size.getHeight());
    setNameAndPath (file);
    canvas.resizeAlone ([this] { keepInsideInterface (getNode(), canvas.getGUIState(), RUndoManager::get()); });
}
