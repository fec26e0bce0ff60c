#pragma once

class LayerParameters;

/** A file whose name says which note it holds. */
struct NamedSound
{
    juce::File file;
    int note;
};

/** Many libraries call middle C "C4", where we count C3 as 60. True when these recordings sound an octave below their names:
    some of them are listened to. What can't be heard for certain is taken as the layer's last named sample was. */
bool areNamedOctaveHigh (const std::vector<NamedSound>&, const LayerParameters&);
