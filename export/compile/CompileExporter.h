#pragma once

#include "export/ExportDestination.h"
#include "export/ProcessRunner.h"

#include <map>

class GeneratedProject;

/** Builds the plug-in from its source code with CMake, which takes minutes: for when no prebuilt one is at hand. Not for the
    message thread. */
class CompileExporter
{
public:
    struct ExportConfig
    {
        static ExportConfig createFor (const ExportContext&);

        juce::String pluginName, companyName = "Feldmark", manufacturerCode = "Feld", pluginCode = "Vntl";
        bool isSynth = true;
        juce::String vst3Category = "Instrument|Synth";
        juce::File outputDirectory;
        juce::ValueTree projectState;                     // nobody may change it meanwhile
        std::shared_ptr<const ShippedProject> shippedProject; // of it; made when it is missing
        std::map<juce::String, juce::File> resourceFiles; // compiled in under these names
        juce::Array<juce::File> sampleFiles;              // without those, these under their own
        bool installs = true;                             // into the folders where hosts look
    };

    /** The job says which system this is and when to stop, and is told what was written where. */
    explicit CompileExporter (const ExportJob& exportJob) : job (exportJob) {}

    /** Leaves the plug-in in the output folder. After a failure the generated project stays there, for a look at it. */
    bool exportPlugin (const ExportConfig&);

    std::function<void (float fraction, const juce::String& status)> progressCallback; // on the thread that exports
    juce::String lastError, exportWarnings;
    float progress = 0.0f;

private:
    bool generate (GeneratedProject&);
    bool build (const ExportConfig&, const juce::File& projectFolder);
    bool runCMakeConfigure (const juce::File& projectFolder, const juce::File& buildFolder);
    ProcessResult runCMake (const juce::StringArray& command, const juce::File& buildFolder, int timeoutMs,
                            const std::function<void (const juce::String&)>& onLine = {});
    bool runCMakeBuild (const ExportConfig&, const juce::File& buildFolder);
    bool buildTarget (const juce::File& buildFolder, const juce::String& target, bool isRequired,
                      juce::Range<float> share);
    bool copyOutputPlugin (const ExportConfig&, const juce::File& buildFolder);
    void copyAudioUnit (const ExportJob& filling, const juce::File& built, const juce::File& target);
    void installToSystem (const ExportConfig&);

    void setProgress (float fraction, const juce::String& step);
    bool fail (const juce::String& error);
    void warn (const juce::String& warning);

    const ExportJob& job;
    Replacements replacements;
};

/** For the user, who can do nothing about a compiler's messages. */
juce::String getFriendlyExportError (const juce::String& error);
