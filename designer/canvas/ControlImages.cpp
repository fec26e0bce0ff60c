#include "designer/canvas/ControlImages.h"
#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "services/RUndoManager.h"
#include "services/XmlNames.h"

namespace
{
    /** The IMAGES entries that a control names. */
    juce::StringArray getImageNames (const juce::ValueTree& node)
    {
        juce::StringArray names;

        if (const auto* kind = findControlKind (node))
            for (const auto& image : kind->images)
                names.add (removeInValidXMLCharacters (node[image.name].toString()));

        names.removeEmptyStrings();
        return names;
    }

    bool followsReplacement (ControlType type)
    {
        return type == ControlType::knob || type == ControlType::fader || type == ControlType::button
            || type == ControlType::staticImage || type == ControlType::drumPad;
    }

    void replaceBelow (juce::ValueTree node, const juce::String& oldName, const juce::String& newName, const juce::String& newPath)
    {
        auto* undoManager = RUndoManager::get();

        if (const auto* kind = findControlKind (node); kind != nullptr && followsReplacement (kind->type))
        {
            for (const auto& image : kind->images)
            {
                if (node[image.name] == oldName)
                {
                    node.setProperty (image.name, newName, undoManager);
                    node.setProperty (image.path, newPath, undoManager);
                }
            }
        }

        if (node[IDs::assetName] == oldName)
            node.setProperty (IDs::assetName, newPath, undoManager);

        for (const auto& child : node)
            replaceBelow (child, oldName, newName, newPath);
    }
}

void ControlImages::dropUnused (const std::vector<juce::ValueTree>& removedNodes)
{
    auto images = guiState.getChildWithName (IDs::IMAGES);
    std::set<juce::String> unused;

    for (const auto& node : removedNodes)
        for (const auto& name : getImageNames (node))
            if (images.getChildWithName (name).isValid())
                unused.insert (name);

    unused.erase (removeInValidXMLCharacters (guiState[IDs::bgImageName].toString()));

    for (int i = 0; i < guiState.getNumChildren() && ! unused.empty(); ++i)
        for (const auto& name : getImageNames (guiState.getChild (i)))
            unused.erase (name);

    for (const auto& name : unused)
    {
        dropped[name] = images.getChildWithName (name);
        images.removeChild (dropped[name], nullptr);
    }
}

void ControlImages::restore (const juce::ValueTree& returnedNode)
{
    for (const auto& name : getImageNames (returnedNode))
    {
        const auto found = dropped.find (name);

        if (found == dropped.end())
            continue;

        if (auto images = guiState.getOrCreateChildWithName (IDs::IMAGES, nullptr); ! images.getChildWithName (name).isValid())
            images.appendChild (found->second, nullptr);

        dropped.erase (found);
    }
}

void ControlImages::replaceEverywhere (const juce::String& oldName, const juce::String& newPath)
{
    if (oldName.isEmpty() || newPath.isEmpty())
        return;

    RUndoManager::newTransaction ("Global Asset Replacement: " + oldName);
    replaceBelow (guiState, oldName, getStoredImageName (juce::File (newPath).getFileNameWithoutExtension()), newPath);
}
