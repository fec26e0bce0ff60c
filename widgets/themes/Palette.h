#pragma once

/** The colours of what is dark in both themes: panels, bars, menus and dialogs. */
namespace DarkColors
{
    inline const juce::Colour background    { 0xff1a1a1a },
                              panelBg       { 0xff222222 },
                              sectionHeader { 0xff3d2a1a }, // and what is selected
                              border        { 0xff3a3a3a },
                              accent        { 0xffff9500 },
                              textPrimary   { 0xffffffff },
                              textSecondary { 0xffcccccc },
                              textMuted     { 0xff888888 },
                              controlBg     { 0xff2a2a2a },
                              controlBorder { 0xff4a4a4a };
}
