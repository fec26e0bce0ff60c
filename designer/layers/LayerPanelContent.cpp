/*
 * Lays out and draws a list of layer and group rows of equal height, and turns mouse actions on
 * them into reports. Clicks, drags and menu choices go to the listeners; the items change only
 * through setItems(), so a row shows its new state once new rows arrive. Painting and hit testing
 * both take their rectangles from getRowLayout(), which keeps clicks in line with the signs as
 * drawn. A gesture lives in pressedRow, dropRow and opacityStep: mouseDown() sets it up,
 * mouseDrag() follows it and mouseUp() ends it, with opacityStep telling an opacity drag from a
 * move.
 */
#include "designer/layers/LayerPanelContent.h"
#include "widgets/dialogs/TextQuestion.h"

static constexpr int rowHeight = 30;

// A press under way outlives new rows: pressedRow is kept, so an opacity drag can go on while its
// reports bring in updated items.
void LayerPanelContent::setItems (std::vector<Item> rows)
{
    items = std::move (rows);
    setSize (getWidth(), rowHeight * (int) items.size());
    // Needed because setSize() does nothing when the size is the same, as after a mere rename.
    repaint();
}

// Counts just the rows it was given, so layers hidden by a collapsed group do not count. With a
// layer selected, two layer rows give true; one layer row gives false however many groups there
// are.
bool LayerPanelContent::canDelete() const
{
    const auto isLayer = [] (const auto& item) { return item.kind == LayerPanel::layer; };
    return selectedLayer >= 0 && std::count_if (items.begin(), items.end(), isLayer) > 1;
}

juce::Rectangle<int> LayerPanelContent::getSelectedRow() const
{
    // Groups have a layerIndex of -1, the same as no selection, so without the test of
    // selectedLayer the first group would match.
    for (int row = 0; row < (int) items.size(); ++row)
        if (selectedLayer >= 0 && items[(size_t) row].layerIndex == selectedLayer)
            return getRowLayout (row).bounds;

    return {};
}

// Groups count as -1 and so never win; without a layer row the result is -1.
int LayerPanelContent::getLastLayer() const
{
    int last = -1;

    for (const auto& item : items)
        last = juce::jmax (last, item.layerIndex);

    return last;
}

//==============================================================================
/** Signs at the left and the opacity at the right keep their room; the name takes what is left. */
LayerPanelContent::RowLayout LayerPanelContent::getRowLayout (int row) const
{
    RowLayout layout;
    layout.bounds = { 0, row * rowHeight, getWidth(), rowHeight };

    // Each step cuts its slot off what the last one left, so the order sets the columns. At width
    // 300 and depth 1 the handle slot is x 2 to 22, the arrow 22 to 40, the indent 40 to 52, the
    // eye 52 to 76, the lock 76 to 100 and the opacity 248 to 298.
    auto rest = layout.bounds.reduced (2, 0);
    const auto takeSquare = [&rest] (int slotWidth, int size)
    {
        return rest.removeFromLeft (slotWidth).withSizeKeepingCentre (size, size);
    };

    layout.handle = takeSquare (20, 16);
    layout.arrow = takeSquare (18, 16);
    // Taken after the arrow, so that handles and arrows stay in one column at any depth. A row
    // outside the list gets no indent instead of an access out of range.
    rest.removeFromLeft (12 * (isRow (row) ? items[(size_t) row].depth : 0));
    layout.eye = takeSquare (24, 20);
    layout.lock = takeSquare (24, 20);
    layout.opacity = rest.removeFromRight (50).reduced (0, 7);
    layout.name = rest.reduced (2, 2);
    return layout;
}

int LayerPanelContent::findRow (juce::Point<int> position) const
{
    const auto row = position.y / rowHeight;
    // The division rounds towards zero, so y = -10 would give row 0; hence the separate test of
    // the sign.
    return position.y >= 0 && isRow (row) ? row : -1;
}

LayerPanelContent::Place LayerPanelContent::findPlace (juce::Point<int> position) const
{
    const auto row = findRow (position);

    if (row < 0)
        return {};

    const auto layout = getRowLayout (row);
    const auto isGroup = items[(size_t) row].kind == LayerPanel::group;

    // A group offers an arrow and a layer a handle. The slot of the other sign matches nothing and
    // ends as Area::none, which still belongs to the row: a press there selects a layer and can
    // start a move.
    for (const auto& [area, bounds] : { std::pair (isGroup ? Area::arrow : Area::handle, isGroup ? layout.arrow : layout.handle),
                                        std::pair (Area::eye, layout.eye), std::pair (Area::lock, layout.lock),
                                        std::pair (Area::opacity, layout.opacity), std::pair (Area::name, layout.name) })
        if (bounds.contains (position))
            return { row, area };

    return { row, Area::none };
}

void LayerPanelContent::mouseMove (const juce::MouseEvent& event)
{
    // Repaints only when the mouse enters another part, not on each pixel it moves.
    if (const auto place = findPlace (event.getPosition()); ! (place == hovered))
    {
        hovered = place;
        repaint();
    }
}

void LayerPanelContent::mouseExit (const juce::MouseEvent&)
{
    hovered = {};
    repaint();
}

juce::String LayerPanelContent::getTooltip()
{
    // Looked up afresh, since hovered may date from before the last setItems() and its row may be
    // gone.
    const auto place = findPlace (getMouseXYRelative());

    switch (place.area)
    {
        case Area::handle:     return "Drag to reorder layers";
        case Area::arrow:      return items[(size_t) place.row].expanded ? "Collapse group" : "Expand group";
        case Area::eye:        return "Show/hide";
        case Area::lock:       return "Lock/unlock (prevents editing)";
        case Area::opacity:    return "Opacity";
        case Area::name:       return "Double-click to rename. Right-click for options.";
        case Area::none:       break;
    }

    return {};
}

//==============================================================================
void LayerPanelContent::mouseDown (const juce::MouseEvent& event)
{
    const auto place = findPlace (event.getPosition());
    // Clears what an earlier press left, so that a press beside the rows or on a sign starts no
    // drag.
    pressedRow = dropRow = -1;
    opacityStep.reset();

    if (place.row < 0)
        return;

    const auto item = items[(size_t) place.row];

    // Tested first, so a right click opens the menu over the signs too, without switching them or
    // changing the selection.
    if (event.mods.isRightButtonDown())
    {
        showMenu (item);
    }
    else if (place.area == Area::arrow)
    {
        listeners.call (&Listener::layerGroupExpandedChanged, item.groupId, ! item.expanded);
    }
    else if (place.area == Area::eye)
    {
        toggleVisible (item);
    }
    else if (place.area == Area::lock)
    {
        toggleLocked (item);
    }
    else if (place.area == Area::opacity)
    {
        // The step has to exist before dragOpacity(), which resumes it. The press alone already
        // sets the opacity to the place under the mouse.
        opacityStep.emplace ("Change Opacity");
        pressedRow = place.row;
        dragOpacity (event.x);
    }
    else if (item.kind == LayerPanel::layer)
    {
        // Only layers get here with a pressedRow, so a group row cannot be dragged.
        pressedRow = place.row;
        setSelectedLayer (item.layerIndex);
        listeners.call (&Listener::layerSelected, item.layerIndex);
    }
}

void LayerPanelContent::mouseDrag (const juce::MouseEvent& event)
{
    if (! isRow (pressedRow))
        return;

    if (opacityStep.has_value())
    {
        dragOpacity (event.x);
        return;
    }

    // Becomes -1 above or below the rows, so letting go there moves nothing.
    dropRow = findRow (event.getPosition());
    repaint();
}

void LayerPanelContent::mouseUp (const juce::MouseEvent&)
{
    // Both are cleared before anything is reported, so listeners that bring in new rows find no
    // drag under way.
    const auto from = std::exchange (pressedRow, -1), to = std::exchange (dropRow, -1);
    repaint();

    if (opacityStep.has_value())
    {
        opacityStep.reset();
        return;
    }

    if (! isRow (from) || ! isRow (to))
        return;

    // Copies, because a listener may replace the items during the call. A drop on a group, or on
    // the layer's own row, reports nothing.
    if (const auto source = items[(size_t) from], target = items[(size_t) to];
        target.kind == LayerPanel::layer && source.layerIndex != target.layerIndex)
        listeners.call (&Listener::layerMoved, source.layerIndex, target.layerIndex);
}

/** Signs can be clicked fast without renaming the row. */
void LayerPanelContent::mouseDoubleClick (const juce::MouseEvent& event)
{
    if (const auto place = findPlace (event.getPosition()); place.row >= 0 && (place.area == Area::name || place.area == Area::none))
        rename (items[(size_t) place.row]);
}

//==============================================================================
void LayerPanelContent::toggleVisible (Item item)
{
    if (item.kind == LayerPanel::group)
        listeners.call (&Listener::layerGroupVisibilityChanged, item.groupId, ! item.visible);
    else
        listeners.call (&Listener::layerVisibilityChanged, item.layerIndex, ! item.visible);
}

void LayerPanelContent::toggleLocked (Item item)
{
    if (item.kind == LayerPanel::group)
        listeners.call (&Listener::layerGroupLockChanged, item.groupId, ! item.locked);
    else
        listeners.call (&Listener::layerLockChanged, item.layerIndex, ! item.locked);
}

void LayerPanelContent::setOpacity (Item item, float opacity)
{
    if (item.kind == LayerPanel::group)
        listeners.call (&Listener::layerGroupOpacityChanged, item.groupId, opacity);
    else
        listeners.call (&Listener::layerOpacityChanged, item.layerIndex, opacity);
}

void LayerPanelContent::dragOpacity (int x)
{
    // Uses the same left and right edges as the bar in drawRow(). With the bar from x 250 to 296,
    // a mouse at 273 gives 23 / 46 = 0.5; beyond the ends it stays at 0 or 1, and a bar without
    // width is divided by 1.
    const auto bar = getRowLayout (pressedRow).opacity.reduced (2, 0);
    opacityStep->resume();
    setOpacity (items[(size_t) pressedRow], juce::jlimit (0.0f, 1.0f, (float) (x - bar.getX()) / (float) juce::jmax (bar.getWidth(), 1)));
}

void LayerPanelContent::remove (Item item)
{
    // The layer case asks canDelete() again, since the rows or the selection may have changed
    // while the menu was open.
    if (item.kind == LayerPanel::group)
        listeners.call (&Listener::layerGroupDeleteRequested, item.groupId);
    else if (canDelete())
        listeners.call (&Listener::layerDeleteRequested, item.layerIndex);
}

void LayerPanelContent::rename (Item item)
{
    const auto isGroup = item.kind == LayerPanel::group;
    const TextQuestion question { isGroup ? "Rename Group" : "Rename Layer",
                                  "Enter new name:",
                                  {},
                                  item.name,
                                  juce::MessageBoxIconType::QuestionIcon };

    // The answer comes later, so the callback holds its own item: the report names the index or id
    // from when the question was asked, whatever the rows are by then.
    question.ask (nameDialog, [this, item, isGroup] (const juce::String& name)
    {
        if (isGroup)
            listeners.call (&Listener::layerGroupRenamed, item.groupId, name);
        else
            listeners.call (&Listener::layerRenamed, item.layerIndex, name);
    });
}

void LayerPanelContent::showMenu (Item item)
{
    const auto isGroup = item.kind == LayerPanel::group;
    juce::PopupMenu menu;

    // The menu is shown asynchronously and can outlive this component. Each entry therefore checks
    // a SafePointer before it runs its action, which uses this.
    const auto add = [this] (juce::PopupMenu& target, const juce::String& text, std::function<void()> action, bool isEnabled = true)
    {
        target.addItem (text, isEnabled, false, [safe = SafePointer (this), action]
        {
            if (safe != nullptr)
                action();
        });
    };

    add (menu, isGroup ? "Rename Group" : "Rename Layer", [=, this] { rename (item); });
    menu.addSeparator();
    add (menu, item.visible ? "Hide" : "Show", [=, this] { toggleVisible (item); });
    add (menu, item.locked ? "Unlock" : "Lock", [=, this] { toggleLocked (item); });
    menu.addSeparator();
    add (menu, isGroup ? "Delete Group" : "Delete Layer", [=, this] { remove (item); }, isGroup || canDelete());

    if (! isGroup)
    {
        const auto moveToGroup = [=, this] (const juce::String& groupId)
        {
            return [=, this] { listeners.call (&Listener::layerMovedToGroup, item.layerIndex, groupId); };
        };

        juce::PopupMenu groups;
        add (groups, "Root", moveToGroup ({}));

        // Only groups have an id, so this picks the group rows out of the list.
        for (const auto& other : items)
            if (other.groupId.isNotEmpty())
                add (groups, other.name, moveToGroup (other.groupId));

        const auto moveTo = [=, this] (int target)
        {
            return [=, this] { listeners.call (&Listener::layerMoved, item.layerIndex, target); };
        };

        menu.addSeparator();
        menu.addSubMenu ("Move to Group", groups);
        menu.addSeparator();
        // Index 0 is the top, so the topmost layer has this entry disabled. The bottom is the
        // highest index among the rows given.
        add (menu, "Move to Top", moveTo (0), item.layerIndex > 0);
        add (menu, "Move to Bottom", moveTo (getLastLayer()));
    }

    menu.showMenuAsync (juce::PopupMenu::Options().withMousePosition());
}

//==============================================================================
void LayerPanelContent::paint (juce::Graphics& g)
{
    const auto visible = g.getClipBounds();

    for (int row = 0; row < (int) items.size(); ++row)
        if (visible.intersects (getRowLayout (row).bounds))
            drawRow (g, row);

    // Dragging row 1 onto row 3 gives edge 4 and a line from y 118 to 122, below row 3; dragging
    // row 3 onto row 1 gives edge 1, above row 1. No line appears over the pressed row.
    if (isRow (dropRow) && dropRow != pressedRow)
    {
        const auto edge = dropRow + (dropRow > pressedRow ? 1 : 0); // the layer takes the place of the one under the mouse
        g.setColour (ThemeManager::getInstance().getCurrentTheme().accent.withAlpha (0.5f));
        g.fillRect (0, edge * rowHeight - 2, getWidth(), 4);
    }
}

void LayerPanelContent::drawRow (juce::Graphics& g, int row) const
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();
    const auto& item = items[(size_t) row];
    const auto layout = getRowLayout (row);
    const auto isGroup = item.kind == LayerPanel::group;

    const auto isHovered = [&] (Area area)    { return hovered == Place { row, area }; };
    const auto getTextColour = [&] (bool isStrong, float weakAlpha)
    {
        return theme.text.withMultipliedAlpha (isStrong ? 1.0f : weakAlpha);
    };

    const auto fillHovered = [&] (Area area, juce::Rectangle<int> bounds)
    {
        if (isHovered (area))
        {
            g.setColour (theme.button);
            g.fillRect (bounds);
        }
    };

    // Without the test for a group, all groups would look selected while selectedLayer is -1.
    const auto isSelected = ! isGroup && item.layerIndex == selectedLayer;
    g.setColour (isSelected ? theme.accent.withAlpha (0.25f)
                            : row % 2 == 0 ? theme.surface.withBrightness (theme.surface.getBrightness() + 0.05f) : theme.surface);
    g.fillRect (layout.bounds);

    if (isGroup)
    {
        fillHovered (Area::arrow, layout.arrow);
        g.setColour (getTextColour (isHovered (Area::arrow), 0.7f));
        g.setFont (juce::FontOptions (14.0f));
        g.drawText (item.expanded ? "v" : ">", layout.arrow, juce::Justification::centred);
    }
    else
    {
        fillHovered (Area::handle, layout.handle);
        g.setColour (getTextColour (isHovered (Area::handle), 0.7f));
        g.setFont (juce::FontOptions (16.0f));
        g.drawText ("#", layout.handle, juce::Justification::centred);
    }

    g.setColour (theme.text);
    g.setFont (juce::FontOptions (14.0f));
    g.drawText (item.name, layout.name, juce::Justification::centredLeft);

    fillHovered (Area::eye, layout.eye);
    g.setColour (getTextColour (item.visible, 0.5f));
    const auto eye = layout.eye.reduced (4).toFloat();
    g.drawEllipse (eye, 1.6f);
    g.fillEllipse (eye.reduced (eye.getWidth() * 0.32f, eye.getHeight() * 0.32f));

    fillHovered (Area::lock, layout.lock);
    g.setColour (getTextColour (item.locked, 0.5f));
    const auto lock = layout.lock.reduced (5).toFloat();
    const auto body = lock.withTrimmedTop (lock.getHeight() / 2.0f);
    g.drawRoundedRectangle (body, 2.0f, 1.6f);
    juce::Path shackle;
    // The ellipse is 10 high and centred on the top edge of the body. Angles run clockwise from
    // twelve o'clock, so this is its upper half, with both ends resting on the body.
    shackle.addArc (lock.getX() + 2.0f, body.getY() - 5.0f, lock.getWidth() - 4.0f, 10.0f,
                    -juce::MathConstants<float>::halfPi, juce::MathConstants<float>::halfPi, true);
    g.strokePath (shackle, juce::PathStrokeType (1.6f));

    g.setColour (isHovered (Area::opacity) ? theme.button.withAlpha (0.3f) : juce::Colours::black.withAlpha (0.2f));
    g.fillRect (layout.opacity);
    const auto bar = layout.opacity.reduced (2);
    g.setColour (theme.text.withAlpha (0.4f)); // a list of full bars would outshine the names
    g.drawRect (bar);
    // The width is rounded down: a bar of 46 at an opacity of 0.25 is filled for 11 pixels.
    g.fillRect (bar.withWidth ((int) ((float) bar.getWidth() * item.opacity)));
}
