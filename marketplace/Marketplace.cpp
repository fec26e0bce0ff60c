#include "marketplace/Marketplace.h"

#include "widgets/themes/Palette.h"

namespace
{
    const juce::Colour blue (0xff3a7bd5), lineColour (0xff333333);

    struct SampleProduct
    {
        const char* title;
        const char* vendor;
        const char* price;
        juce::uint32 accent;
    };

    constexpr SampleProduct sampleProducts[] = { { "Velvet Lantern Synth", "Feldmark",       "$49.99", 0xff800080 },
                                                 { "Tin Harbour Reverb",   "Ondrel Audio",   "$29.99", 0xff00ffff },
                                                 { "Copper Attic Drums",   "Brisket Lane",   "$39.99", 0xffffa500 },
                                                 { "Ember Cellar Bass",    "Quorvo",         "$59.99", 0xffff0000 },
                                                 { "Paper Kite Keys",      "Mellwick",       "$19.99", 0xffffc0cb },
                                                 { "Gilded Loft Strings",  "Aubervane",      "$99.99", 0xffffd700 },
                                                 { "Pocket Moss Delay",    "Twillow Labs",   "FREE",   0xff00ff00 },
                                                 { "Slow Ferry Pads",      "Nordlume",       "$24.99", 0xff0000ff },
                                                 { "Tidal Wicker Chorus",  "Sarnelle",       "$34.99", 0xff008080 },
                                                 { "Red Kiln Drive",       "Grathe Works",   "$44.99", 0xffdc143c },
                                                 { "Walnut Porch Guitar",  "Hollin Reed",    "$54.99", 0xff8b4513 },
                                                 { "Grey Quarry Textures", "Umbrith Sound",  "$79.99", 0xff2f4f4f } };

    void addLabel (juce::Component& parent, juce::Label& label, const juce::FontOptions& font, juce::Colour colour = juce::Colours::white)
    {
        label.setFont (font);
        label.setColour (juce::Label::textColourId, colour);
        parent.addAndMakeVisible (label);
    }

    void addButton (juce::Component& parent, juce::TextButton& button, juce::Colour colour)
    {
        button.setColour (juce::TextButton::buttonColourId, colour);
        parent.addAndMakeVisible (button);
    }
}

class Marketplace::SearchBar final : public Component
{
public:
    SearchBar()
    {
        searchBox.setTextToShowWhenEmpty ("Search instruments, effects, samples...", DarkColors::textMuted);
        searchBox.setColour (juce::TextEditor::backgroundColourId, DarkColors::controlBg);
        searchBox.setColour (juce::TextEditor::outlineColourId, DarkColors::border);
        searchBox.setColour (juce::TextEditor::textColourId, DarkColors::textPrimary);
        searchBox.setJustification (juce::Justification::centredLeft);
        addAndMakeVisible (searchBox);

        addButton (*this, filtersButton, DarkColors::border);

        sortBox.addItemList ({ "Most Popular", "Newest", "Price: Low to High", "Price: High to Low", "Best Rated" }, 1);
        sortBox.setSelectedId (1, juce::dontSendNotification);
        sortBox.setColour (juce::ComboBox::backgroundColourId, DarkColors::controlBg);
        addAndMakeVisible (sortBox);
    }

    void paint (juce::Graphics& g) override
    {
        g.fillAll (DarkColors::background);
        g.setColour (lineColour);
        g.fillRect (getLocalBounds().removeFromBottom (1));
    }

    void resized() override
    {
        auto area = getLocalBounds().reduced (12, 8);
        sortBox.setBounds (area.removeFromRight (150));
        area.removeFromRight (10);
        filtersButton.setBounds (area.removeFromRight (80));
        area.removeFromRight (10);
        searchBox.setBounds (area);
    }

private:
    juce::TextEditor searchBox;
    juce::TextButton filtersButton { "Filters" };
    juce::ComboBox sortBox;
};

class Marketplace::CategorySidebar final : public Component
{
public:
    CategorySidebar()
    {
        addLabel (*this, heading, { 16.0f, juce::Font::bold });

        for (const auto* name : { "All Products", "Instruments", "Synths", "Samplers", "Effects", "Sound Packs",
                                  "Presets", "Templates", "Free" })
        {
            auto& button = *buttons.add (new juce::TextButton (name));
            button.setClickingTogglesState (true);
            button.setRadioGroupId (1);
            button.setColour (juce::TextButton::buttonOnColourId, blue);
            button.setColour (juce::TextButton::textColourOffId, DarkColors::textSecondary);
            button.setColour (juce::TextButton::textColourOnId, juce::Colours::white);
            addButton (*this, button, juce::Colours::transparentBlack);
        }

        buttons.getFirst()->setToggleState (true, juce::dontSendNotification);
    }

    void paint (juce::Graphics& g) override
    {
        g.fillAll (juce::Colour (0xff1e1e1e));
        g.setColour (lineColour);
        g.drawRect (getLocalBounds());
    }

    void resized() override
    {
        auto area = getLocalBounds().reduced (12);
        heading.setBounds (area.removeFromTop (30));
        area.removeFromTop (10);

        for (auto* button : buttons)
            button->setBounds (area.removeFromTop (36).reduced (0, 2));
    }

private:
    juce::Label heading { {}, "Categories" };
    juce::OwnedArray<juce::TextButton> buttons;
};

class Marketplace::FeaturedBanner final : public Component
{
public:
    FeaturedBanner()
    {
        addLabel (*this, title, { 24.0f, juce::Font::bold });
        addLabel (*this, subtitle, juce::FontOptions (14.0f), juce::Colours::white.withAlpha (0.8f));
        exploreButton.setColour (juce::TextButton::textColourOffId, blue);
        addButton (*this, exploreButton, juce::Colours::white);
    }

    void paint (juce::Graphics& g) override
    {
        const auto area = getLocalBounds().toFloat();
        g.setGradientFill ({ blue, area.getTopLeft(), juce::Colour (0xff8e44ad), area.getBottomRight(), false });
        g.fillRoundedRectangle (area.reduced (12.0f, 8.0f), 12.0f);
        g.setColour (juce::Colours::white.withAlpha (0.1f));
        g.fillEllipse (area.getWidth() - 150.0f, -50.0f, 200.0f, 200.0f);
        g.fillEllipse (area.getWidth() - 80.0f, area.getHeight() - 100.0f, 150.0f, 150.0f);
    }

    void resized() override
    {
        auto area = getLocalBounds().reduced (30, 20);
        exploreButton.setBounds (area.removeFromRight (100).withSizeKeepingCentre (100, 36));
        area.removeFromRight (20);
        title.setBounds (area.removeFromTop (40));
        subtitle.setBounds (area.removeFromTop (30));
    }

private:
    juce::Label title { {}, "Featured: " + juce::String (sampleProducts[0].title) + " Collection" };
    juce::Label subtitle { {}, "50+ vintage synth presets. Limited time: 30% off!" };
    juce::TextButton exploreButton { "Explore" };
};

class Marketplace::ProductCard final : public Component
{
public:
    explicit ProductCard (const SampleProduct& productToShow) : product (productToShow)
    {
        addButton (*this, getButton, blue);
        addButton (*this, previewButton, DarkColors::border);
        setRepaintsOnMouseActivity (true);
    }

    void paint (juce::Graphics& g) override
    {
        const auto hovered = isMouseOver();
        const juce::Colour accent (product.accent);
        auto area = getLocalBounds().toFloat();

        g.setColour (hovered ? DarkColors::controlBg : DarkColors::panelBg);
        g.fillRoundedRectangle (area, 8.0f);

        const auto picture = area.removeFromTop (120.0f);
        g.setGradientFill (juce::ColourGradient::vertical (accent, accent.darker (0.5f), picture));
        g.fillRoundedRectangle (picture.reduced (2.0f), 6.0f);
        g.setColour (juce::Colours::white.withAlpha (0.3f));
        g.setFont (40.0f);
        g.drawText ("Audio", picture, juce::Justification::centred);

        area.removeFromTop (8.0f);

        const auto drawLine = [&] (const juce::String& text, juce::Colour colour, const juce::FontOptions& font, float height)
        {
            g.setColour (colour);
            g.setFont (font);
            g.drawText (text, area.removeFromTop (height).reduced (10.0f, 0.0f), juce::Justification::centredLeft);
        };

        drawLine (product.title, juce::Colours::white, { 14.0f, juce::Font::bold }, 22.0f);
        drawLine ("by " + juce::String (product.vendor), DarkColors::textSecondary, juce::FontOptions (12.0f), 18.0f);
        drawLine ("****- 4.5", juce::Colours::gold, juce::FontOptions (12.0f), 18.0f);
        drawLine (product.price, juce::Colours::lightgreen, { 16.0f, juce::Font::bold }, 24.0f);

        g.setColour (hovered ? DarkColors::controlBorder : lineColour);
        g.drawRoundedRectangle (getLocalBounds().toFloat().reduced (1.0f), 8.0f, 1.0f);
    }

    void resized() override
    {
        auto row = getLocalBounds().reduced (10).removeFromBottom (32);
        getButton.setBounds (row.removeFromLeft (row.getWidth() / 2).reduced (2));
        previewButton.setBounds (row.reduced (2));
    }

private:
    const SampleProduct& product;
    juce::TextButton getButton { "Get" }, previewButton { "Preview" };
};

class Marketplace::ProductGrid final : public Component
{
public:
    ProductGrid()
    {
        for (const auto& product : sampleProducts)
            addAndMakeVisible (cards.add (new ProductCard (product)));
    }

    void paint (juce::Graphics& g) override    { g.fillAll (DarkColors::background); }

    void resized() override
    {
        constexpr int gap = 16, cardWidth = 220, cardHeight = 280;
        const auto columns = std::max (1, (getWidth() - gap) / (cardWidth + gap));

        for (int i = 0; i < cards.size(); ++i)
            cards[i]->setBounds (gap + (cardWidth + gap) * (i % columns), gap + (cardHeight + gap) * (i / columns), cardWidth, cardHeight);

        setSize (getWidth(), std::max (getHeight(), cards.getLast()->getBottom() + gap));
    }

private:
    juce::OwnedArray<ProductCard> cards;
};

//==============================================================================
Marketplace::Marketplace()
    : Component ("Marketplace"),
      searchBar (std::make_unique<SearchBar>()),
      sidebar (std::make_unique<CategorySidebar>()),
      banner (std::make_unique<FeaturedBanner>()),
      grid (std::make_unique<ProductGrid>())
{
    viewport.setViewedComponent (grid.get(), false);
    viewport.setScrollBarsShown (true, false);

    for (auto* child : std::initializer_list<Component*> { searchBar.get(), sidebar.get(), banner.get(), &viewport })
        addAndMakeVisible (child);

    setOpaque (true);
}

Marketplace::~Marketplace() = default;

void Marketplace::paint (juce::Graphics& g)    { g.fillAll (juce::Colour (0xff141414)); }

void Marketplace::resized()
{
    auto area = getLocalBounds();
    searchBar->setBounds (area.removeFromTop (56));
    sidebar->setBounds (area.removeFromLeft (200));
    banner->setBounds (area.removeFromTop (140));
    viewport.setBounds (area);
    grid->setSize (std::max (0, area.getWidth() - 20), grid->getHeight());
}
