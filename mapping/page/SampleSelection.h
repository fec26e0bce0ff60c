#pragma once

/** What is selected on the sample page: a layer, one sample in each layer, and perhaps several in the selected one.
    All are indices, -1 for none. */
class SampleSelection
{
public:
    int getLayer() const noexcept    { return currentLayer; }
    void setLayer (int layer);

    int getSample() const;
    void setSample (int index)    { setSampleOfLayer (currentLayer, index); }
    void setSampleOfLayer (int layer, int index);

    void clearMultiSelection() noexcept;
    void clear()    { clearMultiSelection(); setSample (-1); }

    /** Selects this one alone. A Ctrl-click keeps it, and adds another or takes one away. */
    void click (int index);

    /** Returns the sample if this has added it, else -1. */
    int controlClick (int index);

    /** Replaces the multi-selection with all from first to last. */
    void selectSpan (int first, int last);

    /** Likewise, from the sample that was selected last to this one. */
    void extendTo (int index);

    /** Returns the last one that this added. When this takes the last one away, nothing is selected. */
    int toggle (const std::vector<int>& indices);

    /** What is shown as selected, and what a command acts on: the multi-selection in the order in which it grew, else
        the selected sample. */
    std::vector<int> getTargets() const;

    // The other layers keep their samples
    void layerAdded (int layer);
    void layerRemoved (int layer);

private:
    int currentLayer = 0;
    bool isClicked = false; // else an import or the page itself has selected the layer's sample
    std::vector<int> layerSelections, multiSelection;
};
