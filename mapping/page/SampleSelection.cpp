#include "mapping/page/SampleSelection.h"

void SampleSelection::setLayer (int layer)
{
    if (std::exchange (currentLayer, layer) != layer)
        clearMultiSelection();
}

int SampleSelection::getSample() const
{
    return juce::isPositiveAndBelow (currentLayer, layerSelections.size()) ? layerSelections[(size_t) currentLayer] : -1;
}

void SampleSelection::setSampleOfLayer (int layer, int index)
{
    layerSelections.resize (juce::jmax (layerSelections.size(), (size_t) layer + 1), -1);
    layerSelections[(size_t) layer] = index;
}

void SampleSelection::clearMultiSelection() noexcept
{
    multiSelection.clear();
    isClicked = false;
}

void SampleSelection::click (int index)
{
    clearMultiSelection();
    setSample (index);
    isClicked = true;
}

int SampleSelection::controlClick (int index)
{
    if (multiSelection.empty() && isClicked && getSample() >= 0)
        multiSelection.push_back (getSample());

    return toggle ({ index });
}

void SampleSelection::selectSpan (int first, int last)
{
    multiSelection.resize ((size_t) juce::jmax (0, last - first + 1));
    std::iota (multiSelection.begin(), multiSelection.end(), first);
}

void SampleSelection::extendTo (int index)
{
    const auto anchor = ! multiSelection.empty() ? multiSelection.back() : getSample() >= 0 ? getSample() : index;
    selectSpan (juce::jmin (anchor, index), juce::jmax (anchor, index));
}

int SampleSelection::toggle (const std::vector<int>& indices)
{
    auto lastAdded = -1;

    for (const auto index : indices)
        if (std::erase (multiSelection, index) == 0)
            lastAdded = multiSelection.emplace_back (index);

    if (multiSelection.empty())
        setSample (-1);

    return lastAdded;
}

std::vector<int> SampleSelection::getTargets() const
{
    return multiSelection.empty() && getSample() >= 0 ? std::vector { getSample() } : multiSelection;
}

void SampleSelection::layerAdded (int layer)
{
    if (juce::isPositiveAndBelow (layer, layerSelections.size()))
        layerSelections.insert (layerSelections.begin() + layer, -1);
}

void SampleSelection::layerRemoved (int layer)
{
    if (juce::isPositiveAndBelow (layer, layerSelections.size()))
        layerSelections.erase (layerSelections.begin() + layer);
}
