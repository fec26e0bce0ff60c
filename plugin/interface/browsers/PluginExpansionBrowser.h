#pragma once

#include "library/expansions/ExpansionManager.h"
#include "plugin/interface/browsers/PluginExpansionCard.h"
#include "plugin/interface/browsers/PluginPresetList.h"
#include "widgets/dialogs/FileDialog.h"

class ExportedPluginProcessor;

/** The packs that are installed for this plug-in: to load one, play its presets, and install more. */
class PluginExpansionBrowser final : public juce::Component,
                                     private ExpansionManager::Listener,
                                     private juce::ChangeListener,
                                     private juce::Timer
{
public:
    explicit PluginExpansionBrowser (ExportedPluginProcessor&);
    ~PluginExpansionBrowser() override;

    /** Loads that pack, and its first preset. */
    void selectCard (int index);

    void rebuildCards();

    /** Looks for packs anew; loads nothing. */
    void performRefresh();

    /** Asks for a file, and installs that while the window answers. */
    void installExpansionPackage();
    void installPackage (const juce::File&);

    std::function<void()> onExpansionSelected;  // the plug-in has loaded it, or has its own presets and look again
    std::function<void()> onExpansionsChanged;  // whatever lists them is out of date
    std::function<void()> onClosedByClick;

    void paint (juce::Graphics&) override;
    void resized() override;
    void visibilityChanged() override;

private:
    struct CardColumn final : juce::Component
    {
        void mouseDown (const juce::MouseEvent& event) override    { onPressed (event.y); }
        std::function<void (int y)> onPressed; // where no card is
    };

    juce::String getShopAddress() const;
    void requestRefresh();
    void showSelection (int index);
    void showPreset();
    void showInstallation();
    void installationFinished (bool isInstalled);
    juce::Array<juce::File> listFiles() const;

    void expansionListChanged() override;
    void expansionLoaded (int index) override    { showSelection (index); }
    void changeListenerCallback (juce::ChangeBroadcaster*) override;
    void timerCallback() override;

    ExportedPluginProcessor& processor;
    ExpansionManager& manager;

    juce::Label title { {}, "Expansion Browser" };
    juce::TextButton refreshButton { "Refresh" }, closeButton { "X" }, openFolderButton { "Open Folder" },
                     installButton { "Install Pack" }, shopButton { "Shop" };
    CardColumn cardContainer;
    juce::OwnedArray<PluginExpansionCard> cards;
    juce::Viewport viewport;
    PluginPresetList presetList;
    FileDialog chooser;
    AlertBox alertBox;

    int selectedIndex = -1;
    juce::Array<juce::File> listedFiles;
    juce::int64 revisionBeforeInstalling = -1; // of the sound
    bool refreshPending = false, rebuildPending = false, listChangeSuppressed = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (PluginExpansionBrowser)
};
