#pragma once

/** Writes names into zones: along the top when there is room, else downwards, a letter a line. Remembers the shapes of
    the letters, as laying out each name anew would make a full map slow. */
class ZoneLettering
{
public:
    void draw (juce::Graphics&, const juce::String& name, juce::Rectangle<int> zone);

private:
    struct Letter
    {
        juce::GlyphArrangement glyphs;
        float width = 0.0f;
    };

    const Letter& getLetter (juce::juce_wchar);

    const juce::Font font { juce::FontOptions (13.0f) };
    std::map<juce::juce_wchar, Letter> letters;
};
