#pragma once

class LayerParameters;

/** What the user does to samples of a layer: one undo step each. Indices of no sample are ignored. */
namespace SampleCommands
{
    void remove (LayerParameters&, std::vector<int> indices);

    /** Roots and keys, as far as there are keys. */
    void transpose (LayerParameters&, const std::vector<int>& indices, int semitones);

    /** To the place before its own, or the one after. */
    void reorder (LayerParameters&, int index, bool towardsStart);

    void moveVelocities (LayerParameters&, int index, int steps);
}
