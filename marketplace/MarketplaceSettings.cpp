/*
 * Builds and runs the settings tab for a CobaltForge seller account. One table gives the link
 * buttons their text, path and width; another ties each text field to a member of
 * CobaltForgeSettings, so that loading and saving are plain loops. Edits go from the editors into
 * settings and are saved at once. Requests work on a copy of settings, and their results come back
 * through endRequest, showProducts or showOutcome. A chosen product flows the other way: its ids
 * are written into the fields and saved. beginRequest and endRequest belong together, as the first
 * disables two buttons that the second enables again.
 */
#include "marketplace/MarketplaceSettings.h"

#include "services/XmlText.h"
#include "services/web/WebAddress.h"
#include "widgets/themes/Palette.h"

namespace
{
    const juce::Colour successColour (0xff7bd88f), failureColour (0xffff6b6b);
    constexpr auto productHint = "Load your products to open, publish or unpublish one.";

    struct Link { const char* text; const char* path; int width; };

    // The order counts: createButtons pairs entry i with links[i], and resized picks the buttons
    // by index, 0 to 3, 4 to 6 and 7 for its three rows. A new entry also needs room in the links
    // array and a place in one of those rows.
    constexpr Link linkTable[] = { { "Login", "/login", 92 },
                                   { "Register", "/register", 102 },
                                   { "Account", "/Library", 140 },
                                   { "My Products", "/SellerDashboard", 146 },
                                   { "Buy Samples", "/Marketplace?type=samples", 136 },
                                   { "One Shots", "/Marketplace?type=samples&search=one-shots", 120 },
                                   { "Vantrel Expansions", "/Marketplace?type=expansions&vantrel=1", 164 },
                                   { "Open Seller Dashboard", "/SellerDashboard", 180 } };

    /** Without a hint of its own a field shows its default. */
    struct FieldInfo { const char* label; juce::String CobaltForgeSettings::* value; const char* hint = nullptr; };

    // The rows follow the order of FieldIndex, because fields are reached both by loop index and
    // by enumerator. Each holds a pointer to a member, so settings.*value reads or writes that
    // setting.
    constexpr FieldInfo fieldTable[] = { { "API Key", &CobaltForgeSettings::apiKey, "cf_live_..." },
                                         { "API Base URL", &CobaltForgeSettings::apiBaseUrl },
                                         { "Connection Test", &CobaltForgeSettings::connectionTestEndpoint },
                                         { "Products API", &CobaltForgeSettings::productsEndpoint },
                                         { "Publish API", &CobaltForgeSettings::publishEndpoint },
                                         { "Plugin ID", &CobaltForgeSettings::pluginId, "CobaltForge plugin id" },
                                         { "Product ID", &CobaltForgeSettings::productId, "CobaltForge product id" } };

    void addLabel (juce::Component& parent, juce::Label& label, const juce::String& text,
                   const juce::FontOptions& font = { 13.0f, juce::Font::bold }, juce::Colour colour = DarkColors::textSecondary)
    {
        label.setText (text, juce::dontSendNotification);
        label.setFont (font);
        label.setColour (juce::Label::textColourId, colour);
        parent.addAndMakeVisible (label);
    }
}

MarketplaceSettings::MarketplaceSettings()
{
    juce::String about ("Connects Vantrel to your CobaltForge seller account, so that exported plug-ins can be published there.");

    if (! CredentialStore::outlastsProgram)
        about << "\nOn this system the API key is not kept: enter it again after each start of Vantrel.";

    addLabel (*this, title, "CobaltForge Integration", { 18.0f, juce::Font::bold }, DarkColors::accent);
    addLabel (*this, description, about, juce::FontOptions (13.0f));
    addLabel (*this, shortcutsHeading, "Account, products, and marketplace shortcuts");
    addLabel (*this, statusLine, "Not tested", juce::FontOptions (12.0f), DarkColors::textMuted);
    addLabel (*this, sellerHeading, "Seller dashboard");
    addLabel (*this, productHeading, "Your Vantrel products");
    addLabel (*this, productLine, {}, juce::FontOptions (12.0f), juce::Colour (0xffaaaaaa));
    createFields();
    createButtons();

    productBox.setTextWhenNothingSelected ("Load or select a Vantrel-created product");
    productBox.setTextWhenNoChoicesAvailable ("No Vantrel products loaded");
    productBox.setColour (juce::ComboBox::textColourId, DarkColors::textSecondary);
    productBox.setColour (juce::ComboBox::outlineColourId, DarkColors::border);
    productBox.onChange = [this] { applySelectedCobaltForgeProductToFields(); };
    addAndMakeVisible (productBox);

    loadCobaltForgeSettings();
    // No products are loaded at this point, so this shows the hint and disables Open, Publish and
    // Draft.
    applySelectedCobaltForgeProductToFields();
}

void MarketplaceSettings::createFields()
{
    using Settings = CobaltForgeSettings;
    // Stops the build when the table and the enum drift apart. Beside the count it checks the
    // three fields that the code reaches by name; a swap among the others would pass unnoticed.
    static_assert (std::size (fieldTable) == numFields && fieldTable[apiKey].value == &Settings::apiKey
                   && fieldTable[pluginId].value == &Settings::pluginId && fieldTable[productId].value == &Settings::productId);

    const Settings defaults;

    for (size_t i = 0; i < fields.size(); ++i)
    {
        const auto& info = fieldTable[i];
        auto& editor = fields[i].editor;
        addLabel (*this, fields[i].label, info.label);
        editor.setName (info.label);
        editor.setInputRestrictions (longestTypedText);
        // The hint is only drawn while the field is empty. It is not the field's text:
        // saveCobaltForgeSettings then takes over an empty string, not the default shown here.
        editor.setTextToShowWhenEmpty (info.hint != nullptr ? juce::String (info.hint) : defaults.*info.value, juce::Colour (0xff777777));
        editor.setColour (juce::TextEditor::textColourId, DarkColors::textSecondary);
        editor.setColour (juce::TextEditor::outlineColourId, DarkColors::border);
        editor.onTextChange = [this] { saveCobaltForgeSettings(); };
        addAndMakeVisible (editor);
    }

    // Masks the key on the screen only; getText still returns the real characters, which saving
    // depends on.
    fields[apiKey].editor.setPasswordCharacter (0x2022);

    for (auto* toggle : { &publishToggle, &downloadToggle, &cacheToggle })
    {
        toggle->setColour (juce::ToggleButton::tickColourId, DarkColors::accent);
        toggle->onClick = [this] { saveCobaltForgeSettings(); };
        addAndMakeVisible (toggle);
    }
}

void MarketplaceSettings::createButtons()
{
    const auto add = [this] (juce::TextButton& button, std::function<void()> onClick)
    {
        button.setColour (juce::TextButton::buttonOnColourId, DarkColors::accent.withAlpha (0.24f));
        button.setColour (juce::TextButton::textColourOffId, DarkColors::textSecondary);
        button.onClick = std::move (onClick);
        addAndMakeVisible (button);
    };

    for (size_t i = 0; i < links.size(); ++i)
    {
        links[i].setButtonText (linkTable[i].text);
        // Capturing the index is enough, since linkTable is static; the address is put together at
        // the click.
        add (links[i], [i] { openWebAddress (juce::String (MarketplaceAddresses::webSite) + linkTable[i].path); });
    }

    add (testButton, [this] { testCobaltForgeConnection(); });
    add (loadButton, [this] { fetchCobaltForgeProducts(); });
    add (openButton, [this] { openSelectedCobaltForgeProduct(); });
    add (publishButton, [this] { updateSelectedCobaltForgeProductStatus ("published"); });
    add (draftButton, [this] { updateSelectedCobaltForgeProductStatus ("draft"); });
}

// Stacks the rows from the top, inside a margin of 20 pixels. With seven fields the heights and
// gaps add up to 702, so the component has to be 742 pixels high; in less than that the last rows
// shrink to nothing.
void MarketplaceSettings::resized()
{
    auto area = getLocalBounds().reduced (20);
    juce::Rectangle<int> row;

    // Leaves the new row in the shared variable as well, and place then takes its controls from
    // the left of it. Calls that ignore the result are made for that effect.
    const auto nextRow = [&] (int height, int spaceBelow = 0)
    {
        row = area.removeFromTop (height);
        area.removeFromTop (spaceBelow);
        return row;
    };

    const auto place = [&row] (juce::Component& child, int width)
    {
        // The gap of 8 goes with the control: one of 92 pixels uses up 100. When the row is nearly
        // used up, withWidth brings back the full width, so the control runs past the row's end
        // instead of shrinking.
        child.setBounds (row.removeFromLeft (width + 8).withWidth (width).reduced (0, 3));
    };

    const auto placeLinks = [&] (std::initializer_list<size_t> indices)
    {
        for (const auto i : indices)
            place (links[i], linkTable[i].width);
    };

    title.setBounds (nextRow (28));
    description.setBounds (nextRow (44));
    shortcutsHeading.setBounds (nextRow (24));
    nextRow (34, 6);
    placeLinks ({ 0, 1, 2, 3 });
    nextRow (34, 12);
    placeLinks ({ 4, 5, 6 });
    publishToggle.setBounds (nextRow (30, 8));

    for (auto& field : fields)
    {
        nextRow (30, 4);
        field.label.setBounds (row.removeFromLeft (150));
        field.editor.setBounds (row.reduced (0, 2));
    }

    nextRow (34, 14);
    place (testButton, 150);
    place (loadButton, 150);
    // Gets what the two buttons leave over, which is the row less 2 * 158 = 316 pixels.
    statusLine.setBounds (row);

    sellerHeading.setBounds (nextRow (24));
    nextRow (34, 8);
    placeLinks ({ 7 });
    productLine.setBounds (row);

    productHeading.setBounds (nextRow (24));
    nextRow (34, 6);
    // Half the row at most, to leave room for the three buttons, which take 128 + 100 + 100 = 328
    // pixels. In a row of 760 the box gets 380 and its gap 8, and 372 remain.
    place (productBox, std::min (row.getWidth() / 2, 430));
    place (openButton, 120);
    place (publishButton, 92);
    place (draftButton, 92);

    downloadToggle.setBounds (nextRow (30, 6));
    cacheToggle.setBounds (nextRow (30));
}

//==============================================================================
void MarketplaceSettings::loadCobaltForgeSettings()
{
    settings = CobaltForgeSettings::load();

    // The widgets are filled silently here and below, so that showing the stored values does not
    // count as an edit and save them again.
    for (size_t i = 0; i < fields.size(); ++i)
        fields[i].editor.setText (settings.*fieldTable[i].value, false);

    publishToggle.setToggleState (settings.publishOnExport, juce::dontSendNotification);
    downloadToggle.setToggleState (settings.autoDownloadSamples, juce::dontSendNotification);
    cacheToggle.setToggleState (settings.cachePreviews, juce::dontSendNotification);
}

void MarketplaceSettings::saveCobaltForgeSettings()
{
    // The title belongs to the old id, so it goes as soon as the id is edited, say from 42 to 421.
    // This must come before the loop, which overwrites the id compared here.
    if (fields[productId].editor.getText() != settings.productId)
        settings.productTitle.clear();

    for (size_t i = 0; i < fields.size(); ++i)
        settings.*fieldTable[i].value = fields[i].editor.getText();

    settings.publishOnExport = publishToggle.getToggleState();
    settings.autoDownloadSamples = downloadToggle.getToggleState();
    settings.cachePreviews = cacheToggle.getToggleState();
    settings.save();
}

//==============================================================================
void MarketplaceSettings::showStatus (const juce::String& text, juce::Colour colour)
{
    statusLine.setText (text, juce::dontSendNotification);
    statusLine.setColour (juce::Label::textColourId, colour);
}

void MarketplaceSettings::showOutcome (const DeveloperApi::Outcome& outcome)
{
    showStatus (outcome.message, outcome.succeeded ? successColour : failureColour);
}

bool MarketplaceSettings::beginRequest (const juce::String& busyText)
{
    saveCobaltForgeSettings();

    // Leaves before the buttons are disabled, because no request follows whose end would enable
    // them again. The edits have been saved by then all the same.
    if (settings.apiKey.trim().isEmpty())
    {
        showStatus ("Add API key first", failureColour);
        return false;
    }

    testButton.setEnabled (false);
    loadButton.setEnabled (false);
    showStatus (busyText, DarkColors::accent);
    return true;
}

void MarketplaceSettings::endRequest (const DeveloperApi::Outcome& outcome)
{
    testButton.setEnabled (true);
    loadButton.setEnabled (true);
    showOutcome (outcome);
}

void MarketplaceSettings::testCobaltForgeConnection()
{
    // The request holds its own copy of the settings, so typing while it runs does not change what
    // it works with.
    if (beginRequest ("Testing..."))
        jobs.start ("CobaltForge test", [copy = settings] (const auto& stop) { return DeveloperApi (copy, stop).testConnection(); },
                    [this] (const DeveloperApi::Outcome& outcome) { endRequest (outcome); });
}

void MarketplaceSettings::fetchCobaltForgeProducts()
{
    if (beginRequest ("Loading products..."))
        jobs.start ("CobaltForge products", [copy = settings] (const auto& stop) { return DeveloperApi (copy, stop).loadProducts(); },
                    [this] (const DeveloperApi::Products& loaded) { showProducts (loaded); });
}

// Takes the result of failed loads as well: the old list is replaced by whatever came with the
// outcome, and endRequest comes last to show the message and enable the buttons.
void MarketplaceSettings::showProducts (const DeveloperApi::Products& loaded)
{
    products = loaded.list;
    productBox.clear (juce::dontSendNotification);

    // The next export replaces the product with this id: only the user chooses it.
    const auto typedId = fields[productId].editor.getText().trim();
    // A ComboBox uses 0 for no selection, so the items count from 1. With products a, b and c and
    // the typed id b, this becomes 2. If an id occurs twice the last one wins, and without a match
    // it stays 0.
    auto selected = 0;

    for (int item = 1; const auto& product : products)
    {
        productBox.addItem (product.title + " (" + product.status + ")", item);
        selected = product.id == typedId ? item : selected;
        ++item;
    }

    // Silent, because onChange would apply the product too, and that is done below, after the
    // plugin id has been dealt with.
    productBox.setSelectedId (selected, juce::dontSendNotification);

    // True when products came but the typed id names none of them; the plugin id is then left
    // alone. If one does match, its own plugin id is written over the loaded one further down, so
    // loaded.pluginId stays in the field only when the list is empty.
    const auto isOtherProduct = selected == 0 && ! products.empty();

    if (auto& editor = fields[pluginId].editor; loaded.outcome.succeeded && ! isOtherProduct && editor.getText().trim().isEmpty())
    {
        editor.setText (loaded.pluginId, false);
        saveCobaltForgeSettings();
    }

    applySelectedCobaltForgeProductToFields();
    endRequest (loaded.outcome);
}

const CobaltForgeProductSummary* MarketplaceSettings::getSelectedProduct() const
{
    // Turns the item id back into an index: item 3 is products[2], and no selection gives -1,
    // which the range check turns into a null pointer. The pointer leads into products and is good
    // only until the list is replaced.
    const auto index = productBox.getSelectedId() - 1;
    return juce::isPositiveAndBelow (index, (int) products.size()) ? &products[(size_t) index] : nullptr;
}

void MarketplaceSettings::applySelectedCobaltForgeProductToFields()
{
    const auto* product = getSelectedProduct();
    productLine.setText (product != nullptr ? product->title + " - " + product->status : productHint, juce::dontSendNotification);

    for (auto* button : { &openButton, &publishButton, &draftButton })
        button->setEnabled (product != nullptr);

    if (product != nullptr)
    {
        fields[productId].editor.setText (product->id, false);
        fields[pluginId].editor.setText (product->pluginId, false);
        // This save clears productTitle when the id is new. The title is therefore set afterwards
        // and stored by a second save; the other way round it would be lost.
        saveCobaltForgeSettings();
        settings.productTitle = product->title;
        settings.save();
    }
}

void MarketplaceSettings::openSelectedCobaltForgeProduct() const
{
    if (const auto* product = getSelectedProduct())
    {
        // Normalises a copy, so that opening a page does not alter the settings or the text in the
        // fields.
        auto copy = settings;
        copy.normalise();

        const auto target = product->editUrl.isNotEmpty() ? product->editUrl
                                                          : "/ProductEditor?id=" + juce::URL::addEscapeChars (product->id, true, false);

        // A full address is opened as it is. Anything else is taken as a path below the base
        // address, and its leading slashes are trimmed so that only the one added here remains:
        // /ProductEditor?id=42 becomes the base, a slash and ProductEditor?id=42.
        openWebAddress (isWebAddress (target) ? target : copy.apiBaseUrl + "/" + target.trimCharactersAtStart ("/"));
    }
}

void MarketplaceSettings::updateSelectedCobaltForgeProductStatus (const juce::String& status)
{
    const auto* product = getSelectedProduct();

    if (product == nullptr)
        return;

    saveCobaltForgeSettings();
    showStatus ("Updating product...", DarkColors::accent);

    // Copies the id and the status. The product pointer leads into a list that a finished load
    // replaces, and status is a reference that may end with the call.
    const auto update = [copy = settings, id = product->id, status] (const auto& stop)
    {
        return DeveloperApi (copy, stop).setProductStatus (id, status);
    };

    jobs.start ("CobaltForge status", update, [this] (const DeveloperApi::Outcome& outcome)
    {
        showOutcome (outcome);

        // Loads the list afresh to show the new status; the id still in the field selects the
        // product again. The loading message takes the place of the outcome just shown.
        if (outcome.succeeded)
            fetchCobaltForgeProducts();
    });
}
