#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "model/interface/InterfaceTree.h"
#include "model/visualeq/VisualEQIDs.h"
#include "services/FileUtil.h"
#include "services/PictureFiles.h"
#include "services/TreeFiles.h"
#include "services/XmlNames.h"

namespace
{
    using Bounds = juce::Rectangle<int>;

    juce::String getDefaultImagePath (const juce::String& imageName)
    {
        return FileUtil::getAssetsFile().getChildFile (imageName + ".png").getFullPathName();
    }

    void setImage (juce::ValueTree& node, const ImageProperties& properties, const juce::String& defaultName)
    {
        node.setProperty (properties.name, defaultName, nullptr);
        node.setProperty (properties.path, getDefaultImagePath (defaultName), nullptr);
    }

    /** A control starts inside the canvas and, where it fits, ends inside it. The limit for x and y is never below 50. */
    Bounds placeOnCanvas (int x, int y, int canvasWidth, int canvasHeight, int defaultWidth, int defaultHeight)
    {
        const auto w = juce::jmin (defaultWidth, canvasWidth);
        const auto h = juce::jmin (defaultHeight, canvasHeight);

        const auto limit = [] (int position, int space) { return position < 0 ? 0 : juce::jmin (position, juce::jmax (50, space)); };
        return { limit (x, canvasWidth - w), limit (y, canvasHeight - h), w, h };
    }

    // Bounds may be negative, which juce::Rectangle's constructor keeps as given.
    juce::ValueTree createControl (ControlType type, int index, int compIndex, Bounds bounds)
    {
        const auto& kind = getControlKind (type);
        juce::ValueTree node (kind.nodeType);

        if (kind.guiType != 0)
            node.setProperty (IDs::guiType, kind.guiType, nullptr);

        node.setProperty (IDs::compIndex, compIndex, nullptr);
        node.setProperty (kind.indexProperty, index, nullptr);
        node.setProperty (IDs::x, bounds.getX(), nullptr);
        node.setProperty (IDs::y, bounds.getY(), nullptr);
        node.setProperty (IDs::w, bounds.getWidth(), nullptr);
        node.setProperty (IDs::h, bounds.getHeight(), nullptr);
        return node;
    }

    juce::ValueTree createGUI (int height)
    {
        return { IDs::GUI,
                 { { IDs::guiW, 1000 },
                   { IDs::guiH, height },
                   { IDs::bgImageName, "default_bg" },
                   { IDs::bgImagePath, getDefaultImagePath ("default_bg") },
                   { IDs::bgImageOnOff, true },
                   { IDs::bgColor, "ff000000" },
                   { IDs::hueSaturationOn, false },
                   { IDs::hue, 50.0 },
                   { IDs::saturation, 50.0 },
                   { IDs::lightness, 0.0 },
                   { IDs::editorGridW, 30 },
                   { IDs::editorGridH, 30 },
                   { IDs::editorGridOffsetX, 0 },
                   { IDs::editorGridOffsetY, 0 },
                   { IDs::editorSnapToGrid, true },
                   { IDs::editorSnapToRight, false },
                   { IDs::editorSnapToBottom, false },
                   { IDs::selectedComp, 0 },
                   { IDs::activeLayerIndex, 0 } },
                 { juce::ValueTree (IDs::LAYERS) } };
    }

    juce::ValueTree createStaticImage (const juce::String& name, const juce::String& path, int index, int compIndex, Bounds bounds)
    {
        auto node = createControl (ControlType::staticImage, index, compIndex, bounds);
        node.setProperty (IDs::staticImageName, name, nullptr);
        node.setProperty (IDs::staticImagePath, path, nullptr);
        node.setProperty (IDs::hueSaturationOn, false, nullptr);
        node.setProperty (IDs::hue, 50.0, nullptr);
        node.setProperty (IDs::saturation, 50.0, nullptr);
        node.setProperty (IDs::lightness, 0.0, nullptr);
        node.setProperty (IDs::panelId, "", nullptr);
        node.setProperty (IDs::toggleState, false, nullptr);
        return node;
    }
}

juce::ValueTree createGUIState()         { return createGUI (492); }
juce::ValueTree createBlankGUIState()    { return createGUI (600); }

juce::ValueTree createKnobState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 54, 54);
    return createCustomKnobState (index, compIndex, b.getX(), b.getY(), b.getWidth(), b.getHeight(),
                                  getDefaultImagePath ("default_knob"), "default_knob", 256, 256, {}, false);
}

juce::ValueTree createFaderState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 28, 156);
    return createCustomFaderState (index, compIndex, b.getX(), b.getY(), b.getWidth(), b.getHeight(),
                                   "default_vertfader", getDefaultImagePath ("default_vertfader"), {}, false);
}

juce::ValueTree createButtonState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::button, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 44, 44));
    node.setProperty (IDs::opacity, 1.0, nullptr);
    node.setProperty (IDs::toggle, true, nullptr);
    setImage (node, { IDs::onImageName, IDs::onImagePath }, "default_onButton");
    setImage (node, { IDs::offImageName, IDs::offImagePath }, "default_offButton");
    node.setProperty (IDs::numFrames, 0, nullptr);
    node.setProperty (IDs::onButtonW, 256, nullptr);
    node.setProperty (IDs::onButtonH, 256, nullptr);
    node.setProperty (IDs::offButtonW, 256, nullptr);
    node.setProperty (IDs::offButtonH, 256, nullptr);
    node.setProperty (IDs::linkID, "", nullptr);
    node.setProperty (IDs::panelId, "", nullptr);
    node.setProperty (IDs::toggleState, false, nullptr);
    return node;
}

juce::ValueTree createDropDownState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 90, 25);
    auto node = createCustomDropDownState (index, compIndex, b.getX(), b.getY(), b.getWidth(), b.getHeight(),
                                           "ffffffff", "ff263238", "ff8e989b", "ffffffff",
                                           "Preset Select", juce::Font::getDefaultSansSerifFontName(), false);
    node.setProperty (IDs::popupBackgroundColor, "ff151a1d", nullptr);
    node.setProperty (IDs::popupHighlightColor, "55ff9500", nullptr);
    return node;
}

juce::ValueTree createMeterState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::meter, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 24, 96));
    node.setProperty (IDs::opacity, 1.0, nullptr);
    setImage (node, { IDs::onImageName, IDs::onImagePath }, "default_onmeter");
    setImage (node, { IDs::offImageName, IDs::offImagePath }, "default_offmeter");
    node.setProperty (IDs::minReading, -60.0, nullptr);
    node.setProperty (IDs::maxReading, 12.0, nullptr);
    node.setProperty (IDs::linkID, "L Out", nullptr);
    return node;
}

juce::ValueTree createVUMeterState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::vuMeter, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 128, 72));
    node.setProperty (IDs::opacity, 1.0, nullptr);
    setImage (node, { IDs::stripImageName, IDs::stripImagePath }, "default_vumeter");
    node.setProperty (IDs::imageWidth, 256, nullptr);
    node.setProperty (IDs::frameHeight, 256, nullptr);
    node.setProperty (IDs::minReading, -60.0, nullptr);
    node.setProperty (IDs::maxReading, 12.0, nullptr);
    node.setProperty (IDs::linkID, "L Out", nullptr);
    return node;
}

juce::ValueTree createSpectrumAnalyzerState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 400, 200);
    return createCustomSpectrumAnalyzerState (index, compIndex, b.getX(), b.getY(), b.getWidth(), b.getHeight(), "ff263238", "ffffffff");
}

juce::ValueTree createKeyboardState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 316, 50);
    return createCustomKeyboardState (index, compIndex, b.getX(), b.getY(), b.getWidth(), 50, // also on a lower canvas
                                      0.25f, 0.0f, 127.0f, "ffffffff", "ff000000", "66000000", "80ffff00", "ffb6b600");
}

juce::ValueTree createDrumPadState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    constexpr auto firstPadNote = 36;

    auto node = createControl (ControlType::drumPad, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 102, 102));
    node.setProperty (IDs::opacity, 1.0, nullptr);
    setImage (node, { IDs::drumImageName, IDs::drumImagePath }, "default_drumpad_bw");
    node.setProperty (IDs::colorizeDrumPad, true, nullptr);
    node.setProperty (IDs::midiNote, firstPadNote + index, nullptr);
    node.setProperty (IDs::drumPadOffColor, "ffff0000", nullptr);
    node.setProperty (IDs::drumPadOnColor, "ffffff00", nullptr);
    node.setProperty (IDs::toggleState, false, nullptr);
    return node;
}

juce::ValueTree createMidiMeterState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::midiMeter, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 44, 44));
    node.setProperty (IDs::opacity, 1.0, nullptr);
    setImage (node, { IDs::onImageName, IDs::onImagePath }, "default_onButton");
    setImage (node, { IDs::offImageName, IDs::offImagePath }, "default_offButton");
    node.setProperty (IDs::numFrames, 0, nullptr);
    node.setProperty (IDs::toggleState, false, nullptr);
    return node;
}

juce::ValueTree createVendorButtonState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::vendorButton, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 90, 25));
    node.setProperty (IDs::buttonOffColor, "ff263238", nullptr);
    node.setProperty (IDs::buttonOnColor, "ff181f22", nullptr);
    node.setProperty (IDs::textOffColor, "ffffffff", nullptr);
    node.setProperty (IDs::textOnColor, "ffffffff", nullptr);
    node.setProperty (IDs::borderColor, "ffffffff", nullptr);
    node.setProperty (IDs::vendorName, "", nullptr);
    node.setProperty (IDs::vendorUrl, "", nullptr);
    node.setProperty (IDs::toggleState, false, nullptr);
    return node;
}

juce::ValueTree createVisualEQState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    namespace EQ = Vantrel::VisualEQIDs;

    auto node = createControl (ControlType::visualEQ, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 400, 200));
    node.setProperty (EQ::enabled, true, nullptr);
    node.setProperty (EQ::displayMode, 0, nullptr);
    node.setProperty (EQ::useOpenGL, true, nullptr);
    node.setProperty (EQ::showSpectrum, true, nullptr);
    node.setProperty (EQ::showPreEQ, false, nullptr);
    node.setProperty (EQ::showPostEQ, true, nullptr);
    node.setProperty (EQ::spectrumOpacity, 0.5f, nullptr);
    node.setProperty (EQ::showSpectrogram, false, nullptr);
    node.setProperty (EQ::spectrogramOpacity, 0.3f, nullptr);
    node.setProperty (EQ::enableGlow, true, nullptr);
    node.setProperty (EQ::glowIntensity, 0.6f, nullptr);
    node.setProperty (EQ::enableGradient, true, nullptr);
    node.setProperty (EQ::gradientOpacity, 0.3f, nullptr);
    node.setProperty (EQ::enableAnimations, true, nullptr);
    node.setProperty (EQ::animationSpeed, 1.0, nullptr);
    return node;
}

juce::ValueTree createExpansionBrowserState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
{
    auto node = createControl (ControlType::browser, index, compIndex, placeOnCanvas (x, y, canvasWidth, canvasHeight, 400, 300));
    node.setProperty (IDs::browserMode, "expansion", nullptr);
    node.setProperty (IDs::opacity, 1.0, nullptr);
    node.setProperty (IDs::linkID, "", nullptr);
    node.setProperty (IDs::panelId, "", nullptr);
    return node;
}

juce::ValueTree createLabelState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight,
                                  float fontHeight, const juce::String& text)
{
    const auto b = placeOnCanvas (x, y, canvasWidth, canvasHeight, 75, 75);
    return createCustomLabelState (index, compIndex, b.getX(), b.getY(), b.getWidth(), b.getHeight(),
                                   "ffffffff", text, fontHeight, juce::Font::getDefaultSansSerifFontName());
}

juce::ValueTree createStaticImageState (int index, int compIndex, int x, int y, int w, int h)
{
    return createStaticImage ("default_static", getDefaultImagePath ("default_static"), index, compIndex, { x, y, w, h });
}

juce::ValueTree createStaticImageState (const juce::File& image, int index, int compIndex, int x, int y, int w, int h)
{
    return createStaticImage (getStoredImageName (image.getFileNameWithoutExtension()), image.getFullPathName(), index,
                              compIndex, { x, y, w, h });
}

juce::ValueTree createTabbedContainerState (int index, int compIndex, int x, int y, int w, int h)
{
    auto node = createControl (ControlType::tabbedContainer, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::opacity, 1.0, nullptr);
    node.setProperty (IDs::activeTabIndex, 0, nullptr);

    juce::ValueTree tabs (IDs::TABS);
    auto position = 0;

    for (const auto* colour : { "ff263238", "ff37474f", "ff455a64" })
    {
        tabs.appendChild ({ IDs::TAB, { { IDs::tabId, "container_" + juce::String (index) + "_tab_" + juce::String (position) },
                                        { IDs::tabName, "Page " + juce::String (position + 1) },
                                        { IDs::tabColor, colour } } }, nullptr);
        ++position;
    }

    node.appendChild (tabs, nullptr);
    return node;
}

juce::ValueTree createCustomKnobState (int index, int compIndex, int x, int y, int w, int h,
                                       const juce::String& stripImagePath, const juce::String& stripImageName,
                                       int imageWidth, int frameHeight, const juce::String& linkID, bool useLayerLinkID)
{
    auto node = createControl (ControlType::knob, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::opacity, 1.0, nullptr);
    node.setProperty (IDs::stripImageName, stripImageName, nullptr);
    node.setProperty (IDs::stripImagePath, stripImagePath, nullptr);
    node.setProperty (IDs::imageWidth, imageWidth, nullptr);
    node.setProperty (IDs::frameHeight, frameHeight, nullptr);
    node.setProperty (IDs::linkID, linkID, nullptr);
    node.setProperty (IDs::useLayerLinkID, useLayerLinkID, nullptr);
    node.appendChild (createLayerLinkIDsState(), nullptr);
    return node;
}

juce::ValueTree createCustomFaderState (int index, int compIndex, int x, int y, int w, int h,
                                        const juce::String& faderImageName, const juce::String& faderImagePath,
                                        const juce::String& linkID, bool useLayerLinkID)
{
    auto node = createControl (ControlType::fader, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::opacity, 1.0, nullptr);
    node.setProperty (IDs::faderImageName, faderImageName, nullptr);
    node.setProperty (IDs::faderImagePath, faderImagePath, nullptr);
    node.setProperty (IDs::linkID, linkID, nullptr);
    node.setProperty (IDs::useLayerLinkID, useLayerLinkID, nullptr);
    node.appendChild (createLayerLinkIDsState(), nullptr);
    return node;
}

juce::ValueTree createCustomLabelState (int index, int compIndex, int x, int y, int w, int h,
                                        const juce::String& textColor, const juce::String& text, float fontHeight,
                                        const juce::String& typeface)
{
    auto node = createControl (ControlType::label, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::textColor, textColor, nullptr);
    node.setProperty (IDs::text, text, nullptr);
    node.setProperty (IDs::fontHeight, fontHeight, nullptr);
    node.setProperty (IDs::labelTypeface, typeface, nullptr);
    node.setProperty (IDs::panelId, "", nullptr);
    node.setProperty (IDs::toggleState, false, nullptr);
    return node;
}

juce::ValueTree createCustomDropDownState (int index, int compIndex, int x, int y, int w, int h,
                                           const juce::String& textColor, const juce::String& bgColor,
                                           const juce::String& outlineColor, const juce::String& arrowColor,
                                           const juce::String& linkID, const juce::String& typeface, bool centeredText)
{
    auto node = createControl (ControlType::dropDown, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::textColor, textColor, nullptr);
    node.setProperty (IDs::bgColor, bgColor, nullptr);
    node.setProperty (IDs::outlineColor, outlineColor, nullptr);
    node.setProperty (IDs::arrowColor, arrowColor, nullptr);
    node.setProperty (IDs::popupBackgroundColor, bgColor, nullptr);
    node.setProperty (IDs::popupHighlightColor, outlineColor, nullptr);
    node.setProperty (IDs::dropDownTypeface, typeface, nullptr);
    node.setProperty (IDs::centeredText, centeredText, nullptr);

    if (linkID != "null")
        node.setProperty (IDs::linkID, linkID, nullptr);

    return node;
}

juce::ValueTree createCustomSpectrumAnalyzerState (int index, int compIndex, int x, int y, int w, int h,
                                                   const juce::String& bgColor, const juce::String& freqColor)
{
    auto node = createControl (ControlType::analyzer, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::bgColor, bgColor, nullptr);
    node.setProperty (IDs::freqColor, freqColor, nullptr);
    return node;
}

juce::ValueTree createCustomKeyboardState (int index, int compIndex, int x, int y, int w, int h,
                                           float keyWidth, float keyRangeStart, float keyRangeEnd,
                                           const juce::String& whiteNoteColor, const juce::String& blackNoteColor,
                                           const juce::String& lineColor, const juce::String& keyOverColor,
                                           const juce::String& keyDownColor)
{
    auto node = createControl (ControlType::keyboard, index, compIndex, { x, y, w, h });
    node.setProperty (IDs::whiteNoteColor, whiteNoteColor, nullptr);
    node.setProperty (IDs::blackNoteColor, blackNoteColor, nullptr);
    node.setProperty (IDs::lineColor, lineColor, nullptr);
    node.setProperty (IDs::keyOverColor, keyOverColor, nullptr);
    node.setProperty (IDs::keyDownColor, keyDownColor, nullptr);
    node.setProperty (IDs::keyWidth, keyWidth, nullptr);
    node.setProperty (IDs::keyRangeStart, keyRangeStart, nullptr);
    node.setProperty (IDs::keyRangeEnd, keyRangeEnd, nullptr);
    return node;
}

juce::ValueTree createLayerLinkIDsState()
{
    return { IDs::LAYERLINKIDS, {}, { { IDs::LINKID, { { IDs::linkID, "" } } } } };
}

void addImageFileToImagesState (juce::ValueTree& images, const juce::File& image, float scale)
{
    images.appendChild ({ getStoredImageName (image.getFileNameWithoutExtension()), { { IDs::imageScale, scale },
                                                  { IDs::imageData, getStringFromImage (loadCachedPicture (image), image) } } }, nullptr);
}
