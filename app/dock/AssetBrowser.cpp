#include "app/dock/AssetBrowser.h"

#include "widgets/themes/Palette.h"

static constexpr int headerHeight = 28;

AssetBrowser::AssetBrowser()
{
    title.setColour (juce::Label::textColourId, DarkColors::accent);
    addAndMakeVisible (title);

    betaNotice.setFont (juce::FontOptions (12.0f, juce::Font::bold));
    betaNotice.setColour (juce::Label::textColourId, juce::Colours::orange);
    betaNotice.setJustificationType (juce::Justification::centred);
    addChildComponent (betaNotice);

    hideButton.setColour (juce::TextButton::textColourOffId, juce::Colour (0xffcccccc));
    hideButton.onClick = [this]
    {
        if (onToggleVisibility != nullptr)
            onToggleVisibility();
    };
    addAndMakeVisible (hideButton);
}

void AssetBrowser::setShowBetaNotice (bool shouldShow)
{
    if (shouldShow == betaNotice.isVisible())
        return;

    betaNotice.setVisible (shouldShow);
    resized();
}

void AssetBrowser::setContent (juce::Component* newContent)
{
    if (content == newContent)
        return;

    if (content != nullptr && content->getParentComponent() == this)
        removeChildComponent (content);

    content = newContent;

    if (content != nullptr)
        addAndMakeVisible (*content);

    resized();
}

void AssetBrowser::paint (juce::Graphics& g)
{
    g.fillAll (DarkColors::background);
    g.setColour (DarkColors::sectionHeader);
    g.fillRect (getLocalBounds().removeFromTop (headerHeight));
    g.setColour (DarkColors::border);
    g.fillRect (0, headerHeight - 1, getWidth(), 1);
    g.fillRect (getWidth() - 1, 0, 1, getHeight());
}

void AssetBrowser::resized()
{
    auto area = getLocalBounds();
    auto header = area.removeFromTop (headerHeight);
    hideButton.setBounds (header.removeFromRight (50).reduced (4));
    title.setBounds (header.withTrimmedLeft (8));

    if (betaNotice.isVisible())
        betaNotice.setBounds (area.removeFromTop (32).reduced (8, 2));

    if (content != nullptr)
        content->setBounds (area);
}
