#pragma once

/** A colour, and a button that lets the user change it. */
class ColourChoice final : public juce::Component,
                           private juce::ChangeListener
{
public:
    explicit ColourChoice (const juce::String& buttonText);
    ~ColourChoice() override;

    /** The user has chosen another colour; comes all the while the mouse moves over the colours. */
    std::function<void()> onChange;

    juce::Colour getColour() const noexcept    { return colour; }
    void setColour (juce::Colour newColour);

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void changeListenerCallback (juce::ChangeBroadcaster*) override;
    void openSelector();
    juce::Rectangle<int> getSwatchArea() const;

    juce::Colour colour;
    juce::TextButton button;
    SafePointer<juce::ColourSelector> selector; // belongs to its own window
};
