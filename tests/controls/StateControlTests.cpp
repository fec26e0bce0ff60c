#include "controls/RButton.h"
#include "controls/RDropDown.h"
#include "controls/RDrumPad.h"
#include "controls/RLabel.h"
#include "controls/RMeter.h"
#include "controls/RMidiMeter.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

#include <thread>

using namespace TestPictures;

class StateControlTests final : public juce::UnitTest
{
public:
    StateControlTests() : UnitTest ("Buttons, meters and pads", "controls") {}

    void runTest() override
    {
        testTrimming();
        testMeter();
        testNotes();
        testMouse();
    }

private:
    void testTrimming()
    {
        beginTest ("two pictures lose the transparent margin that they share");

        struct Case { const char* what; juce::uint8 alphaInCorners; bool trimmed; };

        for (const auto& c : { Case { "clear margin", 0, true },
                               Case { "hardly visible corners", 8, true },
                               Case { "visible corners", 9, false } })
        {
            auto on = createBox (100, 100, { 10, 10, 80, 80 }, juce::Colours::green);
            const auto off = createBox (100, 100, { 20, 20, 60, 60 }, juce::Colours::red);

            for (auto corner : { juce::Point (0, 0), juce::Point (99, 99) })
                on.setPixelAt (corner.x, corner.y, juce::Colours::black.withAlpha (c.alphaInCorners));

            const auto size = c.trimmed ? 80 : 100, margin = c.trimmed ? 0 : 10;
            RButton button (on, off, true, 1.0f);
            button.setSize (size, size);

            for (auto isOn : { false, true })
            {
                button.setToggleState (isOn, juce::dontSendNotification);
                const auto picture = takeSnapshot (button);
                const auto left = isOn ? margin : margin + 10; // the off picture lies 10 pixels further in

                for (int x = 0; x < size; ++x)
                    expect ((picture.getPixelAt (x, size / 2).getAlpha() > 127) == (x >= left && x < size - left),
                            juce::String (c.what) + (isOn ? ", on, at " : ", off, at ") + juce::String (x));
            }
        }
    }

    void testMeter()
    {
        beginTest ("a meter uncovers its picture up to the level, and repaints only what moved");

        auto level = -100.0f;
        auto readings = 0;
        const auto showLevel = [&] (float newLevel)
        {
            level = newLevel;
            readings = 0;
            expect (runMessagesUntil ([&] { return readings > 0; }));
        };

        RMeter meter ([&] { ++readings; return level; }, createColourStrip (10, 200, { juce::Colours::black }),
                      createColourStrip (10, 200, { juce::Colours::white }), -60.0f, 0.0f, false, 1.0f);
        meter.setSize (10, 100);
        RepaintCounter repaints (meter);

        struct Case { float level; int litRows; };

        for (const auto& c : { Case { -70.0f, 0 }, Case { -30.0f, 50 }, Case { -30.1f, 49 }, Case { 3.0f, 100 },
                               Case { std::numeric_limits<float>::quiet_NaN(), 0 } })
        {
            showLevel (c.level);
            const auto picture = takeSnapshot (meter);
            auto lit = 0;

            for (int y = 0; y < 100; ++y)
                lit += picture.getPixelAt (5, y) == juce::Colours::white ? 1 : 0;

            expectEquals (lit, c.litRows, juce::String (c.level));
        }

        expectEquals (repaints.count, 4, "one for each visible change");
        showLevel (-57.0f);
        expect (repaints.lastArea == juce::Rectangle<int> (0, 95, 10, 5), repaints.lastArea.toString());
    }

    void testNotes()
    {
        beginTest ("a note from another thread lights its pad and no other");

        juce::MidiKeyboardState keyboard;
        const auto createPad = [&] (int note)
        {
            auto pad = std::make_unique<RDrumPad> (keyboard, createPadPicture(), note, false, 1.0f, juce::Colours::red,
                                                   juce::Colours::green, false);
            pad->setSize (20, 20);
            return pad;
        };

        const auto pad = createPad (36), neighbour = createPad (37);
        RMidiMeter light (keyboard, createColourStrip (20, 20, { juce::Colours::white }),
                          createColourStrip (20, 20, { juce::Colours::black }), false, 1.0f);
        light.setSize (20, 20);
        RepaintCounter repaints (*neighbour);

        const auto isLit = [] (juce::Component& control) { return takeSnapshot (control).getPixelAt (10, 10) == juce::Colours::white; };
        expect (! isLit (*pad) && ! isLit (light));

        std::thread ([&] { keyboard.noteOn (5, 36, 0.7f); }).join();
        expect (runMessagesUntil ([&] { return isLit (*pad) && isLit (light); }));
        runMessages (80);
        expect (! isLit (*neighbour));

        std::thread ([&] { keyboard.noteOff (5, 36, 0.0f); }).join();
        expect (runMessagesUntil ([&] { return ! isLit (*pad) && ! isLit (light); }));
        expectEquals (repaints.count, 0, "the neighbour never changed");
    }

    void testMouse()
    {
        beginTest ("a press plays the pad's note; labels let it through; open menus go with their drop-down");

        juce::MidiKeyboardState keyboard;
        auto pad = std::make_unique<RDrumPad> (keyboard, juce::Image(), 36, false, 1.0f, juce::Colours::red, juce::Colours::green, false);
        const auto press = createMouseEvent (*pad, {}, {});

        pad->mouseDown (press);
        expect (keyboard.isNoteOn (1, 36));
        pad->mouseUp (press);
        expect (! keyboard.isNoteOn (1, 36));
        pad->mouseDown (press);
        pad.reset();
        expect (! keyboard.isNoteOn (1, 36), "taken away while pressed");

        juce::Component parent;
        RButton below ({}, {}, true, 1.0f);
        RLabel label;

        for (auto* component : std::initializer_list<juce::Component*> { &parent, &below, &label })
            component->setSize (50, 50);

        parent.setVisible (true);
        parent.addAndMakeVisible (below);
        parent.addAndMakeVisible (label);
        expect (parent.getComponentAt (25, 25) == &below);

        if (! canOpenWindows())
            return;

        auto dropDown = std::make_unique<RDropDown>();
        dropDown->addItemList ({ "one", "two" }, 1);
        dropDown->setSize (100, 20);
        parent.addAndMakeVisible (*dropDown);
        parent.addToDesktop (juce::ComponentPeer::windowIsTemporary);
        dropDown->showPopup();
        runMessages (50);
        dropDown.reset();
        runMessages (50);
        expectEquals (juce::Component::getNumCurrentlyModalComponents(), 0);
    }

    static juce::Image createPadPicture()
    {
        auto picture = createBox (40, 20, { 20, 0, 20, 20 }, juce::Colours::white);
        picture.clear ({ 0, 0, 20, 20 }, juce::Colours::black);
        return picture;
    }
};

static StateControlTests stateControlTests;
