#pragma once

#include "export/ExportJob.h"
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
        platform.audioUnitFolder = home.folder.getChildFile ("Library/Components");
        platform.xattr = createTool ("xattr", "");
        platform.codesign = createTool ("codesign", "");

        home.createFile (contents + "MacOS/VantrelFX", "code");
        home.createFile (contents + "Info.plist",
                         "<plist version=\"1.0\"><dict><key>CFBundleExecutable</key><string>VantrelFX</string>"
                                                  "<key>CFBundleVersion</key><string>2.5.0</string><key>Hidden</key><true/></dict></plist>");
    }

    /** The script runs after its arguments are noted. */
    juce::String createTool (const juce::String& name, const juce::String& script) const
    {
        const auto file = home.createFile ("bin/" + name);
        file.replaceWithText ("#!/bin/sh\necho " + name + " \"$@\" >> \"" + home.folder.getChildFile ("calls").getFullPathName() + "\"\n"
                                  + script + "\n", false, false, "\n");
        file.setExecutePermission (true);
        return file.getFullPathName();
    }

    void addWindowsShell() const
    {
        for (const auto* file : { "x86_64-win/VantrelFX.vst3", "Resources/moduleinfo.json", "Resources/PluginInfo.dat",
                                  "Resources/icon.ico" })
            home.createFile (platform.getExecutableFolder().getFullPathName() + "/Templates/VantrelFX.vst3/Contents/"
                             + file, "shell");
    }

    /** The real script, with tools that fail unless every file that they are told of is there. */
    void addInstallerTools()
    {
        const auto real = ExportPlatform::getCurrent();
        real.getExecutableFolder().getChildFile ("Scripts").copyDirectoryTo (platform.application.getSiblingFile ("Scripts"));
        platform.python = createTool ("python", "PATH=\"$HOME/bin:$PATH\" exec \"" + real.python + "\" \"$@\"");

        createTool ("pkgbuild", R"sh(set -e
            test "$1 $3 $5 $7 $9" = "--root --component-plist --identifier --version --install-location"
            tr -d '\n\t' < "$4" | grep -q 'BundleIsRelocatable</key><false/>'
            grep -o 'Library/[^<]*' "$4" | while read -r bundle; do test -d "$2/$bundle"; done
            cd "$2"; find . -type f > "${11}")sh");

        createTool ("productbuild", R"sh(set -e
            test "$1 $3 $5" = "--distribution --resources --package-path"
            grep -q '>plugin.pkg<' "$2"
            cat "$6/plugin.pkg" "$4/License.txt" "$4/ReadMe.txt" > "$7")sh");

        createTool ("ISCC", R"sh(set -e
            cd "$(dirname "$2")"
            value() { tr -d '\r' < "$script" | tr '\\' / | sed -n "$1"; }; script=$2
            setup=$(value 's/^OutputBaseFilename=//p').exe
            cat "$(value 's/^LicenseFile=//p')" "$(value 's/^InfoAfterFile=//p')" > "$setup"
            value 's/^Source: "\([^*]*\)\*".*/\1/p' | while read -r folder; do find "$folder" -type f; done >> "$setup")sh");
    }

    /** Sources, and a cmake that makes a bundle of whatever target it is asked for, after the script has run. */
    void addCompiler (const juce::String& script = {})
    {
        for (const auto* file : { "ExportTemplate/Source/PluginProcessor.cpp", "Modules/JUCE/CMakeLists.txt",
                                  "VantrelModule/CMakeLists.txt" })
            home.createFile ("Applications/" + juce::String (file));

        const juce::String module (platform.isWindows ? "x86_64-win/$name.vst3" : platform.isMac
                                       ? "MacOS/$name" : "MacOS/$name.so");

        platform.cmake = createTool ("cmake", script + R"sh(
            if [ "$1" = -S ]; then rm -rf "$HOME/project"; cp -r "$2" "$HOME/project"; exit; fi
            name=${6%_*} format=${6##*_} extension=vst3; [ $format = AU ] && extension=component
            mkdir -p "$2/${name}_artefacts/Release/$format/$name.$extension/Contents"; cd "$2/${name}_artefacts/Release/$format"/*/Contents
            echo "<plist><dict><key>CFBundleExecutable</key><string>$name</string></dict></plist>" > Info.plist
            module=)sh" + module + R"sh(; mkdir ${module%/*}; printf code > $module)sh");
    }

    /** For a step of an export on its own. */
    ExportJob createJob (ExportContext& context)    { return { context, platform, log, context.summary,
                                                               [] { return false; } }; }

    juce::StringArray getToolCalls() const
    {
        auto calls = juce::StringArray::fromLines (home.folder.getChildFile ("calls").loadFileAsString());
        calls.removeEmptyStrings();
        return calls;
    }

    const juce::String contents { "Applications/PrebuiltTemplates/macOS/VST3/VantrelFX.vst3/Contents/" };
    ScopedHome home;
    ExportPlatform platform;
    RMemoryLog log;
};
