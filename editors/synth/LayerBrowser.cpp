#include "editors/synth/LayerBrowser.h"

#include "model/instrument/SynthModules.h"
#include "widgets/rows/ScopedHide.h"

LayerBrowser::LayerBrowser()
{
    title.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (title);

    addLayerButton.onClick = [this]
    {
        userAddsLayer = true;
        onLayerAdded ("New Layer");
    };

    addAndMakeVisible (addLayerButton);

    viewport.setViewedComponent (&content, false);
    viewport.setScrollBarsShown (true, false);
    addAndMakeVisible (viewport);

    ThemeManager::getInstance().addListener (this);
    themeChanged();
}

LayerBrowser::~LayerBrowser()    { ThemeManager::getInstance().removeListener (this); }

void LayerBrowser::showLayers (const SynthLayers& layers)
{
    const auto oldSize = items.size();
    const ScopedHide hide (content);
    items.clear();

    for (int i = 0; i < layers.size(); ++i)
        addLayerFromState (layers.get (i)->name, layers.get (i)->node);

    updateLayout();

    if (std::exchange (userAddsLayer, false) && items.size() > oldSize)
        viewport.setViewPosition (0, items.getLast()->getY()); // it lies below those there were
}

void LayerBrowser::addLayerFromState (const juce::String& name, const juce::ValueTree& layerNode)
{
    const auto index = items.size();
    auto* item = items.add (new LayerItem (name, layerNode));

    item->onHeightChanged = [this] { updateLayout(); };
    item->onDelete = [this, index] { onLayerDeleted (index); };
    item->onAddModule = [this, index] (const auto& type) { onModuleAddedToLayer (index, type); };
    item->onDeleteModule = [this, index] (const auto& moduleId) { onModuleDeletedFromLayer (index, moduleId); };
    item->onRowPressed = [this, index] (const auto& parameterID, const auto& moduleId)
    {
        rowPressed (parameterID, index, moduleId);
    };
    content.addAndMakeVisible (item);
}

void LayerBrowser::rowPressed (const juce::String& parameterID, int layerIndex, const juce::String& moduleId)
{
    if (! connectArmed || waitingComponentID.isEmpty())
        return;

    juce::NullCheckedInvocation::invoke (onParameterSelected, parameterID, "layer_" + juce::String (layerIndex), moduleId);
    waitingComponentID.clear();
    connectArmed = false;
}

//==============================================================================
void LayerBrowser::resized()
{
    auto area = getLocalBounds();
    title.setBounds (area.removeFromTop (30));
    addLayerButton.setBounds (area.removeFromTop (40).reduced (4));
    viewport.setBounds (area);
    updateLayout();
}

void LayerBrowser::updateLayout()
{
    constexpr int scrollBarRoom = 20;
    const auto width = juce::jmax (0, getWidth() - scrollBarRoom);
    auto y = 0;

    for (auto* item : items)
    {
        item->setBounds (0, y, width, item->getPreferredHeight());
        y = item->getBottom();
    }

    content.setSize (width, y);
}

void LayerBrowser::paint (juce::Graphics& g)
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();
    g.fillAll (theme.panel.darker (0.2f));
    g.setColour (theme.border);
    g.fillRect (getLocalBounds().removeFromRight (1));
}

void LayerBrowser::themeChanged()
{
    title.setColour (juce::Label::textColourId, ThemeManager::getInstance().getCurrentTheme().text);
    repaint();
}
