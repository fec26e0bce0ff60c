#pragma once

/** Of the preset browser. */
namespace BrowserColours
{
    inline const juce::Colour background { 0xff181818 }, outline { 0xff333333 }, header { 0xff111111 },
                              text { 0xffdddddd }, selection { 0x4c3498db };
}
