#include "export/playground/EditorArea.h"

EditorArea::EditorArea (juce::Colour background)
{
    editorViewport.setViewedComponent (&editorHolder, false);
    window.setColour (juce::ResizableWindow::backgroundColourId, background);
    addChildComponent (window);
}

void EditorArea::setEditor (std::unique_ptr<juce::AudioProcessorEditor> editor)
{
    pluginEditor.reset();
    editorHolder.setSize (0, 0);
    pluginEditor = std::move (editor);
    window.setVisible (pluginEditor != nullptr);

    if (pluginEditor == nullptr)
        return;

    pluginEditor->setTopLeftPosition (0, 0);
    editorHolder.addAndMakeVisible (*pluginEditor);
    editorHolder.childBoundsChanged (pluginEditor.get());
}

void EditorArea::resized()    { window.setBounds (getLocalBounds()); }
