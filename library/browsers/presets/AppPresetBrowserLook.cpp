#include "library/browsers/presets/AppPresetBrowser.h"
#include "library/browsers/presets/PresetBrowserLayout.h"

static constexpr auto stylePrefix = "presetBrowser";

void AppPresetBrowser::valueTreePropertyChanged (juce::ValueTree& changed, const juce::Identifier& property)
{
    if (changed == styleState && property.toString().startsWith (stylePrefix))
        loadStyle();
}

void AppPresetBrowser::loadStyle()
{
    style = {};
    style.loadFromState (styleState, stylePrefix);
    applyStyleToComponents();
}

void AppPresetBrowser::applyStyleToComponents()
{
    const std::array rowHeights { style.categoryRowHeight, style.folderRowHeight, style.tagRowHeight, style.presetRowHeight };

    for (size_t i = 0; i < lists.size(); ++i)
    {
        lists[i]->setRowHeight (rowHeights[i]);
        lists[i]->setColour (juce::ListBox::backgroundColourId, style.inputBackgroundColor);
        lists[i]->setColour (juce::ListBox::outlineColourId, style.inputBorderColor);
    }

    for (auto* child : getChildren())
    {
        if (auto* editor = dynamic_cast<juce::TextEditor*> (child))
        {
            editor->setColour (juce::TextEditor::backgroundColourId, style.inputBackgroundColor);
            editor->setColour (juce::TextEditor::outlineColourId, style.inputBorderColor);
            editor->applyColourToAllText (style.textColor);
        }
        else if (auto* button = dynamic_cast<juce::TextButton*> (child))
        {
            button->setColour (juce::TextButton::buttonColourId, style.buttonColorNormal);
            button->setColour (juce::TextButton::textColourOffId, style.buttonTextColor);
            button->setColour (juce::TextButton::textColourOnId, style.buttonTextColor);
        }
    }

    selectionLabel.setColour (juce::Label::textColourId, style.textColor.withAlpha (0.9f));
    resized();
    repaint();
}

void AppPresetBrowser::resized()
{
    const PresetBrowserLayout layout (getLocalBounds(), style);
    const auto place = [] (Component& child, juce::Rectangle<int> area, bool isShown)
    {
        child.setBounds (area);
        child.setVisible (isShown);
    };

    place (closeButton, layout.closeButton, style.showCloseButton);
    place (searchBox, layout.searchBox, style.showSearchBox);
    place (tagFilterBox, layout.tagFilterBox, style.showTagColumn);
    place (selectionLabel, layout.selectionLabel, style.showMetadataEditor);
    place (saveMetadataButton, layout.saveButton, style.showMetadataEditor && style.showSaveMetadataButton);

    for (size_t i = 0; i < lists.size(); ++i)
    {
        place (*rowButtons[i], layout.rowButtons[i], style.getShownRowButtons()[i]);
        place (*lists[i], layout.lists[i], style.getShownColumns()[i]);
        place (*detailEditors[i], layout.editors[i], style.showMetadataEditor);
    }
}

void AppPresetBrowser::mouseDown (const juce::MouseEvent& event)
{
    if (! PresetBrowserLayout (getLocalBounds(), style).dialog.contains (event.getPosition()))
        close();
}

void AppPresetBrowser::paint (juce::Graphics& g)
{
    const PresetBrowserLayout layout (getLocalBounds(), style);
    const auto dialog = layout.dialog.toFloat(), header = layout.header.toFloat();
    const auto corner = style.cornerRadius;
    const auto withOpacity = [] (juce::Colour colour, float opacity)    { return colour.withAlpha (juce::jlimit (0.0f, 1.0f, opacity)); };
    const auto boldFont = [] (float height)    { return juce::FontOptions (juce::jmax (1.0f, height), juce::Font::bold); };

    g.fillAll (withOpacity (style.overlayColor, style.overlayOpacity));
    g.setColour (withOpacity (style.shadowColor, style.shadowOpacity));
    g.fillRoundedRectangle (dialog.expanded (style.shadowRadius), corner + 2.0f);

    g.setGradientFill ({ style.backgroundColorStart, dialog.getTopLeft(), style.backgroundColorEnd, dialog.getBottomRight(), false });
    g.fillRoundedRectangle (dialog, corner);
    g.setColour (style.borderColor);
    g.drawRoundedRectangle (dialog, corner, style.borderThickness);

    juce::Path band;
    band.addRoundedRectangle (header.getX(), header.getY(), header.getWidth(), header.getHeight() + 10.0f, corner,
                              corner, true, true, false, false);
    g.setGradientFill ({ style.headerColorStart, header.getTopLeft(), style.headerColorEnd, header.getBottomRight(), false });
    g.fillPath (band);

    g.setColour (style.titleTextColor);
    g.setFont (boldFont (style.titleFontSize));
    g.drawText ("Preset Browser", header, juce::Justification::centred);

    g.setColour (style.textColor.withAlpha (0.6f));
    g.setFont (boldFont (style.sectionLabelFontSize));

    for (size_t i = 0; i < lists.size(); ++i)
        if (lists[i]->isVisible())
            g.drawText (lists[i]->getName().toUpperCase(), layout.columnTitles[i], juce::Justification::centredLeft, false);
}
