#pragma once

/** The edge of the left panel, which the user drags to make it wider. */
class LeftPanelResizeBar final : public juce::Component
{
public:
    LeftPanelResizeBar();

    int getPanelWidth() const noexcept    { return panelWidth; }
    std::function<void()> onPanelWidthChanged;

    void mouseDown (const juce::MouseEvent&) override    { widthAtStart = panelWidth; }
    void mouseDrag (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;

private:
    static constexpr int smallestWidth = 300, largestWidth = 600;

    int panelWidth = smallestWidth, widthAtStart = smallestWidth;
};
