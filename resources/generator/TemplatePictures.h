#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/*  The pictures of the project templates. Most come in two styles: teal and blue for synthesisers, orange and coral for
    effects. Strips have their frames one below the other, lowest value first.
*/

/** Hands over each of them with the name of its file. */
void drawTemplatePictures (const juce::Typeface::Ptr&, const std::function<void (const juce::String& fileName, const juce::Image&)>& save);

// Controls
juce::Image drawKnobFilmstrip (bool isEffect);
juce::Image drawFaderThumb (bool isEffect);
juce::Image drawVuFilmstrip (bool isEffect);
juce::Image drawBrowserButtonImage (const juce::Typeface::Ptr&, const juce::String& label, bool isLit, bool isEffect);
juce::Image drawPanelToggleButtonImage (const juce::Typeface::Ptr&, const juce::String& label, juce::Colour accent, bool isLit);

// What lies behind them
juce::Image drawTemplateBackground (const juce::Typeface::Ptr&, bool isEffect);

/** For a fader that lies on a panel. */
juce::Image drawFaderTrackImage();

struct FlatPanel
{
    const char* name;
    const char* title;
    int width, height;
    juce::uint32 firstFill, secondFill, accent;
    int numFaders = 0;
    juce::Rectangle<float> firstFader {};
};

juce::Image drawFlatPanel (const juce::Typeface::Ptr&, const FlatPanel&);

// Previews of whole templates
juce::Image drawTemplateThumbnail (const juce::Typeface::Ptr&, bool isEffect);
juce::Image drawEqTemplateThumbnail (const juce::Typeface::Ptr&);
