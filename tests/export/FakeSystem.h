#pragma once

#include "export/ExportPlatform.h"
#include "services/FileUtil.h"
#include "tests/support/ScopedHome.h"

/** A macOS or Windows to export on: a program with its prebuilt effect, and tools that only note what they are asked. */
struct FakeSystem
{
    explicit FakeSystem (bool isMac)
    {
        platform.isMac = isMac;
        platform.isWindows = ! isMac;
        platform.application = home.folder.getChildFile ("Applications/Vantrel.app");
        platform.vst3Folders = { home.folder.getChildFile ("Library/VST3") };
        platform.xattr = createTool ("xattr", "");
        platform.codesign = createTool ("codesign", "");

        home.createFile (contents + "MacOS/VantrelFX", "code");
        home.createFile (contents + "Info.plist", "<plist version=\"1.0\"><dict><key>CFBundleExecutable</key><string>VantrelFX</string>"
                                                  "<key>CFBundleVersion</key><string>2.5.0</string><key>Hidden</key><true/></dict></plist>");
    }

    /** The script runs after its arguments are noted. */
    juce::String createTool (const juce::String& name, const juce::String& script) const
    {
        const auto file = home.createFile ("bin/" + name);
        file.replaceWithText ("#!/bin/sh\necho " + name + " \"$@\" >> " + home.folder.getChildFile ("calls").getFullPathName() + "\n" + script + "\n", false, false, "\n");
        file.setExecutePermission (true);
        return file.getFullPathName();
    }

    juce::StringArray getToolCalls() const
    {
        auto calls = juce::StringArray::fromLines (home.folder.getChildFile ("calls").loadFileAsString());
        calls.removeEmptyStrings();
        return calls;
    }

    const juce::String contents { "Applications/PrebuiltTemplates/macOS/VST3/VantrelFX.vst3/Contents/" };
    ScopedHome home;
    ExportPlatform platform;
};
