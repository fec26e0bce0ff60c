#include "model/links/LinkedValue.h"
#include "tests/editors/EditorScene.h"

struct LayerColumnTests final : public juce::UnitTest
{
    LayerColumnTests() : UnitTest ("Layer column", "editors") {}

    /** "Default Layer (OSC 1, LFO 2), New Layer ()" */
    static juce::String describe (EditorScene& scene)
    {
        runPendingMessages();
        juce::StringArray layers;

        for (auto* item : findAll<LayerItem> (scene.window))
        {
            juce::StringArray modules;

            for (auto* section : findAll<ModuleSection> (*item))
                modules.add (section->getName());

            layers.add (item->getName() + " (" + modules.joinIntoString (", ") + ")");
        }

        return layers.joinIntoString (", ");
    }

    static void click (EditorScene& scene, size_t layer, const juce::String& button)
    {
        scene.click (findChild<juce::Button> (*findAll<LayerItem> (scene.window).at (layer), button));
        runPendingMessages();
    }

    void runTest() override
    {
        testEditing();
        testHeadings();
        testFollowing();
        testUndoBesideOtherEdits();
        testPicking();
    }

    void testEditing()
    {
        beginTest ("layers and modules are added, folded and deleted");

        EditorScene scene;
        const juce::Component::SafePointer firstItem (&findChild<LayerItem> (scene.window));
        scene.click (findChild<juce::Button> (scene.window, "+ Add Layer"));
        scene.click (findChild<juce::Button> (scene.window, "+ Add Layer"));
        expect (firstItem != nullptr, "no rebuild inside a click");
        expectEquals (describe (scene), juce::String ("Default Layer (), New Layer (), New Layer ()"));

        click (scene, 1, "Add OSC");
        click (scene, 1, "Add LFO");
        expectEquals (describe (scene), juce::String ("Default Layer (), New Layer (OSC 1, LFO 1), New Layer ()"));
        expectEquals (scene.preset.getChild (1).getChild (1)[IDs::moduleId].toString(), juce::String ("LFO_layer_1_2"));

        click (scene, 1, "LFO 1");
        expectEquals (findAll<LayerItem> (scene.window)[2]->getY(), 58 + 58 + (36 + 8 * 25) + 26); // an oscillator has 8 rows
        click (scene, 0, "Layer 1: Default Layer");
        expectEquals (findAll<LayerItem> (scene.window)[1]->getY(), 26);
        expect (! findChild<juce::Button> (scene.window, "Add OSC").isVisible());

        click (scene, 1, "X");
        click (scene, 0, "Delete");
        expectEquals (describe (scene), juce::String ("New Layer (LFO 1), New Layer ()"));

        beginTest ("each of these is an undo step");

        RUndoManager::undoLast();
        expectEquals (describe (scene), juce::String ("Default Layer (), New Layer (LFO 1), New Layer ()"));
        RUndoManager::undoLast();
        expectEquals (describe (scene), juce::String ("Default Layer (), New Layer (OSC 1, LFO 1), New Layer ()"));
        RUndoManager::redoLast();
        expectEquals (describe (scene), juce::String ("Default Layer (), New Layer (LFO 1), New Layer ()"));

        beginTest ("switching off one of two oscillators leaves the other playing");

        setProperties (scene.preset, "synthEnabled=1");
        click (scene, 0, "Add OSC");
        click (scene, 1, "Add OSC");
        changeRow (findRow (scene.window, "OSC/Synth Enabled"));
        scene.instrument.reload();
        expectEquals ((int) scene.instrument.engine.getModuleType(), (int) AudioModuleManager::synthModule);
        expectGreaterThan (scene.instrument.play (8192, { { 0, TestInstrument::on (60) } }).getMagnitude (0, 8192), 0.01f);
    }

    void testHeadings()
    {
        beginTest ("headings number layers, and modules of a kind; a number stays, and the next new one gets it when it is free");

        EditorScene scene;
        click (scene, 0, "Add LFO");

        for (int i = 0; i < 3; ++i)
            click (scene, 0, "Add OSC");

        click (scene, 0, "X");
        click (scene, 0, "X");
        expectEquals (describe (scene), juce::String ("Default Layer (OSC 2, OSC 3)"));
        click (scene, 0, "Add OSC");
        expectEquals (describe (scene), juce::String ("Default Layer (OSC 1, OSC 2, OSC 3)"));

        const auto addLayer = [&] { scene.click (findChild<juce::Button> (scene.window, "+ Add Layer")); runPendingMessages(); };
        addLayer();
        click (scene, 0, "Delete");
        addLayer();
        juce::StringArray headings;

        for (auto* item : findAll<LayerItem> (scene.window))
            headings.add (findChild<juce::Button> (*item).getName());

        expectEquals (headings.joinIntoString (", "), juce::String ("Layer 2: New Layer, Layer 1: New Layer"));
    }

    void testFollowing()
    {
        beginTest ("the column follows the current preset and its layers, and stays scrolled");

        EditorScene scene;
        auto& instrument = scene.instrument.engine.instrumentParameters;

        for (int i = 0; i < 4; ++i)
            scene.synthEditor.addModuleToLayer (0, "OSC");

        runPendingMessages();
        auto& viewport = findChild<juce::Viewport> (scene.synthEditor.layerBrowser);
        viewport.setViewPosition (0, 200);

        instrument.getCurrentPreset()->addLayer();
        setProperties (scene.preset.getChild (1), "layerName=Pad");
        expectEquals (describe (scene), juce::String ("Default Layer (OSC 1, OSC 2, OSC 3, OSC 4), Pad ()"));
        expectEquals (viewport.getViewPositionY(), 200);

        scene.click (findChild<juce::Button> (scene.window, "+ Add Layer"));
        runPendingMessages();
        const auto& added = *findAll<LayerItem> (scene.window).back();
        expect (viewport.getLocalBounds().contains (viewport.getLocalArea (&added, added.getLocalBounds())), "the user sees it");
        RUndoManager::undoLast();

        instrument.getCurrentPreset()->moveLayerUp (1);
        expect (describe (scene).startsWith ("Pad (), Default Layer"));

        instrument.addPreset ("Second");
        instrument.selectPreset (1);
        expectEquals (describe (scene), juce::String ("Default Layer ()"));
        click (scene, 0, "Add ARP");
        expectEquals (describe (scene), juce::String ("Default Layer (ARP 1)"));
        expect (findRow (scene.window, "ARP/Arp Gate").getNode().isAChildOf (instrument.getCurrentPreset()->getNode()));
        expectEquals (findChild<juce::ComboBox> (findRow (scene.window, "ARP/Arp Gate")).getText(), juce::String ("25%"));
        expectEquals (findChild<juce::ComboBox> (findRow (scene.window, "ARP/Arp Steps")).getText(), juce::String ("8"));
    }

    void testUndoBesideOtherEdits()
    {
        beginTest ("undo never takes away another layer or a sample");

        EditorScene scene;
        scene.instrument.engine.instrumentParameters.getCurrentPreset()->addLayer();
        scene.synthEditor.createNewLayer ("Synth");
        scene.synthEditor.deleteLayer (0);
        RUndoManager::undoLast();
        expectEquals (describe (scene), juce::String ("Default Layer (), Default Layer (), Synth ()"));

        // samples come and go without undo
        auto layer = scene.instrument.getLayer();
        const auto first = scene.instrument.addSample (scene.home.createFile ("First.wav"));
        scene.synthEditor.addModuleToLayer (2, "OSC");
        const auto second = scene.instrument.addSample (scene.home.createFile ("Second.wav"));
        layer.removeChild (first, nullptr);
        RUndoManager::undoLast();
        expect (layer.getNumChildren() == 1 && layer.getChild (0) == second);
    }

    void testPicking()
    {
        beginTest ("a press picks once, and only while armed with a control waiting");

        EditorScene scene;
        juce::StringArray picks;
        scene.synthEditor.layerBrowser.onParameterSelected = [&picks] (auto parameter, auto layer, auto module)
        {
            picks.add (parameter + " " + layer + " " + module);
        };

        scene.synthEditor.createNewLayer ("Synth");
        scene.synthEditor.addModuleToLayer (1, "OSC");
        scene.synthEditor.addModuleToLayer (1, "ARP");
        runPendingMessages();

        scene.synthEditor.setConnectArmed (true);
        scene.click (findRow (scene.window, "OSC/Detune"));
        expect (picks.isEmpty());

        for (const auto* path : { "OSC/Morph", "ARP/Arp Swing" })
        {
            scene.synthEditor.setConnectArmed (true);
            scene.synthEditor.setWaitingForConnectionComponentID ("gui_comp_1");
            scene.click (findChild<juce::Slider> (findRow (scene.window, path)));
            scene.click (findRow (scene.window, "OSC/Detune"));
        }

        expectEquals (picks.joinIntoString (", "), juce::String ("synthPhase layer_1 OSC_layer_1_1, arpSwing layer_1 ARP_layer_1_2"));

        beginTest ("a control linked to any row moves it, and follows it");

        juce::String link;
        scene.synthEditor.layerBrowser.onParameterSelected = [&] (auto parameter, auto, auto module)
        {
            link = scene.synthEditor.connectionManager.createLayerConnection (1, parameter, module, "gui_comp_1");
        };

        for (auto* row : findAll<PropertyRow> (scene.synthEditor.layerBrowser))
        {
            scene.synthEditor.setConnectArmed (true);
            scene.synthEditor.setWaitingForConnectionComponentID ("gui_comp_1");
            row->onPress();

            const auto lowest = link.contains ("arpGate") ? 0.05f : 0.0f; // below are the choices of its row
            setLinkedValue (scene.preset, link, 0.0f);
            expectEquals (getLinkedValue (scene.preset, link).value_or (-1.0f), lowest, link);

            const auto valueBefore = (double) row->getStoredValue();
            setLinkedValue (scene.preset, link, 1.0f);
            expectEquals (getLinkedValue (scene.preset, link).value_or (-1.0f), 1.0f, link);
            expectGreaterThan ((double) row->getStoredValue(), valueBefore, link);
        }
    }
};

static LayerColumnTests layerColumnTests;
