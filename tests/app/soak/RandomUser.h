#pragma once

/** Somebody without a plan at the mouse and the keys. Events take the framework's usual way, so only what is on the
    screen can be reached, and any of them may delete the component that it was meant for. */
class RandomUser
{
public:
    /** File choosers are answered with what lies below this folder. */
    RandomUser (juce::int64 seed, const juce::File& ownFolder) : random (seed), folder (ownFolder) {}

    int pick (int end)         { return random.nextInt (juce::jmax (1, end)); }
    bool oneIn (int chances)   { return pick (chances) == 0; }

    /** An empty one when there are none. */
    template <typename Item>
    Item pickOf (const std::vector<Item>& items)
    {
        return items.empty() ? Item() : items[(size_t) pick ((int) items.size())];
    }

    juce::Point<int> pickPoint (juce::Rectangle<int> area);
    juce::File pickFile (const std::function<bool (const juce::File&)>& isSuitable);

    /** Does something with one of the area's parts, or with itself, and answers what that opens. */
    void useAnythingIn (juce::Component* area);

    /** The same with one of the buttons that have this text. */
    void press (juce::Component* area, const juce::String& buttonText);

    /** Clicks, drags or turns the wheel there, with any button and modifier, and answers what that opens. */
    void useMouse (juce::Component&, juce::Point<int> position);

    void pressKey (juce::Component& inWindow, const juce::KeyPress&);
    void pressAnyKey (juce::Component& inWindow);

    /** Until no menu, alert, chooser or dialog is left. */
    void answerEverything();

    /** What was done last, to go with a failure. */
    void note (const juce::String& what);
    juce::String getHistory() const    { return history.joinIntoString ("\n"); }

    int numGestures = 0;

private:
    using Place = juce::Point<float>; // on the screen

    void use (juce::Component&);
    void click (juce::Component&, juce::Point<int> position, int modifiers, int times = 1);
    void drag (juce::Component&, juce::Point<int> position, int modifiers);
    void turnWheel (juce::Component&, juce::Point<int> position);
    void send (juce::ComponentPeer*, Place, int modifiers);
    void typeIfAsked();
    juce::String pickText();

    void answerMenu (juce::Component&);
    void answerAlert (juce::AlertWindow&);
    void answerChooser (juce::FileChooserDialogBox&);
    void fillIn (juce::Component& dialog);

    juce::Random random;
    const juce::File folder;
    juce::int64 time = juce::Time::currentTimeMillis();
    juce::StringArray history;
};
