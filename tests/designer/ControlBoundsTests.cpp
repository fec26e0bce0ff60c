#include "designer/GUIDesigner.h"
#include "services/RUndoManager.h"
#include "tests/support/CanvasUser.h"
#include "tests/support/TestPictures.h"

/** Controls at the edge of the interface, beyond it, and larger than it. */
struct ControlBoundsTests final : juce::UnitTest
{
    ControlBoundsTests() : UnitTest ("Designer canvas: edges and sizes", "designer") {}

    void runTest() override
    {
        testHugeSizes();
        testEdges();

        if (TestPictures::canOpenWindows())
            testMembers();
    }

    void testHugeSizes()
    {
        beginTest ("no size in a file and no zoom ends the program");

        for (const auto size : { 100000, std::numeric_limits<int>::max() })
        {
            CanvasFixture maker;

            for (int what = 0; what < (int) NewControl::numKinds; ++what)
                maker.canvas.createControl ((NewControl) what, 0, 0);

            const auto project = maker.project.createCopy();
            auto gui = project.getChildWithName (IDs::GUI);

            for (auto node : gui)
                node.setProperty (IDs::w, size, nullptr).setProperty (IDs::h, size, nullptr);

            gui.setProperty (IDs::guiW, size, nullptr)
                .setProperty (IDs::guiH, 60, nullptr)
                .setProperty (IDs::hueSaturationOn, true, nullptr);

            GUIDesigner page (project, maker.instrument, maker.keyboardState);
            page.setSize (200, 200);
            page.zoomBy (6.0f);
            page.getCanvas().setTransform (juce::AffineTransform::scale (6.0f)); // its corner, where the controls are

            expectLessOrEqual (page.getCanvas().getWidth(), 8192);
            expect (TestPictures::takeSnapshot (page).getPixelAt (100, 100).isOpaque());
        }
    }

    void testEdges()
    {
        beginTest ("what is created, duplicated or pasted at the edge comes inside");

        for (const auto what : { NewControl::knob, NewControl::button, NewControl::keyboard, NewControl::staticImage,
                                 NewControl::tabbedContainer, NewControl::visualEQ, NewControl::led })
        {
            CanvasFixture f;
            const auto node = f.canvas.createControl (what, 990, 590);
            f.canvas.selectComponent (node[IDs::compIndex], false);
            f.canvas.copySelectedComponents();
            f.canvas.duplicateSelectedComponents();
            expectEquals ((int) f.gui[IDs::selectedComp], (int) node[IDs::compIndex] + 1, "the menu's commands have the copy");
            f.canvas.pasteComponents (995, 595);

            for (int i = 0; i < 2; ++i)
                RUndoManager::undoLast();

            expectEquals ((int) f.canvas.getControlNodes().size(), 1, "one undo step each");

            for (int i = 0; i < 2; ++i)
                RUndoManager::redoLast();

            for (const auto& each : f.canvas.getControlNodes())
                expect (f.canvas.getLocalBounds().contains (getBounds (each)), each.toXmlString());
        }

        beginTest ("controls that are pasted or duplicated together are stacked as they were, and pasted ones stay together");

        CanvasFixture f;
        const auto knob = f.canvas.createKnob (20, 50), picture = f.canvas.createStaticImage (0, 0);
        f.canvas.reorderLayer (1, 0);
        f.canvas.selectAllComponents();
        f.canvas.copySelectedComponents();
        f.canvas.pasteComponents (900, 500);

        const auto nodes = f.canvas.getControlNodes();
        expectEquals (getBounds (nodes[3]).toString(), getBounds (picture).withPosition (700, 300).toString());
        expectEquals (getBounds (nodes[2]).toString(), getBounds (knob).withPosition (720, 350).toString());
        expect (f.canvas.getComponentAt (740, 370) == f.canvas.findControl (nodes[2]));

        f.canvas.selectComponent (knob[IDs::compIndex], false);
        f.canvas.selectComponent (picture[IDs::compIndex], true);
        f.canvas.duplicateSelectedComponents();
        const auto after = f.canvas.getControlNodes();
        expect (f.canvas.getIndexOfChildComponent (f.canvas.findControl (after[4]))
                > f.canvas.getIndexOfChildComponent (f.canvas.findControl (after[5])), "duplicated");
    }

    void testMembers()
    {
        beginTest ("members keep their place when their container shrinks at a drag, or is resized off the grid");

        CanvasFixture f;
        CanvasUser user (f);

        auto tabs = f.canvas.createTabbedContainer (400, 0);
        f.canvas.addComponentToTab (tabs[IDs::compIndex], 0, 1);
        const auto onTab = f.canvas.getControlNodes().back();
        tabs.setProperty (IDs::h, 700, nullptr);
        user.mouse.drag ({ 700, 200 }, { 790, 200 });

        expect (getBounds (tabs).getX() > 400 && getBounds (tabs).getHeight() <= 600);
        expectEquals ((getBounds (onTab).getPosition() - getBounds (tabs).getPosition()).toString(), juce::String ("20, 50"));

        const auto panel = f.canvas.createPanelContainer (100, 100);
        user.mouse.drag ({ 298, 248 }, { 358, 308 });
        expect (getBounds (panel).getWidth() > 200);
        expectEquals (getBounds (panel).getPosition().toString(), juce::String ("100, 100"));

        beginTest ("every kind on a locked layer lets presses through");

        for (int what = 0; what < (int) NewControl::numKinds; ++what)
        {
            f.canvas.clearAllComps();
            const auto node = f.canvas.createControl ((NewControl) what, 10, 10);
            expect (f.canvas.getComponentAt (getCentre (node)) != &f.canvas, node.getType().toString());
            f.canvas.setLayerLocked (0, true);
            expect (f.canvas.getComponentAt (getCentre (node)) == &f.canvas, node.getType().toString());
        }
    }
};

static ControlBoundsTests controlBoundsTests;
