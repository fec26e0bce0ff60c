#include "model/links/ParameterConnectionManager.h"

#include "model/IDs.h"
#include "model/links/ModuleLink.h"

ParameterConnectionManager::ParameterConnectionManager() : connectionsTree (IDs::ParameterConnections)
{
    connectionsTree.addListener (this);
}

ParameterConnectionManager::~ParameterConnectionManager()
{
    connectionsTree.removeListener (this);
}

juce::String ParameterConnectionManager::createConnection (const juce::String& componentID, const juce::String& parameterID)
{
    removeConnectionsForGUIComponent (componentID);
    connectionsTree.appendChild ({ IDs::Connection, { { IDs::guiComponentID, componentID },
                                                      { IDs::parameterID, parameterID },
                                                      { IDs::connectionActive, true } } }, nullptr);
    return parameterID;
}

juce::String ParameterConnectionManager::createLayerConnection (int layerIndex, const juce::String& parameterID,
                                                                const juce::String& moduleID,
                                                                const juce::String& componentID)
{
    const auto id = "layer_" + juce::String (layerIndex) + "_" + (moduleID.isEmpty() ? "global" : moduleID) + "_" + parameterID
                      + (componentID.isEmpty() ? juce::String() : "|" + componentID);

    removeConnectionsForGUIComponent (componentID);
    connectionsTree.appendChild ({ IDs::Connection, { { IDs::guiComponentID, componentID },
                                                      { IDs::parameterID, parameterID },
                                                      { IDs::layerIndex, layerIndex },
                                                      { IDs::layerID, juce::String (layerIndex) },
                                                      { IDs::moduleInstanceID, moduleID },
                                                      { IDs::connectionID, id },
                                                      { IDs::connectionActive, true } } }, nullptr);
    return id;
}

void ParameterConnectionManager::removeConnectionsForGUIComponent (const juce::String& componentID)
{
    if (componentID.isEmpty())
        return;

    for (int i = connectionsTree.getNumChildren(); --i >= 0;)
        if (connectionsTree.getChild (i)[IDs::guiComponentID].toString() == componentID)
            connectionsTree.removeChild (i, nullptr);
}

ConnectionRecord ParameterConnectionManager::getConnectionByID (const juce::String& connectionID) const
{
    for (const auto& connection : connectionsTree)
        if (connection.hasProperty (IDs::connectionID) && connection[IDs::connectionID].toString() == connectionID
            && connection[IDs::connectionActive])
            return { connection[IDs::guiComponentID].toString(), connection[IDs::parameterID].toString(),
                     connection[IDs::layerID].toString(), connection[IDs::moduleInstanceID].toString(), true };

    const auto link = ModuleLink::parse (connectionID);

    if (link.parameter.isEmpty())
        return {};

    const auto componentID = connectionID.fromFirstOccurrenceOf ("|", false, false).upToFirstOccurrenceOf ("#", false, false);
    return { componentID, link.parameter, juce::String (link.layerIndex), link.moduleId, true };
}

int ParameterConnectionManager::parseLayerIndex (const juce::String& text)
{
    return (text.startsWith ("layer_") ? text.substring (6) : text).getIntValue();
}

void ParameterConnectionManager::valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier& property)
{
    if ((property == IDs::connectionActive || property == IDs::parameterID) && onConnectionsChanged != nullptr)
        onConnectionsChanged();
}
