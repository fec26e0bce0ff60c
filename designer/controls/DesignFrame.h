#pragma once

#include "widgets/dialogs/FileDialog.h"

class GUIView;

/** What all design controls do alike; each owns one: the hover outline, selecting, moving and resizing with undo, the context
    menu, and where the control may stand.

    It listens to the mouse of its control. While the designer previews the interface it leaves the mouse alone.
*/
class DesignFrame final : private juce::MouseListener
{
public:
    using Zone = juce::ResizableBorderComponent::Zone;

    static constexpr int everyEdge = Zone::left | Zone::top | Zone::right | Zone::bottom;

    struct MenuItem
    {
        juce::String text; // empty for a separator
        std::function<void()> chosen; // only called while the control exists
        std::vector<MenuItem> subItems {}; // makes it a menu of its own
    };

    /** moveTransaction is what undo calls a drag: "Moving knob". */
    DesignFrame (juce::Component& controlToFrame, juce::ValueTree controlNode, juce::String moveTransaction);
    ~DesignFrame() override;

    /** The items above "Move to Layer". */
    void setMenu (juce::String header, std::vector<MenuItem> items);

    /** The menu as it stands now, with the layers there are. */
    juce::PopupMenu createMenu() const;

    // Menu items that many kinds have
    MenuItem duplicateItem (juce::String text);
    MenuItem removeItem (juce::String text);
    MenuItem disconnectItem();

    // How the kinds differ
    bool showsLink = false;                                 // outlined while it drives a parameter
    int resizingEdges = Zone::bottom;                       // with the corners at them
    bool otherEdgesMove = true;                             // otherwise nothing can be dragged there
    juce::MouseCursor moveCursor;                           // where the control can be moved, away from the edges
    bool sharesMenus = true;                                // has the menu of the selection and that of the layers
    bool selectsOnRightPress = false;
    bool savesOnRelease = false;                            // otherwise the node follows every step of a drag
    bool staysInside = true;                                // otherwise it can hang over the interface's edge
    bool snapsToGrid = false;
    juce::Point<int> smallestSize { 10, 10 };               // that a drag can make: enough to see and to grab
    juce::Colour hoverColour { juce::Colours::blue };       // transparent: no outline

    /** Returns true when the control has used the press itself: it is selected then, but not dragged. */
    std::function<bool (const juce::MouseEvent&)> onPress;

    void setPreviewModeOn (bool isOn);
    bool isPreviewModeOn() const noexcept         { return previewModeOn; }
    bool isHovered() const noexcept               { return hovered; }

    /** Writes the bounds into the node; the canvas then places the control. */
    void savePosition (juce::Rectangle<int> bounds);

    /** Gives the size of an older project its new names, and a node without any the default. A control stays where it was stored,
        also outside the interface: opening and undoing change nothing.
    */
    void completeStoredSize (int defaultWidth = 0, int defaultHeight = 0);

    /** False while the control looks as in the finished plug-in. */
    bool showsMarks() const;

    /** One outline while hovered, an orange one for a control that drives a parameter. */
    void paintOutline (juce::Graphics&) const;

    /** The node's bounds; older projects name the size differently. */
    static juce::Rectangle<int> getStoredBounds (const juce::ValueTree& controlNode);

    /** True when the node drives a parameter. */
    static bool isLinked (const juce::ValueTree& controlNode);

    GUIView* findCanvas() const;
    int getCompIndex() const;

    /** For menu items that ask something; they close with the control. */
    FileDialog fileDialog;
    AlertBox alertBox;

private:
    void mouseMove (const juce::MouseEvent&) override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

    void updateZone (const juce::MouseEvent&);
    bool isResizing() const noexcept    { return (zone.getZoneFlags() & resizingEdges) != 0; }
    bool canDragHere() const noexcept   { return otherEdgesMove || zone.isDraggingWholeObject() || isResizing(); }
    juce::Rectangle<int> getParentArea() const;
    juce::Rectangle<int> getResized (juce::Point<int> mouseOffset) const;
    juce::Rectangle<int> getMoved (juce::Point<int> delta) const;
    void addTo (juce::PopupMenu&, const std::vector<MenuItem>&) const;
    void saveDragged (juce::Rectangle<int> bounds);
    void select (bool toggle);
    bool showMenu();

    juce::Component& control;
    juce::ValueTree node;
    juce::String transaction, menuHeader;
    std::vector<MenuItem> menuItems;

    Zone zone;
    juce::Point<int> pressPosition;
    juce::Rectangle<int> pressBounds;
    bool previewModeOn = false, hovered = false, dragging = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (DesignFrame)
};
