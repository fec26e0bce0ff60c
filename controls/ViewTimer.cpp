#include "controls/ViewTimer.h"

static constexpr int framesPerSecond = 60, hiddenFrames = 6;

/** As Component::isShowing(), which also asks the window system whether the window is minimised: far too slow for every frame. */
static bool isInWindow (const juce::Component& view)
{
    if (! view.isVisible())
        return false;

    const auto* parent = view.getParentComponent();
    return parent != nullptr ? isInWindow (*parent) : view.isOnDesktop();
}

class ViewTimer::Clock final : private juce::Timer
{
public:
    void add (ViewTimer& client)
    {
        clients.add (&client);
        run (juce::jmin (framesPerTick, client.framesPerCall));
    }

    void remove (ViewTimer& client)
    {
        clients.remove (&client);

        if (clients.isEmpty())
        {
            stopTimer();
            framesPerTick = hiddenFrames;
        }
    }

private:
    void run (int newFramesPerTick)
    {
        if (std::exchange (framesPerTick, newFramesPerTick) != newFramesPerTick || ! isTimerRunning())
            startTimer (1000 * framesPerTick / framesPerSecond);
    }

    void timerCallback() override
    {
        const juce::SharedResourcePointer<Clock> keepAlive; // a call may take the last control away
        const auto elapsed = framesPerTick;
        auto fastest = hiddenFrames;

        clients.call ([&] (ViewTimer& client)
        {
            if (isInWindow (*client.view))
                fastest = juce::jmin (fastest, client.framesPerCall);

            client.framesSinceCall += elapsed;

            if (client.framesSinceCall + elapsed <= client.framesPerCall) // the next tick is early enough
                return;

            client.framesSinceCall = 0;
            client.timerCallback();
        });

        if (! clients.isEmpty())
            run (fastest);
    }

    juce::ListenerList<ViewTimer> clients;
    int framesPerTick = hiddenFrames;
};

ViewTimer::ViewTimer (const juce::Component* viewToServe) : view (viewToServe) {}
ViewTimer::~ViewTimer()    { stopTimer(); }

void ViewTimer::startTimerHz (int callsPerSecond)
{
    framesPerCall = framesPerSecond / callsPerSecond;
    clock->add (*this);
}

void ViewTimer::stopTimer()    { clock->remove (*this); }
