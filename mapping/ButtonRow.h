#pragma once

/** Text buttons side by side, from the left. Where they don't fit, all shrink alike. */
class ButtonRow final : public juce::Component
{
public:
    struct Entry
    {
        const char* text;
        int width;
        std::function<void()> onClick;
        int gapAfter = 0;
    };

    explicit ButtonRow (const std::vector<Entry>&);

    int getFullWidth() const noexcept    { return fullWidth; }
    juce::TextButton& getButton (int index) const    { return *buttons[index]; }

    void resized() override;

private:
    juce::OwnedArray<juce::TextButton> buttons;
    std::vector<juce::Range<int>> places;
    int fullWidth = 0;
};
