#include "export/installer/Publishing.h"

#include "export/ExportDestination.h"
#include "marketplace/service/DeveloperApi.h"
#include "services/JsonText.h"
#include "services/zip/ZipBuilder.h"

namespace
{
    constexpr int compressionLevel = 9;

    struct Candidate { const char* suffix; const char* format; };

    constexpr Candidate candidates[] = { { ".vst3", "VST3" },
                                         { ".component", "AU" },
                                         { ".clap", "CLAP" },
                                         { "_VST3.zip", "Windows VST3" },
                                         { "_Data", "Vantrel Data" } };

    juce::String createManifest (const ExportContext& context, const CobaltForgeSettings& settings, const juce::StringArray& formats,
                                 const juce::File& bundle)
    {
        // The manifest lies inside the bundle, so it can't know its size.
        const auto artifact = createObject ({ { "name", bundle.getFileName() }, { "mime_type", "application/zip" }, { "size_bytes", 0 } });

        return juce::JSON::toString (createObject ({ { "schema", "vantrel-cobaltforge-publish" },
                                                     { "schema_version", "1.0" },
                                                     { "plugin_name", context.pluginName },
                                                     { "company_name", context.companyName },
                                                     { "unique_id", context.uniqueCode },
                                                     { "plugin_type", context.pluginType == PluginType::effect ? "fx" : "instrument" },
                                                     { "product_type", "plugin" },
                                                     { "plugin_id", settings.pluginId },
                                                     { "product_id", settings.productId },
                                                     { "source", "Vantrel" },
                                                     { "version", "1.0.0" },
                                                     { "exported_at", juce::Time::getCurrentTime().toISO8601 (true) },
                                                     { "plugin_format", formats },
                                                     { "artifact", artifact } }));
    }

    /** Beside the plug-in: it may have gigabytes, and the system's temporary folder be small. */
    juce::File chooseBundleFile (const ExportContext& context)
    {
        const auto name = juce::File::createLegalFileName (context.pluginName.trim()).trimCharactersAtStart ("~");

        return context.outputDirectory.getNonexistentChildFile ((name.isEmpty() ? "VantrelPlugin" : name)
                                                                    + "_CobaltForgePublish", ".zip", false);
    }

    /** Returns what went wrong; empty when the bundle stands. */
    juce::String createCobaltForgePublishBundle (const ExportContext& context, const CobaltForgeSettings& settings,
                                                 const juce::File& bundle, juce::String& manifest,
                                                 const std::function<bool()>& shouldStop)
    {
        const auto& folder = context.outputDirectory;
        juce::Array<juce::File> files;
        juce::StringArray formats;

        for (const auto& candidate : candidates)
        {
            const auto item = folder.getChildFile (getExportFileName (context.pluginName) + candidate.suffix);

            if (item.exists())
                formats.add (candidate.format);

            if (item.existsAsFile())
                files.add (item);
            else
                files.addArray (item.findChildFiles (juce::File::findFiles, true, "*", juce::File::FollowSymlinks::noCycles));
        }

        if (files.isEmpty())
            return "No exported plugin artifacts were found to publish.";

        vantrel::ZipBuilder zip;

        for (const auto& file : files)
            zip.addFile (file, compressionLevel, file.getRelativePathFrom (folder).replaceCharacter ('\\', '/'));

        manifest = createManifest (context, settings, formats, bundle);
        zip.addEntry (std::make_unique<juce::MemoryInputStream> (manifest.toRawUTF8(), manifest.getNumBytesAsUTF8(), true),
                      compressionLevel, "vantrel-publish.json", juce::Time::getCurrentTime());

        juce::FileOutputStream stream (bundle);

        if (stream.failedToOpen())
            return "Could not create CobaltForge publish bundle.";

        const auto isWritten = zip.writeToStream (stream, nullptr, shouldStop);
        stream.flush();
        return isWritten && stream.getStatus().wasOk() ? "" : "Could not write CobaltForge publish bundle.";
    }
}

bool publishExportToCobaltForge (const ExportContext& context, CobaltForgeSettings settings, juce::String& report,
                                 const std::function<bool()>& shouldStop)
{
    settings.normalise();

    if (! settings.publishOnExport)
    {
        report = "CobaltForge publish-on-export is disabled.";
        return true;
    }

    if (settings.apiKey.isEmpty())
    {
        report = "CobaltForge publish skipped because no developer API key is configured.";
        return false;
    }

    const auto bundle = chooseBundleFile (context);
    const juce::ScopeGuard removeBundle { [&bundle] { bundle.deleteFile(); } };
    juce::String manifest;
    report = createCobaltForgePublishBundle (context, settings, bundle, manifest, shouldStop);

    if (report.isNotEmpty())
        return false;

    const auto outcome = DeveloperApi (settings, shouldStop).publish (bundle, manifest);
    report = outcome.message;
    return outcome.succeeded;
}
