#include "mapping/import/SampleImport.h"

#include "mapping/import/RootNoteDetector.h"
#include "model/IDs.h"
#include "model/instrument/PresetParameters.h"
#include "services/RUndoManager.h"
#include "services/SoundFiles.h"
#include "widgets/rows/UndoStep.h"

#include <bitset>

namespace
{
    /** Hands out the roots of one batch, so that files share a key only when their names ask for it. */
    class FreeKeys
    {
    public:
        FreeKeys (const LayerParameters& layer, int firstInEmptyLayer)
        {
            auto highest = -1;

            for (int i = 0; i < layer.getNumSamples(); ++i)
            {
                const auto root = juce::jlimit (0, numKeys - 1, layer.getSampleParameters (i)->getRootNote());
                taken.set ((size_t) root);
                highest = juce::jmax (highest, root);
            }

            cursor = highest >= 0 ? highest + 1 : firstInEmptyLayer;
        }

        int take (RootNoteDetector::Root root)
        {
            const auto key = root.isCertain ? root.note : findFree (root.note >= 0 ? root.note : cursor);
            taken.set ((size_t) key);
            cursor = key + 1;
            return key;
        }

    private:
        static constexpr int numKeys = 128;

        int findFree (int start) const
        {
            for (int key = start; key < start + numKeys; ++key)
                if (! taken[(size_t) (key % numKeys)])
                    return key % numKeys;

            return start % numKeys;
        }

        std::bitset<numKeys> taken;
        int cursor;
    };

    bool hasSamples (const PresetParameters& preset)
    {
        const auto layers = preset.getAllLayerParameters();
        return std::any_of (layers.begin(), layers.end(), [] (const auto* layer) { return layer->getNumSamples() > 0; });
    }
}

juce::Array<juce::File> SampleImport::importFiles (const juce::Array<juce::File>& files, PresetParameters& preset,
                                                   LayerParameters& layer)
{
    RootNoteDetector detector;
    FreeKeys keys (layer, lastAssignedRoot);
    std::vector<std::pair<juce::File, int>> rootedFiles;
    juce::Array<juce::File> unreadable;
    auto layerKeys = layer.getKeyRange();

    for (const auto& file : files)
    {
        if (const auto reader = file.existsAsFile() ? openSound (file) : nullptr)
        {
            lastAssignedRoot = keys.take (detector.detectRootNoteForFile (file, *reader));
            rootedFiles.emplace_back (file, lastAssignedRoot);
            layerKeys = layerKeys.getUnionWith (lastAssignedRoot);
        }
        else if (! file.isDirectory())
        {
            unreadable.add (file);
        }
    }

    if (rootedFiles.empty())
        return unreadable;

    const UndoStep step ("Import Samples");

    if (! hasSamples (preset) && preset.getValues().isOn (Index::synthEnabled))
        preset.getPresetState().setProperty (IDs::synthEnabled, false, RUndoManager::get());

    if (layerKeys != layer.getKeyRange())
        layer.setKeyRange (layerKeys);

    for (const auto& [file, root] : rootedFiles)
        layer.addSample (file, root, root, root, 0, 127);

    return unreadable;
}

juce::String SampleImport::describeUnreadable (const juce::Array<juce::File>& files)
{
    constexpr int mostNames = 20; // the box has to fit on the screen
    juce::StringArray lines (files.size() == 1 ? "This file could not be read as audio:\n"
                                               : "These files could not be read as audio:\n");

    for (int i = 0; i < juce::jmin (mostNames, files.size()); ++i)
        lines.add (files[i].getFileName());

    if (files.size() > mostNames)
        lines.add ("and " + juce::String (files.size() - mostNames) + " more");

    return lines.joinIntoString ("\n");
}
