#include "designer/canvas/CanvasControls.h"
#include "designer/canvas/ControlBuffer.h"
#include "designer/canvas/GUIView.h"

static bool isAnimated (ControlType type)
{
    return type == ControlType::meter || type == ControlType::vuMeter || type == ControlType::midiMeter
        || type == ControlType::analyzer || type == ControlType::visualEQ || type == ControlType::browser;
}

static bool hasFilmStrip (ControlType type)    { return type == ControlType::knob || type == ControlType::vuMeter; }

CanvasControls::CanvasControls (GUIView& canvasToFill, juce::MidiKeyboardState* state, LargePictures pictures)
    : canvas (canvasToFill), keyboardState (state), filmStripsWait (pictures == LargePictures::later)
{
}

void CanvasControls::load (const juce::ValueTree& node)
{
    auto control = createDesignControl (node, keyboardState);

    if (control == nullptr)
        return;

    const auto& kind = *findControlKind (node);
    control->setName (kind.displayName + node[kind.indexProperty].toString());

    auto& added = *controls.emplace_back (std::move (control));
    place (added);
    canvas.addAndMakeVisible (added);

    if (! (filmStripsWait && hasFilmStrip (kind.type)))
        added.rebuild(); // after it has a parent to stay inside

    if (! isAnimated (kind.type))
        added.setCachedComponentImage (new ControlBuffer (added));
}

bool CanvasControls::loadFilmStrips()
{
    if (! std::exchange (filmStripsWait, false))
        return false;

    for (const auto& control : controls)
        if (hasFilmStrip (findControlKind (control->getNode())->type))
            control->rebuild();

    return true;
}

void CanvasControls::remove (const juce::ValueTree& node)
{
    const auto found = std::find_if (controls.begin(), controls.end(), [&] (const auto& control) { return control->getNode() == node; });

    if (found == controls.end())
        return;

    const auto removed = std::move (*found);
    controls.erase (found); // nobody finds it while it goes
}

void CanvasControls::clear()
{
    while (! controls.empty())
        remove (controls.back()->getNode());
}

DesignControl* CanvasControls::find (const juce::ValueTree& node) const
{
    for (const auto& control : controls)
        if (control->getNode() == node)
            return control.get();

    return nullptr;
}

std::vector<DesignControl*> CanvasControls::getAll (ControlType type) const
{
    std::vector<DesignControl*> found;

    for (const auto& control : controls)
        if (getControlKind (type).matches (control->getNode().getType()))
            found.push_back (control.get());

    return found;
}

void CanvasControls::renumber (ControlType type)
{
    if (type == ControlType::visualEQ || type == ControlType::browser || type == ControlType::led)
        return;

    int index = 0;

    for (auto* control : getAll (type))
        juce::ValueTree (control->getNode()).setProperty (getControlKind (type).indexProperty, index++, nullptr);
}

void CanvasControls::place (DesignControl& control)    { control.setBounds (control.getShownBounds()); }

void CanvasControls::placeAll()
{
    for (const auto& control : controls)
        place (*control);
}
