#pragma once

/** Of panels that store none. */
namespace PanelColours
{
    const juce::Colour background { 0xff2a2a2a }, header { 0xff3a3a3a }, border { 0xff4a4a4a };
}
