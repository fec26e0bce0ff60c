#include "marketplace/home/MarketplaceGallery.h"

namespace
{
    using Area = HomePainter::Area;

    constexpr auto numLooks = (size_t) CobaltForgeSettings::maxGalleryLimit;
    const juce::Colour amber (0xffffc857);

    const std::array<const char*, numLooks> galleryPlaceholderTitles {
        "Featured Plugin", "Expansion Pack", "Sample Drop", "Creator Toolkit",
        "Sound Design Lab", "Synth Essentials", "FX Chain", "Developer Pick"
    };

    const std::array<const char*, numLooks> galleryPlaceholderTags {
        "Plugin", "Vantrel", "Samples", "Dev", "Design", "Synth", "FX", "Spotlight"
    };

    void drawCover (const HomePainter& p, Area well, const MarketplaceProduct& product, juce::Colour colour)
    {
        constexpr auto cornerSize = 10.0f;
        auto& g = p.g;
        g.setColour (juce::Colour (0xff0b1118));
        g.fillRoundedRectangle (well, cornerSize);

        if (product.coverImage.isValid())
        {
            const juce::Graphics::ScopedSaveState unclipped (g);
            juce::Path outline;
            outline.addRoundedRectangle (well, cornerSize);
            g.reduceClipRegion (outline);
            g.drawImage (product.coverImage, well.toType<int>().toFloat(), juce::RectanglePlacement::centred);
        }
        else
        {
            g.setGradientFill ({ colour.withAlpha (0.42f), well.getTopLeft(), p.theme.surface.withAlpha (0.18f),
                                 well.getBottomRight(), false });
            g.fillRoundedRectangle (well, cornerSize);
            g.setColour (p.theme.text.withAlpha (0.12f));

            for (const auto y : { 12.0f, 24.0f, 36.0f, 48.0f })
                if (y < well.getHeight())
                    g.drawLine (well.getX() + 10.0f, well.getY() + y, well.getRight() - 10.0f, well.getY() + y);

            if (product.imageUrl.isNotEmpty())
                p.line ("IMAGE LOAD FAILED", well.reduced (8.0f).removeFromBottom (16.0f), colour.withAlpha (0.9f), p.bold (10.0f),
                        juce::Justification::centred);
        }

        g.setColour (colour.withAlpha (product.coverImage.isValid() ? 0.48f : 0.42f));
        g.drawRoundedRectangle (well, cornerSize, 1.0f);
    }

    void drawCard (const HomePainter& p, Area body, const MarketplaceProduct& product, size_t slot)
    {
        const std::array<juce::Colour, numLooks> galleryCardColours { p.theme.accent, p.secondAccent, juce::Colour (0xff52ffa8), amber,
                                                                      juce::Colour (0xff82aaff), juce::Colour (0xffff6f91),
                                                                      juce::Colour (0xff64d2ff), juce::Colour (0xffd6ff7f) };

        // The card is dark in both themes, so the light theme's dark colours can't be read on it.
        const auto text = juce::Colours::white, given = galleryCardColours[slot];
        const auto colour = slot < 2 && ! ThemeManager::getInstance().isDarkMode() ? given.interpolatedWith (text, 0.55f) : given;
        p.box (body, juce::Colour (0xff111820), colour.withAlpha (0.62f), 12.0f, 1.2f);

        auto inner = body.reduced (12.0f);
        auto tags = inner.removeFromTop (22.0f);
        p.pill (product.type.isEmpty() ? galleryPlaceholderTags[slot] : product.type, tags.removeFromLeft (88.0f), colour);

        if (product.featured)
            p.pill ("SPOTLIGHT", tags.removeFromRight (78.0f), amber);

        inner.removeFromTop (8.0f);
        p.line (product.title, inner.removeFromTop (20.0f), text, p.bold (13.0f));

        if ((product.vendor + product.price).isNotEmpty())
        {
            const auto row = inner.removeFromTop (16.0f);
            const auto priceWidth = juce::GlyphArrangement::getStringWidth (p.bold (10.5f), product.price.substring (0, 40));
            p.line (product.vendor, row.withTrimmedRight (priceWidth + 6.0f), colour.withAlpha (0.95f), p.bold (10.5f));
            p.line (product.price, row, colour.withAlpha (0.95f), p.bold (10.5f),
                    product.vendor.isEmpty() ? juce::Justification::topLeft : juce::Justification::topRight);
        }

        inner.removeFromTop (5.0f);
        p.paragraph (product.description, inner.removeFromTop (juce::jlimit (30.0f, 42.0f, 0.24f * inner.getHeight())),
                     text.withAlpha (0.72f), p.plain (11.0f), 2);
        inner.removeFromTop (10.0f);

        if (! inner.isEmpty())
            drawCover (p, inner, product, colour);
    }
}

std::vector<Area> drawMarketplaceGallery (const HomePainter& p, Area area, const ProductCatalogue& catalogue, int numSlots)
{
    p.header (area, "CobaltForge Gallery", "Curated marketplace feed with category, keyword, spotlight, and developer filters");
    area.removeFromTop (14.0f);

    if (catalogue.spotlightDeveloperName.isNotEmpty())
    {
        p.pill ("DEVELOPER SPOTLIGHT: " + catalogue.spotlightDeveloperName,
                area.removeFromTop (24.0f).removeFromLeft (260.0f), p.secondAccent);
        area.removeFromTop (8.0f);
    }

    if (catalogue.message.isNotEmpty())
    {
        const auto notice = area.removeFromTop (38.0f);
        const auto ink = ThemeManager::getInstance().isDarkMode() ? amber : amber.darker (1.2f); // amber can't be read on light grey
        p.box (notice, amber.withAlpha (0.1f), amber.withAlpha (0.62f), 10.0f);
        p.paragraph (catalogue.message, notice.reduced (12.0f, 5.0f), ink, p.bold (11.5f), 2, juce::Justification::centredLeft);
        area.removeFromTop (10.0f);
    }

    constexpr auto gap = 12.0f;
    const auto count = (size_t) juce::jlimit (1, (int) numLooks, numSlots);
    const auto columns = count >= 3 ? 4 : count, rows = (count + columns - 1) / columns;
    const auto first = area.withSize (std::max (0.0f, (area.getWidth() + gap) / (float) columns - gap),
                                      std::max (0.0f, (area.getHeight() + gap) / (float) rows - gap));
    std::vector<Area> productAreas (count);

    for (size_t i = 0; i < count; ++i)
    {
        const auto body = first.translated ((float) (i % columns) * (first.getWidth() + gap),
                                            (float) (i / columns) * (first.getHeight() + gap));

        if (i < catalogue.products.size())
        {
            drawCard (p, body, catalogue.products[i], i);
            productAreas[i] = body;
        }
        else
        {
            drawCard (p, body, { .title = galleryPlaceholderTitles[i],
                                 .description = "Placeholder now. Replaced by live CobaltForge products when catalog data "
                                                "is available." }, i);
        }
    }

    return productAreas;
}
