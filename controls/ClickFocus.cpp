#include "controls/ClickFocus.h"

void takeFocusAfterClick (juce::Component& clicked)
{
    juce::Timer::callAfterDelay (30, [component = juce::Component::SafePointer (&clicked)]
    {
        if (component != nullptr && component->isShowing() && ! component->isCurrentlyBlockedByAnotherModalComponent())
            component->grabKeyboardFocus();
    });
}
