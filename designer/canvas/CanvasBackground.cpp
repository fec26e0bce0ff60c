#include "designer/canvas/CanvasBackground.h"
#include "model/IDs.h"
#include "model/interface/InterfacePictures.h"

bool CanvasBackground::loadPicture()
{
    background.setPicture (InterfacePictures (guiState).find (guiState, { IDs::bgImageName, IDs::bgImagePath }).load());
    return guiState[IDs::bgImageOnOff];
}

void CanvasBackground::paint (juce::Graphics& g, juce::Rectangle<int> area, bool showGrid)
{
    background.paint (g, area);

    if (showGrid && guiState[IDs::editorShowGrid])
        paintGrid (g, area);
}

void CanvasBackground::paintGrid (juce::Graphics& g, juce::Rectangle<int> area) const
{
    const auto cellWidth = juce::jmax (1, (int) guiState.getProperty (IDs::editorGridW, 20)),
               cellHeight = juce::jmax (1, (int) guiState.getProperty (IDs::editorGridH, 20));

    g.setColour (guiState[IDs::editorDarkGrid] ? juce::Colours::black.withAlpha (0.22f) : juce::Colours::white.withAlpha (0.18f));

    for (int x = juce::negativeAwareModulo ((int) guiState[IDs::editorGridOffsetX], cellWidth); x < area.getWidth(); x += cellWidth)
        g.fillRect (x, 0, 1, area.getHeight());

    for (int y = juce::negativeAwareModulo ((int) guiState[IDs::editorGridOffsetY], cellHeight); y < area.getHeight(); y += cellHeight)
        g.fillRect (0, y, area.getWidth(), 1);
}
