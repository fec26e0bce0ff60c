#include "editors/effects/palette/PaletteList.h"

PaletteList::PaletteList (const juce::String& searchHint)
{
    searchField.setTextToShowWhenEmpty (searchHint, juce::Colour (100, 100, 105));
    searchField.setColour (juce::TextEditor::backgroundColourId, juce::Colour (50, 50, 55));
    searchField.setColour (juce::TextEditor::outlineColourId, juce::Colour (70, 70, 75));
    searchField.setColour (juce::TextEditor::textColourId, juce::Colours::white);
    searchField.setIndents (4, 2);
    searchField.onTextChange = [this] { layOutEntries(); };
    addAndMakeVisible (searchField);

    viewport.setViewedComponent (&content, false);
    viewport.setScrollBarsShown (true, false);
    addAndMakeVisible (viewport);
}

void PaletteList::resized()
{
    auto area = getLocalBounds();
    searchField.setBounds (area.removeFromTop (28).reduced (4));
    viewport.setBounds (area);
    layOutEntries();
}

bool PaletteList::searchFinds (std::initializer_list<juce::String> texts) const
{
    const auto wanted = searchField.getText();
    return std::any_of (texts.begin(), texts.end(), [&] (const auto& text) { return text.containsIgnoreCase (wanted); });
}

void PaletteList::stack (juce::Component& entry, bool isShown, int& y, int height, int gap) const
{
    entry.setVisible (isShown);

    if (! isShown)
        return;

    entry.setBounds (4, y, viewport.getWidth() - 12, height);
    y += height + gap;
}

void PaletteList::setContentHeight (int height)
{
    content.setSize (viewport.getWidth(), juce::jmax (height, viewport.getHeight()));
}

//==============================================================================
PaletteList::DragSource::DragSource (const juce::String& name, juce::var dragDescription)
    : Component (name), description (std::move (dragDescription))
{
    setMouseCursor (juce::MouseCursor::DraggingHandCursor);
    setRepaintsOnMouseActivity (true);
}

void PaletteList::DragSource::mouseDrag (const juce::MouseEvent&)
{
    // "Other windows": else the search for a target never leaves the list
    if (auto* container = findParentDragContainerFor (this))
        container->startDragging (description, this, juce::ScaledImage(), true);
}
