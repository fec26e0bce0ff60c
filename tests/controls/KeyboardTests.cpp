#include "controls/RKeyboard.h"
#include "tests/support/Messages.h"
#include "tests/support/TestMouse.h"
#include "tests/support/TestPictures.h"

struct KeyboardTests final : public juce::UnitTest
{
    KeyboardTests() : juce::UnitTest ("On-screen keyboard", "controls") {}

    void runTest() override
    {
        beginTest ("a key that was held before the keyboard came goes dark with its note");

        struct Watched final : RKeyboard
        {
            using RKeyboard::RKeyboard;

            void drawWhiteNote (int note, juce::Graphics& g, juce::Rectangle<float> area, bool isDown, bool isOver,
                                juce::Colour lineColour, juce::Colour textColour) override
            {
                isLit = note == 60 ? isDown : isLit;
                RKeyboard::drawWhiteNote (note, g, area, isDown, isOver, lineColour, textColour);
            }

            bool isLit = false;
        };

        juce::MidiKeyboardState notes;
        notes.noteOn (1, 60, 1.0f);

        juce::Component window;
        Watched keyboard (notes);
        keyboard.setSize (800, 80);
        keyboard.setLowestVisibleKey (48);
        window.setSize (800, 80);
        window.addAndMakeVisible (keyboard);
        TestMouse mouse (window);
        expect (runMessagesUntil ([&] { return keyboard.isLit; }));

        notes.noteOff (1, 60, 0.0f);
        expect (runMessagesUntil ([&] { return ! keyboard.isLit; }));

        beginTest ("a click on the keys gives them the computer keyboard");

        juce::TextEditor editor;
        window.addAndMakeVisible (editor);
        editor.setBounds (0, 0, 50, 20);
        mouse.click ({ 400, 60 });
        editor.grabKeyboardFocus(); // as after a click that some window managers take note of
        expect (runMessagesUntil ([&] { return keyboard.hasKeyboardFocus (true); }));
    }
};

static KeyboardTests keyboardTests;
