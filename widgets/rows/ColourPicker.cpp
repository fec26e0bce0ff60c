#include "widgets/rows/ColourPicker.h"

#include "widgets/themes/Palette.h"

/** The framework closes a call-out whenever the window manager restacks the window below it, or the focus is on its way
    between the two. A click into the call-out causes both. This one asks where the mouse is. */
class ColourPicker::Box final : public juce::CallOutBox
{
public:
    Box (juce::Component& contentToShow, juce::Rectangle<int> screenArea) : CallOutBox (contentToShow, screenArea, nullptr)
    {
        setDismissalMouseClicksAreAlwaysConsumed (true);
        foregroundWatch.startTimer (200);
    }

    void inputAttemptWhenModal() override
    {
        const auto isPressed = juce::ModifierKeys::currentModifiers.isAnyMouseButtonDown()
                                || juce::ModifierKeys::getCurrentModifiersRealtime().isAnyMouseButtonDown();

        if (isPressed && ! hasMouse())
            dismiss();
    }

    bool keyPressed (const juce::KeyPress& key) override
    {
        if (key != juce::KeyPress::escapeKey)
            return false;

        dismiss();
        return true;
    }

private:
    bool hasMouse() const    { return isMouseOverOrDragging (true); }

    /** It would float above the other program. */
    void closeWhenUserHasLeft()
    {
        const auto isInFront = juce::Process::isForegroundProcess();
        wasInFront = wasInFront || isInFront;
        ticksAway = isInFront || hasMouse() ? 0 : ticksAway + 1;

        if (wasInFront && ticksAway > 1)
            dismiss();
    }

    juce::TimedCallback foregroundWatch { [this] { closeWhenUserHasLeft(); } };
    bool wasInFront = false;
    int ticksAway = 0;
};

ColourPicker::ColourPicker (juce::Colour start, const juce::String& name, juce::Point<int> size, juce::Rectangle<int> screenArea)
    : selector (juce::ColourSelector::showAlphaChannel | juce::ColourSelector::showColourAtTop | juce::ColourSelector::editableColour
                  | juce::ColourSelector::showSliders | juce::ColourSelector::showColourspace)
{
    selector.setLookAndFeel (&look.get());
    selector.setName (name);
    selector.setColour (juce::ColourSelector::backgroundColourId, DarkColors::background);
    selector.setCurrentColour (start, juce::dontSendNotification);
    selector.addChangeListener (this);
    selector.setSize (size.x, size.y);

    box = std::make_unique<Box> (selector, screenArea);
    box->setVisible (true);
    box->enterModalState (true, juce::ModalCallbackFunction::create ([this, alive = juce::Component::SafePointer<Box> (box.get())] (int)
    {
        if (alive != nullptr)
            selector.dispatchPendingMessages(); // the last pick belongs to this visit

        if (alive != nullptr)
            if (const auto callback = onClose)
                callback();
    }));
}

ColourPicker::~ColourPicker()
{
    selector.removeChangeListener (this);
    selector.setLookAndFeel (nullptr);
}

void ColourPicker::changeListenerCallback (juce::ChangeBroadcaster*)
{
    if (const auto callback = onChange)
        callback (selector.getCurrentColour());
}
