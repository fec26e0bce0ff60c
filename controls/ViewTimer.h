#pragma once

/** For controls that look regularly at what they show. All of them share one timer, since each of its own would wake the
    program at other moments. While none of them can be seen it hardly runs. Message thread.
*/
class ViewTimer
{
public:
    virtual ~ViewTimer();

protected:
    /** The view is the control itself. */
    explicit ViewTimer (const juce::Component* viewToServe);

    /** 60, 30 or 20. It may be called more often, when others need that. */
    void startTimerHz (int callsPerSecond);
    void stopTimer();

    virtual void timerCallback() = 0;

private:
    class Clock;

    const juce::Component* view;
    juce::SharedResourcePointer<Clock> clock;
    int framesPerCall = 1, framesSinceCall = 0;

    JUCE_DECLARE_NON_COPYABLE (ViewTimer)
};
