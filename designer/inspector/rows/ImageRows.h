#pragma once

#include "widgets/dialogs/FileDialog.h"
#include "widgets/rows/PropertyRow.h"

class GUIView;

/** A button that asks for a picture file. The row's property is the picture's name. */
class ImageRow : public PropertyRow
{
public:
    /** What choosing this file does, as one undo step. One that holds no picture changes nothing, and the user is told. */
    void choose (const juce::File&);

    virtual juce::String getButtonText() const = 0;

    void refresh() override    { button.setButtonText (getButtonText()); }

protected:
    ImageRow (const Target&, const juce::Identifier& pathProperty, const juce::String& chooserTitle);

    virtual void write (const juce::File&, const juce::Image& picture) = 0;

    void set (const juce::Identifier& name, const juce::var& value);
    void setNameAndPath (const juce::File&);

private:
    const juce::Identifier path;
    juce::TextButton button;
    FileDialog chooser;
};

/** The interface's background; the interface takes its size. */
class LoadBGButton final : public ImageRow
{
public:
    explicit LoadBGButton (const Target&);

    juce::String getButtonText() const override    { return "Choose file..."; }

private:
    void write (const juce::File&, const juce::Image&) override;
};

/** What a control shows of its picture, and so the size that it takes from it. */
enum class PicturePart
{
    whole,
    still,      // the same, but of a film strip one frame; never larger than the interface
    frame,      // one of a film strip
    half,       // the left one at rest, the right one when lit
    cap         // moves inside the control, which keeps its size
};

/** A control's picture. */
class LoadImageButton final : public ImageRow
{
public:
    LoadImageButton (const Target&, GUIView&, const juce::Identifier& pathProperty, PicturePart,
                     const juce::String& chooserTitle);

    juce::String getButtonText() const override    { return getStoredValue().toString(); }

private:
    void write (const juce::File&, const juce::Image&) override;

    GUIView& canvas;
    const PicturePart shownPart;
};
