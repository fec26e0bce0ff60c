#include "designer/canvas/GUIView.h"

GUIView::GUIView (juce::ValueTree projectTree, juce::MidiKeyboardState*)
    : projectState (std::move (projectTree)), guiState (projectState.getChildWithName (IDs::GUI))
{
}

GUIView::~GUIView() = default;

DesignControl* GUIView::findControl (const juce::ValueTree&) const              { return nullptr; }
std::vector<DesignControl*> GUIView::getControls (ControlType) const             { return {}; }
juce::ValueTree GUIView::getComponentStateByCompIndex (int) const               { return {}; }
void GUIView::selectComponent (int, bool)                                       {}
bool GUIView::isInMultiSelection (int) const                                    { return false; }
std::vector<int> GUIView::getValidSelectedCompIndices() const                   { return {}; }
void GUIView::showSelectionContextMenu (juce::Point<int>)                       {}
void GUIView::duplicateCompAtIndex (int)                                        {}
void GUIView::replaceAssetGlobally (const juce::String&, const juce::String&)   {}
int GUIView::getLayerCount() const                                              { return 0; }
juce::String GUIView::getLayerName (int) const                                  { return {}; }
void GUIView::moveComponentToLayer (int, int)                                   {}
juce::PopupMenu GUIView::createLayerMenu (int)                                  { return {}; }
void GUIView::buttonToggled (int, bool)                                         {}
void GUIView::labelToggled (int, bool)                                          {}
void GUIView::staticImageToggled (int, bool)                                    {}
void GUIView::tabbedContainerTabChanged (int, int, const juce::String&)         {}
void GUIView::componentDragged (int, juce::Point<int>, bool)                    {}
void GUIView::addComponentToTab (int, int, int)                                 {}
void GUIView::addAssetToPanel (const juce::String&, int, int, int)              {}
float GUIView::getMeterLevel (const juce::String&) const                        { return -60.0f; }
bool GUIView::isInterestedInDragSource (const SourceDetails&)                   { return false; }
void GUIView::itemDropped (const SourceDetails&)                                {}
