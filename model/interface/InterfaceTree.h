#pragma once

#include <juce_data_structures/juce_data_structures.h>

/*  Builders for the nodes of a designed interface, the GUI child of a project. Each returns a tree that nobody else holds.

    A builder that takes the canvas's size shrinks the control to fit and moves it into the canvas; the others take
    the bounds as they come. index is the position among the controls of the kind.
*/

juce::ValueTree createGUIState();
juce::ValueTree createBlankGUIState();

juce::ValueTree createKnobState             (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createFaderState            (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createButtonState           (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createDropDownState         (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createMeterState            (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createVUMeterState          (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createSpectrumAnalyzerState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createKeyboardState         (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createDrumPadState          (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createMidiMeterState        (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createVendorButtonState     (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createVisualEQState         (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createExpansionBrowserState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
juce::ValueTree createLabelState (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight,
                                  float fontHeight, const juce::String& text);

juce::ValueTree createStaticImageState      (int index, int compIndex, int x, int y, int w, int h);
juce::ValueTree createStaticImageState      (const juce::File& image, int index, int compIndex, int x, int y, int w, int h);
juce::ValueTree createTabbedContainerState  (int index, int compIndex, int x, int y, int w, int h);

juce::ValueTree createCustomKnobState (int index, int compIndex, int x, int y, int w, int h,
                                       const juce::String& stripImagePath, const juce::String& stripImageName,
                                       int imageWidth, int frameHeight, const juce::String& linkID, bool useLayerLinkID);

juce::ValueTree createCustomFaderState (int index, int compIndex, int x, int y, int w, int h,
                                        const juce::String& faderImageName, const juce::String& faderImagePath,
                                        const juce::String& linkID, bool useLayerLinkID);

juce::ValueTree createCustomLabelState (int index, int compIndex, int x, int y, int w, int h,
                                        const juce::String& textColor, const juce::String& text, float fontHeight,
                                        const juce::String& typeface);

/** The link id "null" leaves the drop-down without one. */
juce::ValueTree createCustomDropDownState (int index, int compIndex, int x, int y, int w, int h,
                                           const juce::String& textColor, const juce::String& bgColor,
                                           const juce::String& outlineColor, const juce::String& arrowColor,
                                           const juce::String& linkID, const juce::String& typeface, bool centeredText);

juce::ValueTree createCustomSpectrumAnalyzerState (int index, int compIndex, int x, int y, int w, int h,
                                                   const juce::String& bgColor, const juce::String& freqColor);

juce::ValueTree createCustomKeyboardState (int index, int compIndex, int x, int y, int w, int h,
                                           float keyWidth, float keyRangeStart, float keyRangeEnd,
                                           const juce::String& whiteNoteColor, const juce::String& blackNoteColor,
                                           const juce::String& lineColor, const juce::String& keyOverColor,
                                           const juce::String& keyDownColor);

juce::ValueTree createLayerLinkIDsState();

/** Appends the picture without looking for an entry of the same name. A file that is no picture gives an entry without data. */
void addImageFileToImagesState (juce::ValueTree& images, const juce::File& image, float scale);
