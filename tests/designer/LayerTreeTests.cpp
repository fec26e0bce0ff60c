#include "designer/canvas/LayerTree.h"
#include "services/RUndoManager.h"

/** Layers and groups on a bare tree. */
struct LayerTreeTests final : juce::UnitTest
{
    LayerTreeTests() : UnitTest ("Designer layers", "designer") {}

    /** "A B (C D)": what lies where, groups in brackets. */
    static juce::String describe (const juce::ValueTree& parent)
    {
        juce::StringArray texts;

        for (const auto& child : parent)
            texts.add (child.hasType (IDs::LAYER) ? child[IDs::layerName].toString() : "(" + describe (child) + ")");

        return texts.joinIntoString (" ");
    }

    void runTest() override
    {
        testOldProject();
        testMoving();
        testGroups();
        testRemoving();
    }

    void testOldProject()
    {
        beginTest ("the controls of a project without layers get the first one");

        juce::ValueTree gui { IDs::GUI, {}, { { IDs::KNOB, { { IDs::compIndex, 1 } } },
                                              { IDs::KNOB, { { IDs::compIndex, 2 }, { IDs::layerID, "gone" } } } } };
        LayerTree layers { gui };
        layers.create ("New");

        expectEquals (describe (gui.getChildWithName (IDs::LAYERS)), juce::String ("Layer 1 New"));
        expectEquals ((int) gui[IDs::activeLayerIndex], 1);
        expect (gui.getChild (0)[IDs::layerID] == layers.getLayer (0)[IDs::layerID]);
        expectEquals (gui.getChild (1)[IDs::layerID].toString(), juce::String ("gone"));
    }

    /** Three layers in a group, one behind it. */
    static LayerTree createGrouped (juce::ValueTree& gui)
    {
        const auto layer = [] (const char* name, const char* id)
        {
            return juce::ValueTree (IDs::LAYER, { { IDs::layerName, name }, { IDs::layerID, id } });
        };

        const juce::ValueTree inner { IDs::LAYERGROUP, { { IDs::layerGroupID, "inner" } }, { layer ("B", "b"), layer ("C", "c") } },
                              outer { IDs::LAYERGROUP, { { IDs::layerGroupID, "outer" } }, { layer ("A", "a"), inner } };
        gui = juce::ValueTree (IDs::GUI, {}, { { IDs::LAYERS, {}, { outer, layer ("D", "d") } } });
        return LayerTree { gui };
    }

    void testMoving()
    {
        beginTest ("a moved layer joins the group of its new neighbour");

        struct Case { int from, to; const char* expected; };

        for (const auto& c : { Case { 0, 1, "((B A C)) D" }, Case { 0, 2, "((B C)) A D" }, Case { 0, 99, "((B C)) D A" }, Case { 3, 0, "(D A (B C))" },
                               Case { 3, 2, "(A (B D C))" }, Case { 1, 1, "(A (B C)) D" }, Case { 4, 0, "(A (B C)) D" }, Case { -1, 0, "(A (B C)) D" },
                               Case { 0, -1, "(A (B C)) D" } })
        {
            juce::ValueTree gui;
            auto layers = createGrouped (gui);
            layers.reorder (c.from, c.to);
            expectEquals (describe (gui.getChildWithName (IDs::LAYERS)), juce::String (c.expected));

            for (int i = 0; i < 4; ++i)
                expect (! layers.getLayer (i).hasProperty (IDs::layerIndex) || (int) layers.getLayer (i)[IDs::layerIndex] == i);
        }
    }

    void testGroups()
    {
        beginTest ("layers go into groups and out of them; what a removed group held takes its place");

        juce::ValueTree gui;
        auto layers = createGrouped (gui);
        const auto check = [&] (const char* expected)
        {
            expectEquals (describe (gui.getChildWithName (IDs::LAYERS)), juce::String (expected));
        };

        layers.moveToGroup (3, "inner");
        check ("(A (B C D))");
        layers.moveToGroup (0, {});
        check ("((B C D)) A");
        layers.moveToGroup (0, "none");
        layers.removeGroup ("none");
        check ("((B C D)) A");
        layers.removeGroup ("outer");
        check ("(B C D) A");
        layers.removeGroup ("inner");
        check ("B C D A");

        beginTest ("a group of several controls' layers keeps their order and stands where the foremost was, as one undo step");

        const auto control = [] (const char* layerID) { return juce::ValueTree (IDs::KNOB, { { IDs::layerID, layerID } }); };
        struct Case { std::vector<juce::ValueTree> controls; const char* expected; };

        for (const auto& c : { Case { { control ("d"), control ("c"), control ("a") }, "((A C D) (B))" },
                               Case { { control ("d"), control ("b"), control ("b") }, "(A ((B D) C))" },
                               Case { { control ("d") }, "(A (B C)) (D)" },
                               Case { { control ("gone"), {} }, "(A (B C)) D ()" } })
        {
            auto grouped = createGrouped (gui);
            RUndoManager::newTransaction ("Group");
            grouped.createGroupOf (c.controls, "New");
            check (c.expected);
            RUndoManager::undoLast();
            check ("(A (B C)) D");
        }

        auto grouped = createGrouped (gui);
        grouped.moveToGroup ({ control ("d"), control ("a") }, "inner");
        check ("((B C A D))");
    }

    void testRemoving()
    {
        beginTest ("the controls of a removed layer pass to the nearest one that shows and isn't locked, else to a new one");

        struct Case { int removed; std::vector<int> closed; const char* closedGroup; const char* heir; };

        for (const auto& c : { Case { 3, {}, "", "C" }, Case { 0, {}, "", "B" }, Case { 1, {}, "", "C" }, Case { 3, { 2 }, "", "B" },
                               Case { 1, { 2 }, "", "A" }, Case { 3, {}, "inner", "A" }, Case { 3, {}, "outer", "Knob" },
                               Case { 0, {}, "outer", "D" }, Case { 1, { 0, 3 }, "inner", "Knob" } })
        {
            for (const auto& [property, value] : { std::pair (IDs::layerVisible, 0.0), { IDs::layerLocked, 1.0 }, { IDs::opacity, 0.0 } })
            {
                juce::ValueTree gui;
                auto layers = createGrouped (gui);
                gui.appendChild ({ IDs::KNOB, { { IDs::layerID, layers.getLayer (c.removed)[IDs::layerID] } } }, nullptr);

                for (const auto index : c.closed)
                    LayerTree::set (layers.getLayer (index), property, value);

                LayerTree::set (layers.findGroup (c.closedGroup), property, value);
                layers.remove (c.removed);

                const auto heir = layers.findLayer (gui.getChildWithName (IDs::KNOB)[IDs::layerID]);
                expectEquals (heir[IDs::layerName].toString(), juce::String (c.heir),
                              juce::String (c.removed) + " " + c.closedGroup + " " + property.toString());
            }
        }

        beginTest ("the active layer stays one that exists");

        juce::ValueTree gui;
        auto layers = createGrouped (gui);
        layers.setActive (99);
        expectEquals ((int) gui[IDs::activeLayerIndex], 3);

        layers.remove (3);
        expectEquals ((int) gui[IDs::activeLayerIndex], 2);

        for (int i = 0; i < 4; ++i)
            layers.remove (0);

        expectEquals ((int) gui[IDs::activeLayerIndex], 0);
    }
};

static LayerTreeTests layerTreeTests;
