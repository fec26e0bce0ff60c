#include "designer/containers/TabManagerWindow.h"
#include "model/IDs.h"
#include "services/RUndoManager.h"
#include "services/XmlText.h"
#include "widgets/rows/ColourChoice.h"
#include "widgets/rows/UndoStep.h"
#include "widgets/themes/Palette.h"

namespace
{
    class TabManager final : public juce::Component
    {
    public:
        explicit TabManager (juce::ValueTree containerNode)
            : tabs (containerNode.getOrCreateChildWithName (IDs::TABS, nullptr))
        {
            ContainerDialog::styleTitle (title);
            instructions.setJustificationType (juce::Justification::centred);
            nameField.setJustification (juce::Justification::centredLeft);
            nameField.setInputRestrictions (longestTypedText);

            for (auto* component : std::initializer_list<juce::Component*> { &title, &instructions, &selector,
                                                                             &nameLabel, &nameField, &colourLabel, &tabColour,
                                                                             &backgroundLabel, &pageColour, &addButton,
                                                                             &removeButton, &closeButton })
                addAndMakeVisible (component);

            selector.onChange = [this] { showSelectedTab(); };
            nameField.onTextChange = tabColour.onChange = pageColour.onChange = [this] { save(); };
            nameField.onFocusLost = nameField.onReturnKey = [this] { editStep.reset(); };
            tabColour.onOpen = tabColour.onClose = pageColour.onOpen = pageColour.onClose = [this] { editStep.reset(); };
            addButton.onClick = [this] { addTab(); };
            removeButton.onClick = [this] { removeSelectedTab(); };
            closeButton.onClick = [this] { findParentComponentOfClass<juce::DialogWindow>()->closeButtonPressed(); };

            showTabs (juce::jmax (0, (int) containerNode[IDs::activeTabIndex]));
            setSize (400, 350);
        }

        void paint (juce::Graphics& g) override
        {
            g.fillAll (findColour (juce::ResizableWindow::backgroundColourId));
            g.setColour (DarkColors::border);
            g.drawRect (getLocalBounds());
        }

        void resized() override
        {
            auto area = getLocalBounds().reduced (10);
            title.setBounds (area.removeFromTop (30));
            instructions.setBounds (area.removeFromTop (20));
            area.removeFromTop (10);
            selector.setBounds (area.removeFromTop (30));

            using Row = std::pair<juce::Component*, juce::Component*>;

            for (const auto& [label, editor] : { Row (&nameLabel, &nameField), Row (&colourLabel, &tabColour),
                                                 Row (&backgroundLabel, &pageColour) })
            {
                area.removeFromTop (10);
                auto row = area.removeFromTop (50).reduced (0, 10);
                label->setBounds (row.removeFromLeft (80));
                editor->setBounds (row);
            }

            area = area.removeFromBottom (40).reduced (0, 5);
            addButton.setBounds (area.removeFromLeft (80));
            area.removeFromLeft (10);
            removeButton.setBounds (area.removeFromLeft (100));
            area.removeFromLeft (10);
            closeButton.setBounds (area.removeFromLeft (60));
        }

    private:
        juce::ValueTree getSelectedTab() const    { return tabs.getChild (selector.getSelectedItemIndex()); }

        static juce::String getName (int index, const juce::String& name)
        {
            return name.isEmpty() ? "Tab " + juce::String (index + 1) : name;
        }

        void showTabs (int selectedIndex)
        {
            selector.clear (juce::dontSendNotification);

            for (int i = 0; i < tabs.getNumChildren(); ++i)
                selector.addItem (getName (i, tabs.getChild (i)[IDs::tabName]), i + 1);

            selector.setSelectedItemIndex (juce::jmin (selectedIndex, tabs.getNumChildren() - 1), juce::dontSendNotification);
            removeButton.setEnabled (tabs.getNumChildren() > 1);
            showSelectedTab();
        }

        void showSelectedTab()
        {
            const auto tab = getSelectedTab();
            editStep.reset();

            if (! tab.isValid())
                return;

            nameField.setText (tab[IDs::tabName], false);
            tabColour.setColour (juce::Colour::fromString (tab[IDs::tabColor].toString()));
            pageColour.setColour (juce::Colour::fromString (tab.getProperty (IDs::tabContentColor, tab[IDs::tabColor]).toString()));
        }

        void save()
        {
            auto tab = getSelectedTab();

            if (! tab.isValid())
                return;

            const auto index = selector.getSelectedItemIndex();
            const auto name = getName (index, nameField.getText());
            auto* undoManager = RUndoManager::get();

            if (! editStep.has_value())
                editStep.emplace ("Change Tab Properties");

            editStep->resume();
            tab.setProperty (IDs::tabName, name, undoManager)
               .setProperty (IDs::tabColor, tabColour.getColour().toString(), undoManager)
               .setProperty (IDs::tabContentColor, pageColour.getColour().toString(), undoManager);

            selector.changeItemText (index + 1, name);
            selector.setSelectedItemIndex (index, juce::dontSendNotification);

            if (nameField.isEmpty())
            {
                nameField.setText (name, false);
                nameField.selectAll(); // for the name that the user is about to type
            }
        }

        void addTab()
        {
            RUndoManager::newTransaction ("Add New Tab");
            tabs.appendChild ({ IDs::TAB, { { IDs::tabName, "New Tab" },
                                            { IDs::tabColor, DarkColors::panelBg.toString() },
                                            { IDs::tabContentColor, DarkColors::background.toString() },
                                            { IDs::tabId, juce::Uuid().toString() } } }, RUndoManager::get());
            showTabs (tabs.getNumChildren() - 1);
        }

        /** The last tab stays. */
        void removeSelectedTab()
        {
            const auto index = selector.getSelectedItemIndex();

            if (index < 0 || tabs.getNumChildren() < 2)
                return;

            RUndoManager::newTransaction ("Remove Tab");
            tabs.removeChild (index, RUndoManager::get());
            showTabs (index);
        }

        juce::ValueTree tabs;
        juce::Label title { {}, "Tab Manager" }, instructions { {}, "Select a tab to edit its properties:" },
                    nameLabel { {}, "Tab Name:" }, colourLabel { {}, "Tab Color:" }, backgroundLabel { {}, "BG Color:" };
        juce::ComboBox selector;
        juce::TextEditor nameField;
        ColourChoice tabColour { "Choose Color" }, pageColour { "Choose Color" };
        std::optional<UndoStep> editStep; // a name while it is typed, a colour while its picker is open
        juce::TextButton addButton { "Add Tab" }, removeButton { "Remove Tab" }, closeButton { "Close" };
    };
}

TabManagerWindow::TabManagerWindow (const juce::ValueTree& tabbedContainerNode)
    : ContainerDialog ("Tab Manager", std::make_unique<TabManager> (tabbedContainerNode))
{
}
