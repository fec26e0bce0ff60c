#include "projects/InterfaceAssets.h"

#include "controls/FontLibrary.h"
#include "model/IDs.h"
#include "model/instrument/TestValues.h"
#include "model/interface/InterfacePictures.h"
#include "model/interface/TriedStates.h"

void embedInterfaceImages (juce::ValueTree project)
{
    if (auto gui = project.getChildWithName (IDs::GUI); gui.isValid())
    {
        gui.getOrCreateChildWithName (IDs::IMAGES, nullptr);
        InterfacePictures pictures (gui);
        pictures.takeAll();
        pictures.addMissingTimes (juce::Time::getCurrentTime()); // templates and packs have none
    }
}

juce::ValueTree createSelfContainedCopy (juce::ValueTree project)
{
    embedInterfaceImages (project);

    auto copy = project.createCopy();
    removeTestValues (copy);
    returnToNotedStates (copy.getChildWithName (IDs::GUI));

    if (auto gui = copy.getChildWithName (IDs::GUI); gui.isValid())
    {
        InterfacePictures (gui).removeUnused();
        FontLibrary::embedFontsToValueTree (gui);
    }

    return copy;
}
