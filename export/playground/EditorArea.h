#pragma once

#include "export/playground/ClippingWindow.h"

/** Holds a plug-in's editor at its own size: a small one at the top left, a large one with scroll bars. */
class EditorArea final : public juce::Component
{
public:
    explicit EditorArea (juce::Colour background);

    /** Destroys the one that was there. May be null. */
    void setEditor (std::unique_ptr<juce::AudioProcessorEditor>);
    juce::AudioProcessorEditor* getEditor() const noexcept    { return pluginEditor.get(); }

    void resized() override;

private:
    /** As large as the editor, which may change its size by itself. */
    struct Holder final : juce::Component
    {
        void childBoundsChanged (juce::Component* editor) override    { setSize (editor->getWidth(), editor->getHeight()); }
    };

    Holder editorHolder;
    juce::Viewport editorViewport;
    ClippingWindow window { editorViewport };
    std::unique_ptr<juce::AudioProcessorEditor> pluginEditor;
};
