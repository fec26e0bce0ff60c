#include "editors/effects/palette/FXAssetPanel.h"

namespace
{
    constexpr int tabBarHeight = 36, hintHeight = 20;

    struct TabTexts { const char* name; const char* hint; };

    constexpr TabTexts tabTexts[] { { "Components", "Drag components to canvas" },
                                    { "Templates",  "Click to load template" },
                                    { "Modules",    "Drag module sets to canvas" } };

    struct FXTabButton final : public juce::Button
    {
        explicit FXTabButton (const juce::String& name) : Button (name)    { setWantsKeyboardFocus (false); }

        void paintButton (juce::Graphics& g, bool isUnderMouse, bool) override
        {
            const auto isSelected = getToggleState();

            if (isSelected || isUnderMouse)
            {
                g.setColour (isSelected ? juce::Colour (200, 140, 60) : juce::Colour (55, 55, 60));
                g.fillRoundedRectangle (getLocalBounds().toFloat().reduced (2.0f), 4.0f);
            }

            g.setColour (juce::Colours::white.withAlpha (isSelected ? 1.0f : isUnderMouse ? 0.8f : 0.6f));
            g.setFont (juce::FontOptions (11.0f, juce::Font::bold));
            g.drawText (getName(), getLocalBounds(), juce::Justification::centred);
        }
    };
}

FXAssetPanel::FXAssetPanel()
{
    for (size_t i = 0; i < tabs.size(); ++i)
    {
        auto* button = tabButtons.add (new FXTabButton (tabTexts[i].name));
        button->onClick = [this, i] { showTab ((int) i); };
        addAndMakeVisible (button);
        addChildComponent (tabs[i]);
    }

    templatesTab.onTemplateSelected = [this] (const juce::String& name)
    {
        juce::NullCheckedInvocation::invoke (onTemplateSelected, name);
    };

    hint.setColour (juce::Label::textColourId, juce::Colour (120, 120, 125));
    hint.setFont (juce::FontOptions (10.0f));
    hint.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (hint);

    setOpaque (true);
    showTab (0);
}

void FXAssetPanel::showTab (int index)
{
    for (int i = 0; i < tabButtons.size(); ++i)
    {
        tabButtons[i]->setToggleState (i == index, juce::dontSendNotification);
        tabs[(size_t) i]->setVisible (i == index);

        if (i == index)
            hint.setText (tabTexts[i].hint, juce::dontSendNotification);
    }
}

void FXAssetPanel::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (35, 35, 40));

    g.setGradientFill (juce::ColourGradient::vertical (juce::Colour (48, 48, 53), 0.0f, juce::Colour (40, 40, 45), tabBarHeight));
    g.fillRect (0, 0, getWidth(), tabBarHeight);
    g.setColour (juce::Colour (60, 60, 65));
    g.fillRect (0, tabBarHeight - 1, getWidth(), 1);

    g.setColour (juce::Colour (40, 40, 45));
    g.fillRect (0, tabBarHeight, getWidth(), hintHeight);
    g.setColour (juce::Colour (55, 55, 60));
    g.fillRect (0, tabBarHeight + hintHeight - 1, getWidth(), 1);
}

void FXAssetPanel::resized()
{
    auto area = getLocalBounds();
    auto bar = area.removeFromTop (tabBarHeight).reduced (4);
    const auto cellWidth = bar.getWidth() / tabButtons.size();

    for (auto* button : tabButtons)
        button->setBounds (bar.removeFromLeft (cellWidth).reduced (1));

    hint.setBounds (area.removeFromTop (hintHeight));

    for (auto* tab : tabs)
        tab->setBounds (area);
}
