#include "controls/ColorUtil.h"
#include "controls/PanelBox.h"
#include "designer/containers/ContainerManagerWindow.h"
#include "model/IDs.h"
#include "services/XmlText.h"
#include "widgets/rows/ColourChoice.h"

namespace
{
    class ContainerManager final : public juce::Component
    {
    public:
        explicit ContainerManager (juce::ValueTree panelNode) : node (std::move (panelNode))
        {
            ContainerDialog::styleTitle (title);
            addAndMakeVisible (title);

            addRow ("Name:", nameField);
            nameField.setJustification (juce::Justification::centredLeft);
            nameField.setInputRestrictions (longestTypedText);
            nameField.setText (node.getProperty (IDs::title, "Panel"), false);
            nameField.onFocusLost = [this] { node.setProperty (IDs::title, nameField.getText(), nullptr); };

            addColour ("Header Color:", headerColour, IDs::headerColor, PanelBox::header);
            addColour ("Background Color:", backgroundColour, IDs::bgColor, PanelBox::background);
            addColour ("Border Color:", borderColour, IDs::borderColor, PanelBox::border);

            addRow ("Behavior:", behaviour);
            behaviour.addItemList ({ "Normal", "Collapsible", "Draggable Only" }, 1);
            behaviour.setSelectedId (node.getProperty (IDs::behavior, 1), juce::dontSendNotification);
            behaviour.onChange = [this] { node.setProperty (IDs::behavior, behaviour.getSelectedId(), nullptr); };

            addAndMakeVisible (closeButton);
            closeButton.onClick = [this] { findParentComponentOfClass<juce::DialogWindow>()->closeButtonPressed(); };

            setSize (400, 350);
        }

        void paint (juce::Graphics& g) override    { g.fillAll (juce::Colour (0xff2d2d2d)); }

        void resized() override
        {
            auto area = getLocalBounds().reduced (20);
            title.setBounds (area.removeFromTop (30));
            area.removeFromTop (10);

            for (auto& [label, editor] : rows)
            {
                area.removeFromTop (10);
                auto row = area.removeFromTop (30);
                label->setBounds (row.removeFromLeft (120));
                editor->setBounds (editor == &behaviour ? row.withWidth (150) : row);
            }

            closeButton.setBounds (area.removeFromBottom (30).withSizeKeepingCentre (100, 30));
        }

    private:
        void addRow (const juce::String& text, juce::Component& editor)
        {
            rows.emplace_back (std::make_unique<juce::Label> (juce::String(), text), &editor);
            addAndMakeVisible (*rows.back().first);
            addAndMakeVisible (editor);
        }

        void addColour (const juce::String& text, ColourChoice& choice, const juce::Identifier& property, juce::Colour defaultColour)
        {
            addRow (text, choice);
            choice.setColour (ColorUtil::read (node[property], defaultColour));
            choice.onChange = [this, &choice, property]
            {
                node.setProperty (property, ColorUtil::toStoredNumber (choice.getColour()), nullptr);
            };
        }

        juce::ValueTree node;
        juce::Label title { {}, "Container Manager" };
        juce::TextEditor nameField;
        ColourChoice headerColour { "Choose..." }, backgroundColour { "Choose..." }, borderColour { "Choose..." };
        juce::ComboBox behaviour;
        juce::TextButton closeButton { "Close" };
        std::vector<std::pair<std::unique_ptr<juce::Label>, juce::Component*>> rows;
    };
}

ContainerManagerWindow::ContainerManagerWindow (const juce::ValueTree& panelNode)
    : ContainerDialog ("Container Manager", std::make_unique<ContainerManager> (panelNode))
{
    setVisible (true);
}
