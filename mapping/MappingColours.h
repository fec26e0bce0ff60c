#pragma once

namespace MappingColours
{
    /** Selected rows, zones, the root note and the frame around a drop. */
    inline const juce::Colour highlight { 0xff00807d };
}
