/*
 * Furnishes the home folder of a soak run, then moves the program between its pages and projects.
 * The constructor writes the projects, sounds and pictures below the same folder that the user's
 * file choosers are answered from, so whatever is added there can turn up in any later step.
 */
#include "tests/app/soak/SoakSession.h"

#include "library/templates/TemplatePresets.h"
#include "projects/ProjectSaving.h"
#include "tests/support/SampledProject.h"
#include "tests/support/TestPictures.h"

SoakSession::SoakSession (juce::int64 seed) : user (seed, home.folder)
{
    for (int i = 0; i < numProjects; ++i)
    {
        // most have no pictures, which would take the better part of the time
        auto tree = i == 0 ? createGreenDefaultAppState() : i == 1 ? createNewProjectState() : createBlankAppState();
        applyProfessionalSynthPresetDefaults (tree);
        saveProjectFile (tree, getProject (i));
    }

    const auto library = FileUtil::getSampleLibraryFolder().getRelativePathFrom (home.folder);

    // Four lengths in three folders make twelve sounds. Tick, with its two frames, is there for
    // code that expects a sound to have some length.
    for (const auto& [name, numFrames] : { std::pair { "C2", 30000 }, { "F#3", 9000 }, { "A4", 500 }, { "Tick", 2 } })
        for (const auto& folder : { juce::String ("Recordings"), library, library + "/Noises" })
            writeNoise (home, folder + "/" + name + ".wav", numFrames);

    TestPictures::writePicture (home.folder.getChildFile ("Pictures/Strip.png"), 16, 160);
    TestPictures::writePicture (home.folder.getChildFile ("Pictures/Dot.png"), 1, 1);
    TestPictures::writePicture (home.folder.getChildFile ("Pictures/Old/Strip.png"), 90, 30, juce::Colours::blue);

    for (const auto* name : { "Broken.wav", "Broken.png", "Broken.vnexp" })
        home.createFile (name);
}

juce::File SoakSession::getProject (int number) const
{
    return home.folder.getChildFile ("Project " + juce::String (number) + ".vntrl");
}

void SoakSession::show (AppNavigation::Page page)
{
    if (main.getCurrentPage() != page)
        main.setPage (page);

    // The button is visible only while its panel is closed, which makes it the test for that;
    // toggling without asking would close an open panel.
    if (pages.showAssetBrowserButton.isVisible())
        main.toggleLeftPanel();

    if (pages.showPropertiesButton.isVisible())
        main.toggleRightDock();
}

bool SoakSession::open (const juce::File& projectFile)
{
    // Turns null when the old designer is deleted, which is how the wait below knows that the
    // pages were made anew.
    const juce::Component::SafePointer<juce::Component> oldDesigner (&main.getDesigner());
    main.loadProjectFromFile (projectFile.getFullPathName());
    answer ("Don't save");
    return runMessagesUntil ([&] { return oldDesigner == nullptr; });
}
