#pragma once

#include "app/MainComponent.h"
#include "library/templates/NewProjects.h"
#include "services/FileUtil.h"
#include "tests/support/Messages.h"
#include "tests/support/ScopedHome.h"

/** The main window of a user who has just installed the program. */
struct TestProgram
{
    TestProgram() : main (project, window)
    {
        window.setContentNonOwned (&main, true);
        window.setVisible (true);
        ignoreWindowErrors();
    }

    static void waitForReload()    { runMessages (150); }

    /** Presses a button of the question that is shown. False when there is none. */
    static bool answer (const juce::String& buttonText)
    {
        auto* alert = dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent());

        if (alert == nullptr)
            return false;

        alert->triggerButtonClick (buttonText);
        runPendingMessages();
        return true;
    }

    /** The user has chosen no audio device: tests ask for blocks themselves. */
    struct NoDevice
    {
        NoDevice()    { FileUtil::getAudioSettingsFile().replaceWithText ("<DEVICESETUP/>"); }
    };

    static void ignoreWindowErrors();

    ScopedHome home;
    NoDevice noDevice;
    juce::ValueTree project = createGreenDefaultAppState();
    juce::DocumentWindow window { "Vantrel", juce::Colours::black, juce::DocumentWindow::allButtons };
    MainComponent main;
};
