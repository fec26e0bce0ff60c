#pragma once

/** The kinds of control, by category. */
class ComponentTreeBrowser final : public juce::Component,
                                   public juce::DragAndDropContainer
{
public:
    ComponentTreeBrowser();
    ~ComponentTreeBrowser() override    { tree.setRootItem (nullptr); }

    void paint (juce::Graphics&) override;
    void resized() override    { tree.setBounds (getLocalBounds().reduced (4)); }

private:
    std::unique_ptr<juce::TreeViewItem> root;
    juce::TreeView tree;
};
