#pragma once

#include "app/dock/AppTopBar.h"
#include "app/dock/AssetBrowser.h"
#include "app/dock/RightDockPanel.h"
#include "app/pages/AlignmentToolbar.h"
#include "app/pages/AppNavigation.h"
#include "app/pages/ExpansionBrowser.h"
#include "app/pages/FXAssetPanel.h"
#include "app/pages/FXEditor.h"
#include "app/pages/GuiAssetsBrowser.h"
#include "app/pages/HomePage.h"
#include "app/pages/LeftPanelResizeBar.h"
#include "app/pages/MappingEditor.h"
#include "app/pages/Marketplace.h"
#include "app/pages/Playground.h"
#include "app/pages/SampleBrowser.h"
#include "app/pages/SettingsPanel.h"
#include "app/pages/SynthEditor.h"
#include "app/pages/TemplateDrawer.h"
#include "app/pages/UIEditor.h"
#include "designer/GUIDesigner.h"
#include "designer/layers/LayerManager.h"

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
    std::unique_ptr<FXEditor> fxEditor;
    std::unique_ptr<SynthEditor> synthEditor;
    std::unique_ptr<HomePage> homePage;
    std::unique_ptr<RightDockPanel> rightDockPanel;
    std::unique_ptr<LayerManager> layerManager;
};
