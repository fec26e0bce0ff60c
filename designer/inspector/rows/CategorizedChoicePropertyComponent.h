#pragma once

#include "widgets/rows/PropertyRow.h"

class ParameterConnectionManager;

namespace ConnectInfo
{
    struct ModuleInfo
    {
        juce::String moduleType, label, moduleId; // "OSC", "OSC 1", "OSC_1"
    };

    struct LayerInfo
    {
        juce::String name;
        int layerIndex = 0;
        std::vector<ModuleInfo> modules;
    };
}

/** What a control is linked to, chosen from a menu of the instrument's parameters. Stores the link id. */
class CategorizedChoicePropertyComponent final : public PropertyRow
{
public:
    static constexpr int anyKind = -1;

    /** Offers the parameters of one ParameterKind, or of any. */
    CategorizedChoicePropertyComponent (const Target&, int kindToOffer);

    /** With these two set, a pick is also recorded as a connection. */
    ParameterConnectionManager* connectionManager = nullptr;
    juce::String componentID;

    /** The parameters of their modules are offered too; picking one takes a connection manager. */
    std::vector<ConnectInfo::LayerInfo> layers;

    juce::PopupMenu createMenu();
    juce::String getButtonText() const;

    void refresh() override    { linkButton.setButtonText (getButtonText()); }

private:
    void showPopup();
    void addParameterSubMenu (juce::PopupMenu& parent, const juce::String& title, const std::vector<int>& indices);
    void addLayers (juce::PopupMenu&);
    void addItem (juce::PopupMenu&, const juce::String& text, bool isTicked, std::function<void()> picked);
    void link (const juce::String& linkID);

    const int typeFilter;
    juce::TextButton linkButton;
};
