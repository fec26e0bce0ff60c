#pragma once

/** A line of text in the preset browser. */
class BrowserField final : public juce::TextEditor
{
public:
    explicit BrowserField (const juce::String& placeholder);

    void mouseUp (const juce::MouseEvent&) override;
};
