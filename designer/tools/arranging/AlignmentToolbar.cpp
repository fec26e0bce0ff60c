#include "designer/tools/arranging/AlignmentToolbar.h"

#include "designer/tools/arranging/AlignmentIcons.h"
#include "widgets/themes/Palette.h"

static constexpr int buttonSize = 28;

static bool endsGroup (int action)
{
    return action == AlignmentToolbar::alignBottom || action == AlignmentToolbar::distributeVertically
        || action == AlignmentToolbar::sendBackward;
}

AlignmentToolbar::AlignmentToolbar()
{
    for (int number = alignLeft; number <= saveAsTemplate; ++number)
    {
        const auto action = (ActionType) number;
        auto* button = buttons.add (new juce::DrawableButton (
            getActionName (action), juce::DrawableButton::ImageOnButtonBackgroundOriginalSize));

        button->setTooltip (button->getName());
        button->setImages (createAlignmentIcon (action).get());
        button->setColour (juce::DrawableButton::backgroundColourId, DarkColors::border);
        button->setColour (juce::DrawableButton::backgroundOnColourId, DarkColors::controlBorder);
        button->setMouseClickGrabsKeyboardFocus (false); // the keys go on working on the selection
        button->onClick = [this, action]
        {
            if (onAction != nullptr)
                onAction (action);
        };

        addAndMakeVisible (button);
    }
}

juce::String AlignmentToolbar::getActionName (ActionType action)
{
    static constexpr const char* names[] { "Align Left", "Align Center Horizontally", "Align Right",
                                           "Align Top", "Align Center Vertically", "Align Bottom",
                                           "Distribute Horizontally", "Distribute Vertically",
                                           "Bring to Front", "Send to Back", "Bring Forward", "Send Backward",
                                           "Save as Template" };
    return names[action - alignLeft];
}

void AlignmentToolbar::resized()
{
    constexpr int step = buttonSize + 4, numGaps = 3;
    const auto gap = juce::jlimit (0, 12, (getWidth() - 4 - buttons.size() * step) / numGaps); // less in the smallest window

    for (int i = 0, x = 4; i < buttons.size(); ++i)
    {
        buttons[i]->setBounds (x, (getHeight() - buttonSize) / 2, buttonSize, buttonSize);
        x += endsGroup (alignLeft + i) ? step + gap : step;
    }
}

void AlignmentToolbar::paint (juce::Graphics& g)
{
    g.fillAll (DarkColors::controlBg);
    g.setColour (DarkColors::background);
    g.fillRect (0, getHeight() - 1, getWidth(), 1);
    g.setColour (DarkColors::controlBorder);

    for (int i = 0; i < buttons.size(); ++i)
        if (endsGroup (alignLeft + i))
            g.drawVerticalLine (buttons[i]->getRight() + 2, 4.0f, (float) getHeight() - 4.0f);
}
