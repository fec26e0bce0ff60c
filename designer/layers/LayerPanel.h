#pragma once

#include "widgets/themes/ThemeManager.h"

class LayerPanelContent;

/** The list of layers and their groups, under a header with buttons to add and delete. It only shows the rows it is given, and
    reports what the user does with them.
*/
class LayerPanel final : public juce::Component,
                         public juce::TooltipClient,
                         private ThemeChangeListener
{
public:
    enum Kind { layer, group };

    struct Item
    {
        Kind kind = layer;
        juce::String name;
        bool visible = true, locked = false;
        float opacity = 1.0f;
        int depth = 0; // in how many groups it is
        bool expanded = true;
        int layerIndex = -1; // among all layers, whether shown or not; groups have none
        juce::String groupId; // empty for a layer
    };

    /** Layers are named by their index, groups by their id. While an opacity is dragged an undo step is open. */
    struct Listener
    {
        virtual ~Listener() = default;

        virtual void layerRenamed (int layerIndex, const juce::String& newName) = 0;
        virtual void layerMoved (int from, int to) = 0;
        virtual void layerMovedToGroup (int layerIndex, const juce::String& groupId) = 0; // an empty id: out of all groups
        virtual void layerSelected (int layerIndex) = 0;
        virtual void layerVisibilityChanged (int layerIndex, bool isVisible) = 0;
        virtual void layerLockChanged (int layerIndex, bool isLocked) = 0;
        virtual void layerOpacityChanged (int layerIndex, float opacity) = 0;
        virtual void layerAddRequested() = 0;
        virtual void layerDeleteRequested (int layerIndex) = 0;

        virtual void layerGroupAddRequested() = 0;
        virtual void layerGroupDeleteRequested (const juce::String& groupId) = 0;
        virtual void layerGroupRenamed (const juce::String& groupId, const juce::String& newName) = 0;
        virtual void layerGroupExpandedChanged (const juce::String& groupId, bool isExpanded) = 0;
        virtual void layerGroupVisibilityChanged (const juce::String& groupId, bool isVisible) = 0;
        virtual void layerGroupLockChanged (const juce::String& groupId, bool isLocked) = 0;
        virtual void layerGroupOpacityChanged (const juce::String& groupId, float opacity) = 0;
    };

    LayerPanel();
    ~LayerPanel() override;

    void setItems (std::vector<Item> rows);
    void setSelectedLayer (int layerIndex);

    /** Brings its row into view, if it has one. */
    void scrollToSelectedLayer();

    void addListener (Listener*);
    void removeListener (Listener*);

    void mouseMove (const juce::MouseEvent&) override    { repaint (getHeader()); }
    void mouseExit (const juce::MouseEvent&) override    { repaint (getHeader()); }
    void mouseDown (const juce::MouseEvent&) override;
    void paint (juce::Graphics&) override;
    void resized() override;
    juce::String getTooltip() override;

private:
    enum class Button { addGroup, add, remove }; // from left to right

    void themeChanged() override    { repaint(); }
    void showAddMenu();
    juce::Rectangle<int> getHeader() const    { return getLocalBounds().removeFromTop (30); }
    juce::Rectangle<int> getArea (Button) const;
    std::optional<Button> findButton (juce::Point<int> position) const;

    std::unique_ptr<LayerPanelContent> content;
    juce::Viewport viewport;
};
