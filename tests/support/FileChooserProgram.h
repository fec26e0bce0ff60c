#pragma once

#include "tests/support/ScopedHome.h"

/** The program that the framework asks for a file where the system has one, replaced by a shell script. */
class FileChooserProgram
{
public:
    FileChooserProgram (const ScopedHome& home, const juce::String& script)
    {
        const auto program = home.createFile ("bin/zenity");
        program.replaceWithText ("#!/bin/sh\n" + script + "\n", false, false, "\n");
        program.setExecutePermission (true);
        setenv ("PATH", (program.getParentDirectory().getFullPathName() + ":" + oldPath).toRawUTF8(), 1);
    }

    ~FileChooserProgram()    { setenv ("PATH", oldPath.toRawUTF8(), 1); }

private:
    const juce::String oldPath = juce::SystemStats::getEnvironmentVariable ("PATH", {});

    JUCE_DECLARE_NON_COPYABLE (FileChooserProgram)
};
