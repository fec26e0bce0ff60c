#pragma once

/** A text that lets every click through to what lies below it. */
class RLabel : public juce::Label
{
public:
    RLabel();

private:
    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (RLabel)
};
