/*
 * Paints the four cards of the home page and places the real buttons and the project list over
 * them. Painting and resized both work from a Layout made from the same bounds, so controls stay
 * on their panels when the width changes. Data comes in through two jobs: the catalogue, asked for
 * on construction and in later calls while it is empty, and the recent projects, whose search is
 * started by paint. Each job stores its result and repaints. Painting also yields the areas of the
 * gallery's cards, which mouseUp needs to find the product clicked.
 */
#include "marketplace/home/HomePageLandingContent.h"

#include "marketplace/home/MarketplaceGallery.h"
#include "services/web/WebAddress.h"
#include "widgets/themes/Palette.h"

namespace
{
    using Area = HomePainter::Area;

    /** Where things lie, for painting and for placing the buttons alike. */
    struct Layout
    {
        explicit Layout (juce::Rectangle<int> bounds)
        {
            auto content = bounds.reduced (20);

            // The pairs hold pointers, so that the loop can fill the members themselves. Heights
            // and inner gaps come to 1300 + 48 = 1348 pixels, so with both margins the component
            // needs 1388; in less than that the last card is cut short.
            for (const auto& [card, height] : { std::pair { &hero, 300 }, { &services, 250 }, { &gallery, 390 }, { &projects, 360 } })
            {
                *card = content.removeFromTop (height);
                content.removeFromTop (16);
            }

            heroText = hero.reduced (18);
            // The dock takes half the width but stays between 360 and 460. At a component width of
            // 1000 the content has 960, half of which is 480, so 460 are cut off and the text
            // keeps 924 - 460 = 464.
            dock = heroText.removeFromRight (juce::jlimit (360, 460, content.getWidth() / 2)).reduced (8);

            shopPanel = services.reduced (16).withTrimmedTop (58);
            // The 58 pixels trimmed above leave room for the section's header. Of a width of 928
            // the seller's panel gets 445, the gap 18 and the shop the remaining 465.
            sellerPanel = shopPanel.removeFromLeft ((int) (0.48f * (float) shopPanel.getWidth()));
            shopPanel.removeFromLeft (18);

            tiles = projects.reduced (16).withTrimmedTop (56);
            browseButton = tiles.removeFromTop (40).removeFromLeft (160).reduced (0, 8);
            tiles.removeFromTop (8);
        }

        juce::Rectangle<int> hero, heroText, dock, services, sellerPanel, shopPanel, gallery, projects, browseButton, tiles;
    };

    juce::String getDate (const ProjectInfo& project)    { return project.lastOpened.toString (true, false); }

    // The text on the left uses 24 + 12 + 48 + 48 + 42 = 174 of the 264 pixels inside the card,
    // which keeps clear of the bottom 50, where resized puts the project buttons.
    void drawHero (const HomePainter& p, const Layout& layout, bool hasNoProjects)
    {
        auto text = layout.heroText.toFloat();
        p.pill ("VANTREL COMMAND", text.removeFromTop (24.0f).removeFromLeft (190.0f), p.theme.accent, 12.5f);
        text.removeFromTop (12.0f);
        p.paragraph ("Build. Package. Launch.", text.removeFromTop (48.0f), p.theme.text, p.bold (36.0f), 1);
        p.paragraph ("Design plugin interfaces, map samples, connect DSP, prepare expansions, and publish into "
                     "CobaltForge from one focused workspace.",
                     text.removeFromTop (48.0f), p.softText, p.plain (15.0f), 2);
        p.paragraph ("Start with a clean project, then build toward a real product catalog instead of another unfinished preset folder.",
                     text.removeFromTop (42.0f), p.softText, p.plain (15.0f), 2);

        p.box (layout.dock.toFloat(), p.theme.accent.withAlpha (0.08f), p.theme.border.withAlpha (0.8f), 16.0f);
        auto dock = layout.dock.reduced (14).toFloat();
        p.pill ("PROJECTS", dock.removeFromTop (22.0f).removeFromLeft (116.0f), p.secondAccent);
        dock.removeFromTop (6.0f);
        p.line ("Project Browser", dock.removeFromTop (24.0f), p.theme.text, p.bold (17.0f));
        dock.removeFromTop (10.0f);

        if (hasNoProjects)
            p.paragraph ("No saved Vantrel projects yet. Create one or browse an existing project to pin it here.", dock.reduced (10.0f),
                         p.softText, p.plain (12.5f), 4, juce::Justification::centred);
    }

    void drawCobaltForgeSection (const HomePainter& p, const Layout& layout)
    {
        auto area = layout.services.reduced (16).toFloat();
        p.header (area, "CobaltForge", "Account, product, expansion, and marketplace paths for Vantrel builders");

        const auto drawPanel = [&p] (Area panel, juce::Colour tint, const char* title, const char* text)
        {
            p.box (panel, tint.withAlpha (0.08f), p.faintBorder, 12.0f);
            auto inner = panel.reduced (14.0f);
            p.line (title, inner.removeFromTop (24.0f), p.theme.text, p.bold (15.0f));
            p.paragraph (text, inner.removeFromTop (60.0f), p.softText, p.plain (12.5f), 3);
        };

        drawPanel (layout.sellerPanel.toFloat(), p.theme.accent, "Seller account",
                   "Sign in before you publish plug-ins or prepare expansion packs for the marketplace.");
        drawPanel (layout.shopPanel.toFloat(), p.secondAccent, "Product fuel",
                   "Jump straight to samples, one-shots, and Vantrel expansions so plugin builders can source content "
                   "without leaving the workflow.");
    }

    void drawProjectsSection (const HomePainter& p, const Layout& layout, const std::vector<ProjectInfo>& projects)
    {
        auto area = layout.projects.reduced (16).toFloat();
        p.header (area, "Recent Projects", "Your plugin projects");

        // The card has room for one row; the list in the dock holds them all.
        const auto count = std::min ((int) projects.size(), std::max (1, layout.tiles.getWidth() / 192));

        // The tiles stand 192 pixels apart, 180 for the tile and 12 for the gap. A width of 928
        // gives 928 / 192 = 4 of them. A narrow page still shows one, and without projects the
        // loop does not run.
        for (int i = 0; i < count; ++i)
        {
            const auto& project = projects[(size_t) i];
            const auto tile = layout.tiles.withSize (180, 120).translated (192 * i, 0).toFloat();
            p.box (tile, p.theme.card.brighter (0.05f), p.faintBorder, 8.0f);

            auto inner = tile.reduced (12.0f);
            p.line (project.name, inner.removeFromTop (18.0f), p.theme.text, p.bold (13.0f));
            p.line (project.type, inner.removeFromTop (14.0f), p.softText, p.plain (11.0f));
            p.line (getDate (project), inner, p.faintText, p.plain (10.0f), juce::Justification::bottomLeft);
        }
    }
}

HomePageLandingContent::HomePageLandingContent()
{
    // Each handler keeps its own complete address, since the table of pairs is gone after the
    // loop.
    for (const auto& [button, path] : { std::pair { &loginButton, "/login" },
                                        { &registerButton, "/register" },
                                        { &browseSamplesButton, "/Marketplace?type=samples" },
                                        { &oneShotsButton, "/Marketplace?type=samples&search=one-shots" },
                                        { &expansionsButton, "/Marketplace?type=expansions&vantrel=1" } })
        button->onClick = [address = juce::String (MarketplaceAddresses::webSite) + path] { openWebAddress (address); };

    addButtons();

    projectList.setRowHeight (58);
    // The list lies over the dock, so it must be transparent for the painted panel and the message
    // about missing projects to show through.
    projectList.setColour (juce::ListBox::backgroundColourId, juce::Colours::transparentBlack);
    addAndMakeVisible (projectList);

    setOpaque (true);

    fetchCatalogue();
}

// Does nothing while a fetch runs or once products have arrived. A fetch that brought none leaves
// the catalogue empty, so the next call tries again.
void HomePageLandingContent::fetchCatalogue()
{
    if (isFetching || ! catalogue.products.empty())
        return;

    // Read anew for each attempt, so that a changed address or limit counts without a restart. The
    // job gets its own copy.
    const auto settings = CobaltForgeSettings::loadWithoutKey();
    galleryLimit = settings.homeGalleryLimit;
    isFetching = true;

    jobs.start ("CobaltForgeHomeCatalog", [settings] (const auto& shouldStop) { return ProductCatalogue::fetch (settings, shouldStop); },
                [this] (const ProductCatalogue& fetched)
    {
        catalogue = fetched;
        isFetching = false;
        // The layout is worked out when the result arrives, because the page may have been resized
        // since the fetch began. Only the gallery depends on the catalogue.
        repaint (Layout (getLocalBounds()).gallery);
    });
}

void HomePageLandingContent::addButtons()
{
    // The theme's colours are copied into the buttons here, whereas paint asks for the theme each
    // time.
    const auto& theme = ThemeManager::getInstance().getCurrentTheme();

    for (const auto& [button, colour] : { std::pair { &newProjectButton, theme.accent.withAlpha (0.35f) },
                                          { &openProjectButton, theme.button.brighter (0.2f) },
                                          { &loginButton, theme.accent.withAlpha (0.34f) },
                                          { &registerButton, theme.accent.withRotatedHue (0.14f).withAlpha (0.34f) },
                                          { &browseSamplesButton, juce::Colour (0xff252b32) },
                                          { &oneShotsButton, juce::Colour (0xff252b32) },
                                          { &expansionsButton, juce::Colour (0xff2f2618) },
                                          { &browseProjectsButton, theme.accent.withAlpha (0.35f) } })
    {
        button->setColour (juce::TextButton::buttonColourId, colour);
        button->setColour (juce::TextButton::textColourOffId, DarkColors::textPrimary); // buttons are dark in both themes
        addAndMakeVisible (button);
    }
}

void HomePageLandingContent::searchProjects()
{
    jobs.start ("Recent projects", loadRecentProjects, [this] (const std::vector<ProjectInfo>& found)
    {
        recentProjects = found;
        // Tells an empty result from a search that has not finished; paint needs both this flag
        // and the empty list before it says that there are no projects.
        hasFound = true;
        // Has to follow the new list: the box keeps its old rows until it is told to count again.
        projectList.updateContent();
        repaint();
    });
}

void HomePageLandingContent::paint (juce::Graphics& g)
{
    const HomePainter p (g);
    const Layout layout (getLocalBounds());
    g.fillAll (p.theme.background);

    for (const auto card : { layout.hero, layout.services, layout.gallery, layout.projects })
        p.card (card.toFloat());

    drawHero (p, layout, hasFound && recentProjects.empty());
    drawCobaltForgeSection (p, layout);
    // Kept for mouseUp. The areas are renewed with each painting, so they follow the current size
    // and catalogue.
    productCardAreas = drawMarketplaceGallery (p, layout.gallery.reduced (16).toFloat(), catalogue, galleryLimit);
    drawProjectsSection (p, layout, recentProjects);

    // exchange returns the old flag while setting it, so one painting starts the search and the
    // following ones pass it by. Without the flag the repaint at the end of a search would start
    // the next one, without end.
    if (! std::exchange (hasSearched, true))
        searchProjects();
}

void HomePageLandingContent::resized()
{
    const Layout layout (getLocalBounds());

    // Places two buttons from the left of the row. Where the row is too short, removeFromLeft
    // gives the right one only what is left.
    const auto placePair = [] (juce::Rectangle<int> row, juce::Component& left, int leftWidth, int gap,
                               juce::Component& right, int rightWidth)
    {
        left.setBounds (row.removeFromLeft (leftWidth));
        row.removeFromLeft (gap);
        right.setBounds (row.removeFromLeft (rightWidth));
    };

    placePair (layout.hero.reduced (18).removeFromBottom (50).reduced (0, 8), newProjectButton, 140, 10, openProjectButton, 140);
    // The 62 pixels are what drawHero uses above the list: 22 for the pill, 6, 24 for the heading
    // and 10. Change them together.
    projectList.setBounds (layout.dock.reduced (14).withTrimmedTop (62));

    auto seller = layout.sellerPanel.reduced (14, 5), shop = layout.shopPanel.reduced (14, 5);
    placePair (seller.removeFromBottom (42).reduced (0, 5), loginButton, 118, 8, registerButton, 128);

    auto block = shop.removeFromBottom (80).reduced (0, 4);
    // The right button asks for more than there is and so gets the rest. With 437 pixels the left
    // one takes (437 - 8) / 2 = 214, the gap 8 and the right one 215. Of the block's 72 pixels in
    // height, 32 go here and 8 to the gap, and the expansions button gets the last 32.
    placePair (block.removeFromTop (32), browseSamplesButton, std::max ((block.getWidth() - 8) / 2, 96), 8,
               oneShotsButton, shop.getWidth());
    block.removeFromTop (8);
    expansionsButton.setBounds (block);

    browseProjectsButton.setBounds (layout.browseButton);
}

void HomePageLandingContent::mouseUp (const juce::MouseEvent& event)
{
    // Area i belongs to product i. The areas date from the last painting and may differ in number
    // from a catalogue that has just arrived, so the shorter of the two sets the limit.
    for (size_t i = 0; i < std::min (productCardAreas.size(), catalogue.products.size()); ++i)
        if (productCardAreas[i].contains (event.position))
            openWebAddress (getMarketplaceProductUrl (catalogue.products[i]));
}

void HomePageLandingContent::paintListBoxItem (int row, juce::Graphics& g, int width, int, bool isSelected)
{
    // A ListBox may also ask for rows below the last one, for which there is no project to read.
    if (! juce::isPositiveAndBelow (row, getNumRows()))
        return;

    const HomePainter p (g);
    const auto& project = recentProjects[(size_t) row];
    const auto getLine = [width] (int y, int lineHeight)
    {
        // Leaves 20 pixels free on both sides, so 400 gives 360; a list narrower than 40 gives
        // zero rather than a negative width.
        return juce::Rectangle (20, y, std::max (0, width - 40), lineHeight).toFloat();
    };

    if (isSelected)
        g.fillAll (p.theme.accent.withAlpha (0.2f));

    p.line (project.name, getLine (8, 20), p.theme.text, p.bold (14.0f));
    p.line (project.description, getLine (28, 16), p.softText, p.plain (12.0f));
    p.line (project.type + " - " + getDate (project), getLine (46, 14), p.faintText, p.plain (11.0f));
}

void HomePageLandingContent::listBoxItemDoubleClicked (int row, const juce::MouseEvent&)
{
    // The callback is optional, and without one a double click does nothing. It is given the
    // project's file path, not the row.
    if (onOpenProjectFile != nullptr && juce::isPositiveAndBelow (row, getNumRows()))
        onOpenProjectFile (recentProjects[(size_t) row].filePath);
}
