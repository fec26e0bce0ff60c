#pragma once

#include "app/dock/AppTopBar.h"
#include "app/dock/AssetBrowser.h"
#include "app/dock/RightDockPanel.h"
#include "app/pages/AppNavigation.h"
#include "app/pages/LeftPanelResizeBar.h"
#include "app/pages/SettingsPanel.h"
#include "designer/GUIDesigner.h"
#include "designer/inspector/UIEditor.h"
#include "designer/layers/LayerManager.h"
#include "designer/tools/arranging/AlignmentToolbar.h"
#include "designer/tools/assets/GuiAssetsBrowser.h"
#include "designer/tools/templates/TemplateDrawer.h"
#include "editors/effects/palette/FXAssetPanel.h"
#include "editors/synth/SynthEditor.h"
#include "export/playground/Playground.h"
#include "library/browsers/expansions/ExpansionBrowser.h"
#include "mapping/MappingEditor.h"
#include "mapping/library/SampleBrowser.h"
#include "marketplace/Marketplace.h"
#include "marketplace/home/HomePage.h"

/** Every page, panel and bar of the window. Any of them may be missing while the window is being made. */
struct Pages
{
    // As long as the window
    std::unique_ptr<juce::MenuBarComponent> menuBar; // macOS shows the menus itself
    std::unique_ptr<AppTopBar> topBar;
    std::unique_ptr<AppNavigation> navigation;
    std::unique_ptr<AssetBrowser> assetBrowser;
    LeftPanelResizeBar leftPanelResizeBar;
    juce::TextButton showAssetBrowserButton { "Show" }, showPropertiesButton { "Props" }; // bring back what the user has hidden
    juce::Label pageTitle;
    std::unique_ptr<GuiAssetsBrowser> guiAssetsBrowser;
    std::unique_ptr<SampleBrowser> sampleBrowser;
    std::unique_ptr<FXAssetPanel> fxAssetPanel;
    std::unique_ptr<AlignmentToolbar> alignmentToolbar;
    std::unique_ptr<TemplateDrawer> templateDrawer;
    std::unique_ptr<SettingsPanel> settingsPanel;
    std::unique_ptr<Playground> playground;
    std::unique_ptr<Marketplace> marketplace;
    std::unique_ptr<ExpansionBrowser> expansionBrowser;

    // Made anew with each project. Each may use those above it, so the last one goes first.
    std::unique_ptr<GUIDesigner> guiDesigner;
    std::unique_ptr<UIEditor> uiEditor;             // the designer's inspector, in the dock
    std::unique_ptr<PresetManager> presetManager;   // and its preset bar
    std::unique_ptr<MappingEditor> mappingEditor;
    std::unique_ptr<SynthEditor> synthEditor;
    std::unique_ptr<HomePage> homePage;
    std::unique_ptr<RightDockPanel> rightDockPanel;
    std::unique_ptr<LayerManager> layerManager;
};
