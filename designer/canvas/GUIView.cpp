#include "designer/canvas/GUIView.h"
#include "services/RUndoManager.h"

GUIView::GUIView (juce::ValueTree projectTree, juce::MidiKeyboardState* keyboardState)
    : projectState (std::move (projectTree)), guiState (projectState.getChildWithName (IDs::GUI)), controls (*this, keyboardState)
{
    setWantsKeyboardFocus (true);
    setSize (guiState[IDs::guiW], guiState[IDs::guiH]); // controls are kept inside it while they load

    for (const auto& node : getControlNodes())
        controls.load (node);

    for (const auto& kind : getControlKinds())
        controls.renumber (kind.type);

    updateBG();
    controlsAdded();

    guiState.addListener (this);
    RUndoManager::get()->addChangeListener (this);
}

GUIView::~GUIView()
{
    if (auto* undoManager = RUndoManager::getInstanceWithoutCreating())
        undoManager->removeChangeListener (this);

    guiState.removeListener (this);
    controls.clear();
}

//==============================================================================
std::vector<juce::ValueTree> GUIView::getControlNodes() const
{
    std::vector<juce::ValueTree> nodes;

    for (const auto& child : guiState)
        if (findControlKind (child) != nullptr)
            nodes.push_back (child);

    return nodes;
}

juce::ValueTree GUIView::getComponentStateByCompIndex (int compIndex) const
{
    const auto child = guiState.getChild (compIndex - 1);
    return findControlKind (child) != nullptr ? child : juce::ValueTree();
}

void GUIView::reindexComps()
{
    if (! guiState.isValid())
        return;

    guiState.setProperty (IDs::selectedComp, 0, nullptr);

    for (int i = 0; i < guiState.getNumChildren(); ++i)
        guiState.getChild (i).setProperty (IDs::compIndex, i + 1, nullptr);
}

void GUIView::controlsAdded()
{
    reindexComps();
    resized();
    updateComponentVisibility();
    repaint();
}

void GUIView::setComponentLinkID (int compIndex, const juce::String& linkID)
{
    if (auto node = getComponentStateByCompIndex (compIndex); node.isValid())
        node.setProperty (IDs::linkID, linkID, RUndoManager::get());
}

void GUIView::replaceAssetGlobally (const juce::String& oldName, const juce::String& newPath)    { images.replaceEverywhere (oldName, newPath); }

//==============================================================================
juce::String GUIView::createLayerForComponent (const juce::String& name)    { return layers.create (name); }
void GUIView::moveComponentToLayer (int, int)                               {}
juce::PopupMenu GUIView::createLayerMenu (int)                              { return {}; }

void GUIView::setPreviewModeOn (bool)    {}
void GUIView::setTestModeOn (bool)       {}

//==============================================================================
void GUIView::valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&)    {}
void GUIView::valueTreeChildAdded (juce::ValueTree&, juce::ValueTree&)                {}
void GUIView::valueTreeChildRemoved (juce::ValueTree&, juce::ValueTree&, int)         {}
void GUIView::changeListenerCallback (juce::ChangeBroadcaster*)                       { removal.loadReturnedControls(); }

//==============================================================================
void GUIView::resized()
{
    markHueSatDirty();
    controls.placeAll();
}

void GUIView::paint (juce::Graphics& g)    { background.paint (g, *this, ! previewModeOn && ! testModeOn); }

void GUIView::paintOverChildren (juce::Graphics& g)
{
    if (const auto band = pointer.getRubberBand(); ! band.isEmpty())
    {
        g.setColour (juce::Colours::white.withAlpha (0.3f));
        g.fillRect (band);
        g.setColour (juce::Colours::white);
        g.drawRect (band);
    }

    g.setColour (juce::Colours::lightgreen);

    for (const auto compIndex : getValidSelectedCompIndices())
        g.drawRect (DesignFrame::getStoredBounds (getComponentStateByCompIndex (compIndex)).expanded (1), 2);
}

void GUIView::renderIntoImage (const juce::Image& image)
{
    juce::Graphics g (image);
    paintEntireComponent (g, true);
}
