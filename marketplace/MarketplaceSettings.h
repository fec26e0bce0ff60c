/*
 * Declares a settings tab whose values exist twice: in the widgets that the user edits, and in
 * settings, which is saved and copied into requests. Each edit carries the widgets' values over to
 * settings. The loaded products are held beside them, in memory only.
 */
#pragma once

#include "marketplace/service/DeveloperApi.h"
#include "services/BackgroundJobs.h"

/** The marketplace's tab on the settings page, shown in a viewport. Every change is saved at once. */
class MarketplaceSettings final : public juce::Component
{
public:
    MarketplaceSettings();

    void resized() override;

private:
    struct Field
    {
        juce::Label label;
        juce::TextEditor editor;
    };

    /* Indexes both fields and the table behind them, so the order must match that table. numFields
       has to stay last, as it gives the array its size. */
    enum FieldIndex { apiKey, apiBaseUrl, connectionTest, productsApi, publishApi, pluginId, productId, numFields };

    void createFields();
    void createButtons();
    void loadCobaltForgeSettings();
    void saveCobaltForgeSettings();

    /** Saves, and says that a request runs; false when there is no key for one. */
    bool beginRequest (const juce::String& busyText);
    void endRequest (const DeveloperApi::Outcome&);
    void showStatus (const juce::String&, juce::Colour);
    void showOutcome (const DeveloperApi::Outcome&);

    void testCobaltForgeConnection();
    void fetchCobaltForgeProducts();
    void showProducts (const DeveloperApi::Products&);
    const CobaltForgeProductSummary* getSelectedProduct() const;
    void applySelectedCobaltForgeProductToFields();
    void openSelectedCobaltForgeProduct() const;
    void updateSelectedCobaltForgeProductStatus (const juce::String& status);

    CobaltForgeSettings settings;
    /* In the order of productBox, whose item ids are one higher than the index here. */
    std::vector<CobaltForgeProductSummary> products;

    juce::Label title, description, shortcutsHeading, statusLine, sellerHeading, productLine, productHeading;
    std::array<juce::TextButton, 8> links;
    std::array<Field, numFields> fields;
    juce::TextButton testButton { "Test Connection" }, loadButton { "Load Products" },
                     openButton { "Open" }, publishButton { "Publish" }, draftButton { "Draft" };
    juce::ComboBox productBox;
    juce::ToggleButton publishToggle { "Publish exported plugin package to CobaltForge after successful export" },
                       downloadToggle { "Auto-download samples" }, cacheToggle { "Cache preview files" };

    /* Declared last and so destroyed first, while the widgets and settings that the callbacks
       reach through this still exist. */
    BackgroundJobs jobs;
};
