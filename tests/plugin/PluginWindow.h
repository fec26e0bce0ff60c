#pragma once

#include "library/presets/PresetIndex.h"
#include "model/IDs.h"
#include "plugin/BundleFiles.h"
#include "plugin/interface/PluginEditor.h"
#include "tests/support/Messages.h"

inline juce::Array<juce::File> findUserPresetFiles()    { return PresetIndex::scan (getExportPresetRootFolder()).presetFiles; }

/** A plug-in and its open window. */
struct PluginWindow
{
    /** The children of an interface, 1000 by 492. */
    explicit PluginWindow (std::initializer_list<juce::ValueTree> controls)
        : PluginWindow (juce::ValueTree (IDs::GUI, { { IDs::guiW, 1000 }, { IDs::guiH, 492 }, { IDs::bgColor, "ff203040" } }, controls)) {}

    explicit PluginWindow (const juce::ValueTree& gui)
    {
        plugin.guiStateTree = gui;
        open();
    }

    void open()
    {
        editor.reset();
        editor = std::make_unique<ExportedPluginEditor> (plugin);
        runMessagesUntil ([this] { return ! getRenderer().isWaitingForPictures(); });
    }

    GUIRenderer& getRenderer()    { return editor->renderer; }

    /** Null when the plug-in has made none of that type for the node. */
    template <typename Type = juce::Component>
    Type* find (const juce::ValueTree& node)
    {
        for (const auto& control : getRenderer().getControls())
            if (control.node == node)
                return dynamic_cast<Type*> (control.component.get());

        return nullptr;
    }

    ExportedPluginProcessor plugin;
    std::unique_ptr<ExportedPluginEditor> editor;
};
