#pragma once

#include "app/dialogs/AlertBox.h"
#include "app/dialogs/FileDialog.h"

class VantrelAppParameters;

/** Looks for samples and pictures that a project names but that are gone, and helps the user to find them again. */
class MissingFiles
{
public:
    MissingFiles (juce::ValueTree liveProject, VantrelAppParameters&);

    /** Returns at once; questions come later. */
    void check();

private:
    juce::ValueTree live;
    VantrelAppParameters& parameters;
};
