#include "designer/layers/LayerPanel.h"
#include "designer/layers/LayerPanelContent.h"

LayerPanel::LayerPanel() : content (std::make_unique<LayerPanelContent>())
{
    setOpaque (true);
    viewport.setViewedComponent (content.get(), false);
    viewport.setScrollBarsShown (true, false);

    for (auto* component : std::initializer_list<juce::Component*> { this, content.get(), &viewport })
        component->setMouseClickGrabsKeyboardFocus (false); // the canvas keeps the keys

    addAndMakeVisible (viewport);
    ThemeManager::getInstance().addListener (this);
}

LayerPanel::~LayerPanel()    { ThemeManager::getInstance().removeListener (this); }

void LayerPanel::setItems (std::vector<Item> rows)
{
    content->setItems (std::move (rows));
    resized(); // a scroll bar may have come or gone
    repaint();
}

void LayerPanel::setSelectedLayer (int layerIndex)
{
    content->setSelectedLayer (layerIndex);
    repaint();
}

void LayerPanel::scrollToSelectedLayer()
{
    const auto row = content->getSelectedRow();
    const auto view = viewport.getViewArea();

    if (! row.isEmpty())
        viewport.setViewPosition (0, juce::jmin (row.getY(), juce::jmax (view.getY(), row.getBottom() - view.getHeight())));
}

void LayerPanel::addListener (Listener* listener)       { content->listeners.add (listener); }
void LayerPanel::removeListener (Listener* listener)    { content->listeners.remove (listener); }

//==============================================================================
juce::Rectangle<int> LayerPanel::getArea (Button button) const
{
    return getHeader().withLeft (getWidth() - 30 * (3 - (int) button)).withWidth (30);
}

std::optional<LayerPanel::Button> LayerPanel::findButton (juce::Point<int> position) const
{
    for (const auto button : { Button::addGroup, Button::add, Button::remove })
        if (getArea (button).contains (position))
            return button;

    return {};
}

void LayerPanel::mouseDown (const juce::MouseEvent& event)
{
    const auto button = findButton (event.getPosition());

    if (button == Button::addGroup)
        content->listeners.call (&Listener::layerGroupAddRequested);
    else if (button == Button::add)
        showAddMenu();
    else if (button == Button::remove && content->canDelete())
        content->listeners.call (&Listener::layerDeleteRequested, content->getSelectedLayer());
}

void LayerPanel::showAddMenu()
{
    const auto send = [panel = SafePointer (this)] (void (Listener::*request)())
    {
        return [panel, request]
        {
            if (panel != nullptr)
                panel->content->listeners.call (request);
        };
    };

    juce::PopupMenu menu;
    menu.addItem ("Add Layer", send (&Listener::layerAddRequested));
    menu.addItem ("Add Group", send (&Listener::layerGroupAddRequested));
    menu.showMenuAsync (juce::PopupMenu::Options().withMousePosition());
}

juce::String LayerPanel::getTooltip()
{
    const auto button = findButton (getMouseXYRelative());

    if (button == Button::addGroup)    return "Add Group";
    if (button == Button::add)         return "Add (Layer/Group)";
    if (button == Button::remove)      return content->canDelete() ? "Delete selected layer" : "Select a layer to delete";

    return {};
}

//==============================================================================
void LayerPanel::resized()
{
    const auto heightBefore = viewport.getHeight();
    viewport.setBounds (getLocalBounds().withTrimmedTop (getHeader().getHeight()));
    content->setSize (viewport.getMaximumVisibleWidth(), content->getHeight());

    if (viewport.getHeight() != heightBefore)
        scrollToSelectedLayer();
}

void LayerPanel::paint (juce::Graphics& g)
{
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();

    g.fillAll (theme.background);
    g.setColour (theme.field);
    g.fillRect (getHeader());

    g.setColour (theme.button);

    if (const auto hovered = findButton (getMouseXYRelative()))
        g.fillRect (getArea (*hovered));

    g.setColour (theme.text);
    g.setFont (juce::FontOptions (16.0f));
    g.drawText ("LAYERS", getHeader().reduced (10, 0), juce::Justification::centredLeft);
    g.drawText ("+", getArea (Button::add), juce::Justification::centred);

    const auto corner = getArea (Button::addGroup).getPosition().toFloat() + juce::Point<float> (7.0f, 0.0f);
    juce::Path folder;
    folder.startNewSubPath (0.0f, 12.9f);

    for (const auto& point : { juce::Point<float> (8.8f, 12.9f), { 10.8f, 8.0f }, { 16.0f, 8.0f }, { 16.0f, 22.0f }, { 0.0f, 22.0f } })
        folder.lineTo (point);

    folder.closeSubPath();
    folder.startNewSubPath (4.92f, 17.45f); // a cross on it
    folder.lineTo (11.08f, 17.45f);
    folder.startNewSubPath (8.0f, 14.37f);
    folder.lineTo (8.0f, 20.53f);
    g.strokePath (folder, juce::PathStrokeType (1.5f), juce::AffineTransform::translation (corner));

    g.setColour (theme.text.withMultipliedAlpha (content->canDelete() ? 1.0f : 0.3f));
    g.drawText ("-", getArea (Button::remove), juce::Justification::centred);
}
