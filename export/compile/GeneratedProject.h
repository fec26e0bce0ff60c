#pragma once

#include "export/compile/CompileExporter.h"
#include "export/compile/CompileSources.h"

/** Writes the CMake project of one plug-in into the output folder, step by step. When a step fails, error says why. */
class GeneratedProject
{
public:
    GeneratedProject (const CompileExporter::ExportConfig&, const CompileSources&, const ExportJob&);

    /** Replaces the folder of an earlier export, but for a build that is to be continued, and never one that somebody else
        has made. */
    bool createProjectDirectory();
    bool copyTemplateFiles();
    bool generateCMakeLists();
    bool embedProjectData();
    bool copyResources();

    /** For when the time ran out: the next export goes on with what is compiled. */
    void continueBuildNextTime() const;

    /** Hundreds of megabytes that nobody can use. */
    void removeBuild() const;

    const juce::File& getFolder() const    { return folder; }

    juce::String error;

private:
    bool fail (const juce::String& text);

    const CompileExporter::ExportConfig& config;
    const CompileSources& sources;
    const ExportJob& job;
    const juce::File folder, resources;
};
