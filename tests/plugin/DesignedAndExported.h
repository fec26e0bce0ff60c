#pragma once

#include "designer/GUIDesigner.h"
#include "model/instrument/InstrumentParameters.h"
#include "model/links/LinkedValue.h"
#include "plugin/interface/ExportClickableLabel.h"
#include "tests/plugin/PluginWindow.h"
#include "tests/support/TestPictures.h"

/** As the user would, all the way to this position; a label turns over. */
inline void turn (juce::Component* control, float position)
{
    if (auto* slider = dynamic_cast<juce::Slider*> (control))
        slider->setValue (position, juce::sendNotificationSync);
    else if (auto* box = dynamic_cast<juce::ComboBox*> (control))
        box->setSelectedItemIndex (juce::roundToInt (position * (float) (box->getNumItems() - 1)), juce::sendNotificationSync);
    else if (auto* button = dynamic_cast<juce::Button*> (control))
        button->setToggleState (position > 0.5f, juce::sendNotificationSync);
    else if (auto* label = dynamic_cast<ExportClickableLabel*> (control))
        label->mouseUp (TestPictures::createMouseEvent (*label, {}, {}));
    else if (control != nullptr) // a label on the canvas leaves the mouse to its frame
        control->getParentComponent()->mouseDown (TestPictures::createMouseEvent (*control, {}, {}));
}

/** An interface on the designer's canvas, being tried out. */
struct Designed
{
    explicit Designed (const juce::ValueTree& projectTree) : project (projectTree.createCopy())
    {
        page.getCanvas().onParameterToggled = [this] (const juce::String& linkID, float value) // as the program does
        {
            setLinkedValue (getPreset(), linkID, value);
        };
        page.getCanvas().setPreviewModeOn (true);
        page.setCurrentPreset (instrument.getCurrentPreset());
    }

    void choosePreset (int index)
    {
        instrument.selectPreset (index);
        page.setCurrentPreset (instrument.getCurrentPreset());
    }

    juce::ValueTree getPreset() const    { return instrument.getCurrentPreset()->getNode(); }

    juce::Component* find (int control)
    {
        return page.getCanvas().findControl (page.getCanvas().getControlNodes()[(size_t) control])->getChildComponent (0);
    }

    juce::ValueTree project;
    InstrumentParameters instrument { project.getChildWithName (IDs::INSTRUMENT) };
    juce::MidiKeyboardState keyboardState;
    GUIDesigner page { project, instrument, keyboardState };
};

/** The same as a plug-in. */
struct Exported
{
    Exported (const juce::ValueTree& project, bool isInstrument)
        : plugin (isInstrument ? createInstrumentSound() : createEffectSound())
    {
        plugin.guiStateTree = project.getChildWithName (IDs::GUI).createCopy();
        plugin.instrumentStateTree = project.getChildWithName (IDs::INSTRUMENT).createCopy();
        editor = std::make_unique<ExportedPluginEditor> (plugin);
        runMessagesUntil ([this] { return ! editor->renderer.isWaitingForPictures(); });
    }

    juce::Component* find (int control)
    {
        for (const auto& each : editor->renderer.getControls())
            if (each.node == plugin.guiStateTree.getChild (control))
                return each.component.get();

        return nullptr;
    }

    void follow()    { editor->renderer.syncBoundControlsToParameters(); }

    ExportedPluginProcessor plugin;
    std::unique_ptr<ExportedPluginEditor> editor;
};
