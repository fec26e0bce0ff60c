#include "app/VantrlApplication.h"

#include "controls/FontLibrary.h"
#include "services/TraceFiles.h"
#include "services/projects/NewProjects.h"

VantrlApplication::MainWindow::MainWindow (const juce::String& name, juce::ValueTree project)
    : DocumentWindow (name, juce::LookAndFeel::getDefaultLookAndFeel().findColour (backgroundColourId), allButtons)
{
    startupLog ("MainWindow::MainWindow begin");
    setUsingNativeTitleBar (true);
    startupLog ("MainWindow setUsingNativeTitleBar done");

    mainComponent = new MainComponent (std::move (project), *this);
    startupLog ("MainComponent ctor done");
    setContentOwned (mainComponent, true);
    startupLog ("MainWindow setContentOwned done");

    setResizable (true, true);
    setResizeLimits (1200, 720, 3000, 1800);
    centreWithSize (1500, 900);
    setVisible (true);
    startupLog ("MainWindow setVisible done");
}

void VantrlApplication::initialise (const juce::String&)
{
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
