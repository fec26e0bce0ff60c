#include "designer/GUIDesigner.h"
#include "library/templates/NewProjects.h"
#include "model/instrument/Catalogue.h"
#include "model/instrument/InstrumentParameters.h"
#include "model/interface/InterfaceTree.h"
#include "model/links/LinkedValue.h"
#include "model/visualeq/VisualEQLinking.h"
#include "plugin/interface/ExportClickableLabel.h"
#include "tests/plugin/PluginWindow.h"
#include "tests/support/TestPictures.h"

namespace
{
    /** Where a control stands, what it says and what the preset holds for it. */
    juce::String describe (juce::Component* control, const juce::ValueTree& preset, const juce::String& linkID)
    {
        const auto index = findCatalogueIndex (linkID);
        const auto value = juce::isPositiveAndBelow (index, numInstParams)
                               ? (double) preset.getProperty (instIDs[(size_t) index], lParamDefaults[(size_t) index])
                               : (double) getLinkedValue (preset, linkID).value_or (-1.0f);
        juce::String shown ("missing");

        if (auto* slider = dynamic_cast<juce::Slider*> (control))
            shown = juce::String (slider->getValue(), 3) + " \"" + slider->getTextFromValue (slider->getValue()) + "\"";
        else if (auto* box = dynamic_cast<const juce::ComboBox*> (control))
            shown = juce::String (box->getSelectedItemIndex()) + " \"" + box->getText() + "\"";
        else if (auto* button = dynamic_cast<const juce::Button*> (control))
            shown = button->getToggleState() ? "on" : "off";
        else if (auto* label = dynamic_cast<const juce::Label*> (control))
            shown = label->getText();

        return shown + ", " + juce::String (value, 3);
    }

    void turn (juce::Component* control, float position)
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
}

/** What a control shows and writes is the same where it is designed and in both kinds of plug-in. */
class DesignedControlsTests final : public juce::UnitTest
{
public:
    DesignedControlsTests() : UnitTest ("Controls in designer and plug-ins", "plugin") {}

    void runTest() override
    {
        juce::StringArray all, choices, toggles;

        for (size_t i = 0; i < (size_t) numInstParams; ++i)
        {
            all.add (linkIDs[i]);

            if (lTypes[i] == choiceParameter)
                choices.add (linkIDs[i]);
            else if (lTypes[i] == toggleParameter)
                toggles.add (linkIDs[i]);
        }

        all.addArray ({ "veq:band:1:gain", "veq:band:1:frequency", "veq:graphic:3", "arpEnabled", "toggleHybridMode" });

        check ("knobs", createKnobState, all);
        check ("faders", createFaderState, all);
        check ("drop-downs", createDropDownState, choices);
        check ("buttons", createButtonState, toggles);
        check ("labels", [] (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
                         { return createLabelState (index, compIndex, x, y, canvasWidth, canvasHeight, 12.0f, "Switch"); }, toggles);
    }

private:
    using CreateControl = juce::ValueTree (*) (int, int, int, int, int, int);

    static juce::ValueTree createProject (CreateControl create, const juce::StringArray& links)
    {
        auto project = createBlankAppState();
        auto gui = project.getChildWithName (IDs::GUI), instrument = project.getChildWithName (IDs::INSTRUMENT);

        for (int i = 0; i < links.size(); ++i)
            gui.addChild (create (i, i + 1, 10, 10, 1000, 492).setProperty (IDs::linkID, links[i], nullptr)
                                                              .setProperty (IDs::toggle, true, nullptr), i, nullptr);

        auto other = instrument.getChildWithName (IDs::PRESET).createCopy();

        for (int i = 0; i < numInstParams; ++i)
            other.setProperty (instIDs[(size_t) i], toStoredValue (i, std::fmod (0.37f * (float) (i + 1), 1.0f)), nullptr);

        Vantrel::VisualEQLinking::ensureState (other);
        instrument.appendChild (other, nullptr);
        return project;
    }

    void check (const juce::String& kind, CreateControl create, const juce::StringArray& links)
    {
        const auto project = createProject (create, links);
        Designed designed (project);
        Exported effect (project, false), instrument (project, true);

        const auto compare = [&] (Designed& original, Exported& plugin, int i, const char* what)
        {
            expectEquals (describe (plugin.find (i), plugin.plugin.getCurrentPresetState(), links[i]),
                          describe (original.find (i), original.getPreset(), links[i]),
                          links[i] + what);
        };

        beginTest ("the same position, text and value of " + kind + " after a preset was chosen");

        designed.choosePreset (1);

        for (auto* plugin : { &effect, &instrument })
        {
            plugin->plugin.selectEmbeddedPreset (1);
            plugin->follow();

            for (int i = 0; i < links.size(); ++i)
                compare (designed, *plugin, i, plugin == &effect ? ", effect" : ", instrument");
        }

        beginTest ("and after " + kind + " were turned");

        for (const auto position : { 0.625f, 0.23f })
        {
            for (int i = 0; i < links.size(); ++i)
            {
                turn (designed.find (i), position);

                for (auto* plugin : { &effect, &instrument })
                {
                    turn (plugin->find (i), position);
                    plugin->follow();
                    compare (designed, *plugin, i, plugin == &effect ? ", effect" : ", instrument");
                }
            }
        }

        beginTest ("and when a session with " + kind + " was opened");

        Designed reopened (juce::ValueTree::fromXml (designed.project.toXmlString()));

        for (auto* plugin : { &effect, &instrument })
        {
            juce::MemoryBlock session;
            plugin->plugin.getStateInformation (session);
            Exported next (project, plugin == &instrument);
            next.plugin.setStateInformation (session.getData(), (int) session.getSize());
            next.follow();

            for (int i = 0; i < links.size(); ++i)
                compare (reopened, next, i, plugin == &effect ? ", effect" : ", instrument");
        }
    }
};

static DesignedControlsTests designedControlsTests;
