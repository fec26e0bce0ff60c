#pragma once

#include "export/playground/ChildWindow.h"

/** Holds a plug-in's editor at its own size: a small one at the top left, a large one with scroll bars.

    An editor is a system window: it covers whatever the program draws, and stays where it is when a component around it
    moves. So it lies in a window that is moved for scrolling, and that one in another, which cuts off what sticks out. */
class EditorArea final : public juce::Component,
                         private juce::ComponentListener
{
public:
    explicit EditorArea (juce::Colour background);
    ~EditorArea() override;

    /** Destroys the one that was there. May be null. */
    void setEditor (std::unique_ptr<juce::AudioProcessorEditor>);
    juce::AudioProcessorEditor* getEditor() const noexcept    { return pluginEditor.get(); }

    void resized() override;

private:
    struct ScrollBars final : juce::Viewport
    {
        void visibleAreaChanged (const juce::Rectangle<int>&) override    { juce::NullCheckedInvocation::invoke (onScroll); }
        std::function<void()> onScroll;
    };

    void placeWindows();
    void componentMovedOrResized (juce::Component& editor, bool, bool) override;

    juce::Component editorHolder; // empty, and as large as the editor
    ScrollBars editorViewport;
    ChildWindow frame, sheet;
    std::unique_ptr<juce::AudioProcessorEditor> pluginEditor;
};
