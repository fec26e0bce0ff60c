#include "mapping/ButtonRow.h"

ButtonRow::ButtonRow (const std::vector<Entry>& entries)
{
    auto x = 0;

    for (const auto& entry : entries)
    {
        auto* button = buttons.add (new juce::TextButton (entry.text));
        button->onClick = entry.onClick;
        addAndMakeVisible (button);

        places.emplace_back (x, x + entry.width);
        fullWidth = x + entry.width;
        x = fullWidth + entry.gapAfter;
    }
}

void ButtonRow::resized()
{
    const auto fit = [this] (int x) { return x * juce::jmin (getWidth(), fullWidth) / fullWidth; };

    for (int i = 0; i < buttons.size(); ++i)
    {
        const auto place = places[(size_t) i];
        buttons[i]->setBounds (fit (place.getStart()), 0, fit (place.getEnd()) - fit (place.getStart()), getHeight());
    }
}
