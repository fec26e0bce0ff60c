#include "export/bundle/BundleResources.h"

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "plugin/identity/BundleFileNames.h"
#include "plugin/identity/PluginIdentity.h"
#include "services/FileReplacement.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

namespace
{

bool writeText (const juce::File& file, const juce::String& text)
{
    return replaceFile (file, [&] (auto& stream)
    {
        const auto withLineEnds = text.replace ("\n", "\r\n");
        return stream.write (withLineEnds.toRawUTF8(), withLineEnds.getNumBytesAsUTF8());
    });
}

void copyInto (const juce::File& folder, const juce::File& source)
{
    if (source.existsAsFile() && folder.createDirectory().wasOk())
        source.copyFileTo (folder.getChildFile (source.getFileName()));
}

void copyPictures (const juce::ValueTree& node, const juce::File& folder)
{
    for (const auto& property : getAllImageProperties())
        if (const auto path = node[property.path].toString(); path.isNotEmpty())
            copyInto (folder, FileUtil::resolveAssetFile (path));

    for (const auto& child : node)
        copyPictures (child, folder);
}

void copySamples (const juce::ValueTree& node, const juce::File& folder)
{
    copyInto (folder, FileUtil::getFile (node[IDs::sampleFilePath].toString()));

    for (const auto& child : node)
        copySamples (child, folder);
}

} // namespace

juce::String escapeJsonString (const juce::String& text)
{
    juce::String result;

    for (auto rest = text.getCharPointer(); ! rest.isEmpty();)
    {
        switch (const auto character = rest.getAndAdvance())
        {
            case '"':   result << "\\\""; break;
            case '\\':  result << "\\\\"; break;
            case '\b':  result << "\\b"; break;
            case '\t':  result << "\\t"; break;
            case '\n':  result << "\\n"; break;
            case '\f':  result << "\\f"; break;
            case '\r':  result << "\\r"; break;

            default:
                if (character >= ' ' && character != 127)
                    result << juce::String::charToString (character);
        }
    }

    return result;
}

juce::String createExportMetadata (const ExportContext& context)
{
    juce::String text;
    text << "{\n"
         << "  \"pluginName\": \"" << escapeJsonString (context.pluginName) << "\",\n"
         << "  \"companyName\": \"" << escapeJsonString (context.companyName) << "\",\n"
         << "  \"pluginType\": \"" << (context.pluginType == PluginType::effect ? "fx" : "instrument") << "\"\n"
         << "}\n";
    return text;
}

juce::String createPrebuiltModuleInfo (const juce::String& exportMetadata, PluginType type)
{
    const auto identity = readPluginIdentity (exportMetadata.toStdString());
    const auto name = escapeJsonString (juce::String::fromUTF8 (identity.name.c_str()));
    const auto vendor = escapeJsonString (juce::String::fromUTF8 (identity.vendor.c_str()));
    const auto isEffect = type == PluginType::effect;

    const auto createClass = [&] (const std::string& id, const char* category)
    {
        juce::String text;
        text << "    {\n"
             << "      \"CID\": \"" << id << "\",\n"
             << "      \"Category\": \"" << category << "\",\n"
             << "      \"Name\": \"" << name << "\",\n"
             << "      \"Vendor\": \"" << vendor << "\",\n"
             << "      \"Version\": \"" VANTREL_VERSION "\",\n"
             << "      \"SDKVersion\": \"VST 3.8.0\",\n"
             << "      \"Sub Categories\": " << (isEffect ? "[\"Fx\"]" : "[\"Instrument\", \"Synth\"]") << ",\n"
             << "      \"Class Flags\": " << (isEffect ? 0 : 2) << ",\n"
             << "      \"Cardinality\": 2147483647,\n"
             << "      \"Snapshots\": []\n"
             << "    }";
        return text;
    };

    juce::String text;
    text << "{\n"
         << "  \"Name\": \"" << name << "\",\n"
         << "  \"Version\": \"" VANTREL_VERSION "\",\n"
         << "  \"Factory Info\": {\n"
         << "    \"Vendor\": \"" << vendor << "\",\n"
         << "    \"URL\": \"\",\n"
         << "    \"E-Mail\": \"\",\n"
         << "    \"Flags\": { \"Unicode\": true, \"Classes Discardable\": false, \"Component Non Discardable\": false }\n"
         << "  },\n"
         << "  \"Classes\": [\n"
         << createClass (identity.getProcessorId(), "Audio Module Class") << ",\n"
         << createClass (identity.getControllerId(), "Component Controller Class") << "\n"
         << "  ]\n"
         << "}\n";
    return text;
}

bool preparePrebuiltPluginResources (const ExportContext& context, const juce::File& bundle, juce::String& errorText)
{
    const auto resources = bundle.getChildFile ("Contents/Resources");
    const auto check = [&] (bool isDone, const juce::String& error)
    {
        if (! isDone)
            errorText = error;

        return isDone;
    };

    const auto metadata = createExportMetadata (context);

    if (! check (resources.createDirectory().wasOk(), "Could not create plugin resources folder: " + resources.getFullPathName())
         || ! check (writeText (resources.getChildFile (BundleFileNames::metadata), metadata), "Could not write ExportMetadata.json")
         || ! check (writeText (resources.getChildFile ("moduleinfo.json"), createPrebuiltModuleInfo (metadata, context.pluginType)),
                     "Could not write exported VST3 moduleinfo.json."))
        return false;

    resources.getChildFile ("Samples").createDirectory();

    const auto& project = context.projectState;
    const auto gui = project.getChildWithName (IDs::GUI);
    const auto instrument = project.getChildWithName (IDs::INSTRUMENT);

    const auto write = [&] (const juce::ValueTree& tree, const char* fileName, const char* error)
    {
        return ! tree.isValid() || check (saveValueTree (tree, resources.getChildFile (fileName)), error);
    };

    if (! write (project, BundleFileNames::pluginState, "Failed to write plugin state")
         || ! write (gui, BundleFileNames::guiState, "Failed to write GUI state")
         || ! write (instrument, BundleFileNames::instrumentState, "Failed to write instrument state"))
        return false;

    copyPictures (gui, resources.getChildFile ("Assets"));
    copySamples (project, resources.getChildFile ("Samples"));
    return true;
}
