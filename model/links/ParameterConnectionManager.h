#pragma once

#include <juce_data_structures/juce_data_structures.h>

/** What a control is linked to. All texts are empty when there is no such link. */
struct ConnectionRecord
{
    juce::String guiComponentID, parameterID, layerID, moduleInstanceID;
    bool isActive = false;
};

/** Makes the links between controls and parameters, and remembers those of this session. Not undoable. Message thread. */
class ParameterConnectionManager final : private juce::ValueTree::Listener
{
public:
    ParameterConnectionManager();
    ~ParameterConnectionManager() override;

    /** Links a control to a parameter of the preset, in place of what it was linked to. Returns the link id. */
    juce::String createConnection (const juce::String& componentID, const juce::String& parameterID);

    /** The same for a parameter of a synthesiser module; an empty module id means the whole layer. */
    juce::String createLayerConnection (int layerIndex, const juce::String& parameterID, const juce::String& moduleID,
                                        const juce::String& componentID);

    void removeConnectionsForGUIComponent (const juce::String& componentID);

    /** Of a layer connection, also of one from an earlier session: the id itself says what is linked. */
    ConnectionRecord getConnectionByID (const juce::String& connectionID) const;

    /** 2 for "layer_2_..." and for "2"; 0 when there is no number. */
    static int parseLayerIndex (const juce::String& text);

    std::function<void()> onConnectionsChanged;

private:
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;

    juce::ValueTree connectionsTree;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ParameterConnectionManager)
};
