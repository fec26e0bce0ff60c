#include "app/pages/LeftPanelResizeBar.h"

#include "widgets/themes/ThemeManager.h"

LeftPanelResizeBar::LeftPanelResizeBar()    { setMouseCursor (juce::MouseCursor::LeftRightResizeCursor); }

void LeftPanelResizeBar::mouseDrag (const juce::MouseEvent& event)
{
    // on the screen: the bar itself moves along
    panelWidth = juce::jlimit (smallestWidth, largestWidth, widthAtStart + event.getScreenX() - event.getMouseDownScreenX());

    if (onPanelWidthChanged != nullptr)
        onPanelWidthChanged();
}

void LeftPanelResizeBar::paint (juce::Graphics& g)
{
    g.setColour (ThemeManager::getInstance().getCurrentTheme().border);
    g.fillRect (getWidth() / 2, 0, 1, getHeight());
}
