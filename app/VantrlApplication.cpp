#include "app/VantrlApplication.h"

#include "controls/FontLibrary.h"
#include "export/playground/PluginExaminer.h"
#include "library/templates/NewProjects.h"
#include "services/TraceFiles.h"

/** For a screen that doesn't tell its refresh rate, as remote and virtual ones don't, the framework would wake the program
    a hundred times a second, which costs more than all else that it does at rest.
*/
static void assumeUsualRefreshRate()
{
    for (auto& display : const_cast<juce::Displays&> (juce::Desktop::getInstance().getDisplays()).displays)
        if (! (display.verticalFrequencyHz.value_or (0.0) >= 1.0)) // or not a number
            display.verticalFrequencyHz = 60.0;
}

VantrlApplication::MainWindow::MainWindow (const juce::String& name, juce::ValueTree project)
    : DocumentWindow (name, juce::LookAndFeel::getDefaultLookAndFeel().findColour (backgroundColourId), allButtons, false)
{
    startupLog ("MainWindow::MainWindow begin");
    assumeUsualRefreshRate();
    setUsingNativeTitleBar (true);
    setResizable (true, false);
    setResizeLimits (1200, 720, 3000, 1800);
    addToDesktop(); // only now, or the system would make the window twice
    startupLog ("MainWindow setUsingNativeTitleBar done");

    mainComponent = new MainComponent (std::move (project), *this);
    startupLog ("MainComponent ctor done");
    setContentOwned (mainComponent, true);
    startupLog ("MainWindow setContentOwned done");

    centreWithSize (1500, 900);
    setVisible (true);
    startupLog ("MainWindow setVisible done");
}

/** The framework leaves the flag out on Linux, where the window manager then offers no way to resize. */
int VantrlApplication::MainWindow::getDesktopWindowStyleFlags() const
{
    return DocumentWindow::getDesktopWindowStyleFlags() | juce::ComponentPeer::windowIsResizable;
}

void VantrlApplication::initialise (const juce::String&)
{
    answerIfRunAsPluginExaminer (getCommandLineParameterArray());

    startupLog ("Main::initialise begin");
    FontLibrary::addRef();
    startupLog ("FontLibrary::addRef done");
    appState = createGreenDefaultAppState();
    startupLog ("createGreenDefaultAppState done");

    startupLog ("MainWindow ctor begin");
    mainWindow = std::make_unique<MainWindow> (getApplicationName(), appState);
    startupLog ("MainWindow ctor done");
}

void VantrlApplication::shutdown()
{
    mainWindow.reset();
    FontLibrary::removeRef();
}

void VantrlApplication::systemRequestedQuit()
{
    if (mainWindow != nullptr)
        mainWindow->getMainComponent().askBeforeQuitting ([] { quit(); });
    else
        quit();
}
