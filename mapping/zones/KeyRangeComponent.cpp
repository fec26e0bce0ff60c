#include "mapping/zones/KeyRangeComponent.h"

#include "services/RUndoManager.h"
#include "widgets/rows/UndoStep.h"

KeyRangeComponent::KeyRangeComponent (InstrumentParameters& instrument, juce::MidiKeyboardState& keyboardState)
    : keyboard (keyboardState), presetWatch (instrument, *this)
{
    content.addAndMakeVisible (canvas);
    content.addAndMakeVisible (keyboard);
    viewport.setViewedComponent (&content, false);
    viewport.setScrollBarsShown (false, false, false, true);
    viewport.setWantsKeyboardFocus (false);
    addAndMakeVisible (viewport);

    keyboard.setScrollButtonsVisible (false); // rounding would bring them up at some widths, and shift all keys
    keyboard.setLowestVisibleKey (0);
    keyboard.setBlackNoteWidthProportion (0.625f);
    keyboard.rightClickOnMidiNote = [this] (int note)
    {
        if (auto* sample = canvas.getSelectedSample())
        {
            const UndoStep step ("Set Root Note");
            sample->setRootNote (note);
        }
    };
}

void KeyRangeComponent::loadKeyRangeBlocks (LayerParameters* newLayer)
{
    layer = newLayer;
    layerKeys = layer != nullptr ? layer->getKeyRange() : juce::Range<int>();
    canvas.showLayer (layer);
    updateRootNoteDisplay();
}

void KeyRangeComponent::setSelectedSamples (const std::vector<int>& indices)
{
    canvas.setSelectedZones (indices);
    updateRootNoteDisplay();
}

void KeyRangeComponent::updateRootNoteDisplay()
{
    const auto* sample = canvas.getSelectedSample();
    keyboard.setRootNote (sample != nullptr ? sample->getRootNote() : -1);
}

void KeyRangeComponent::layerKeyRangeChanged()
{
    if (layer == nullptr || std::exchange (layerKeys, layer->getKeyRange()) == layer->getKeyRange())
        return; // another layer's

    if (! RUndoManager::get()->isPerformingUndoRedo()) // that step holds the samples' ranges too
        updateKeyRangeContrainers();
}

/** A hand that goes too far and comes back within the same edit leaves the zones where they were. */
void KeyRangeComponent::updateKeyRangeContrainers()
{
    if (const auto step = RUndoManager::get()->getStepNumber(); std::exchange (constrainingStep, step) != step)
    {
        keysBeforeStep.clear();

        for (int i = 0; i < layer->getNumSamples(); ++i)
            keysBeforeStep.emplace_back (layer->getSampleParameters (i), layer->getSampleParameters (i)->getKeyRange());
    }

    for (const auto& [sample, keys] : keysBeforeStep)
        if (const auto constrained = layerKeys.constrainRange (keys); sample != nullptr && constrained != sample->getKeyRange())
            sample->setKeyRange (constrained);
}

//==============================================================================
void KeyRangeComponent::setZoomLevel (float newLevel)
{
    const auto middle = viewport.getViewPositionX() + viewport.getWidth() / 2.0;
    const auto anchor = canvas.getWidth() > 0 ? middle / canvas.getWidth() : 0.5;
    const auto wasUnzoomed = juce::exactlyEqual (zoomLevel, 1.0f);

    zoomLevel = juce::jlimit (0.5f, 3.0f, newLevel);
    resized();

    if (wasUnzoomed)
        centerView();
    else
        scrollTo (anchor * canvas.getWidth());
}

void KeyRangeComponent::centerView()
{
    const auto* sample = canvas.getSelectedSample();
    const auto column = canvas.getGrid().getColumn (sample != nullptr ? sample->getRootNote() : 60);
    scrollTo ((column.getStart() + column.getEnd()) / 2.0);
}

void KeyRangeComponent::scrollTo (double centreX)
{
    viewport.setViewPosition ((int) std::lround (centreX) - viewport.getWidth() / 2, 0);
}

void KeyRangeComponent::paint (juce::Graphics& g)    { g.fillAll (findColour (juce::ResizableWindow::backgroundColourId)); }

void KeyRangeComponent::resized()
{
    constexpr int keyboardHeight = 70, numWhiteKeys = 75;

    if (getLocalBounds().isEmpty())
        return;

    viewport.setBounds (getLocalBounds());
    content.setSize ((int) std::ceil ((float) getWidth() * zoomLevel), getHeight());

    auto area = content.getLocalBounds();
    keyboard.setKeyWidth ((float) getWidth() * zoomLevel / numWhiteKeys);
    keyboard.setBounds (area.removeFromBottom (keyboardHeight));
    canvas.setBounds (area);

    ZoneGrid grid;
    grid.layOut (keyboard, area.getHeight());
    canvas.setGrid (grid);
}
