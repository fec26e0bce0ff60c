#include "export/playground/EditorArea.h"

#include "export/playground/ForeignWindows.h"

EditorArea::EditorArea (juce::Colour background) : frame (background), sheet (background)
{
    editorViewport.setViewedComponent (&editorHolder, false);
    editorViewport.onScroll = [this] { placeWindows(); };
    addAndMakeVisible (editorViewport);
    addAndMakeVisible (frame);
    frame.getContent().addAndMakeVisible (sheet);
}

EditorArea::~EditorArea()
{
    editorViewport.onScroll = nullptr;
    setEditor (nullptr);
}

void EditorArea::setEditor (std::unique_ptr<juce::AudioProcessorEditor> editor)
{
    if (pluginEditor != nullptr)
    {
        pluginEditor->removeComponentListener (this);
        hideForeignWindows (*pluginEditor);
    }

    pluginEditor.reset();
    editorHolder.setBounds ({});
    pluginEditor = std::move (editor);

    if (pluginEditor == nullptr)
        return;

    pluginEditor->setTopLeftPosition (0, 0);
    editorHolder.setSize (pluginEditor->getWidth(), pluginEditor->getHeight());
    pluginEditor->addComponentListener (this);
    sheet.getContent().addAndMakeVisible (*pluginEditor);
}

void EditorArea::componentMovedOrResized (juce::Component& editor, bool, bool)
{
    editorHolder.setSize (editor.getWidth(), editor.getHeight());
    placeWindows();
}

void EditorArea::resized()    { editorViewport.setBounds (getLocalBounds()); }

void EditorArea::placeWindows()
{
    sheet.setBounds (editorHolder.getBounds());
    frame.setSize (editorViewport.getViewWidth(), editorViewport.getViewHeight());
}
