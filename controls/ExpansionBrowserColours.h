#pragma once

/** Of the expansion browser, on the canvas and in an exported plug-in. */
namespace ExpansionBrowserColours
{
    inline const juce::Colour background { 0xf0181818 }, outline { 0xff444444 }, card { 0xff2a2a2a }, name { 0xffffffff },
                              details { 0xffaaaaaa };
}
