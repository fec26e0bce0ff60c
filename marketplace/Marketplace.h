#pragma once

/** The marketplace page: a storefront of sample content, dark in both themes. It asks nobody and does nothing; the live
    catalogue is on the Home page. */
class Marketplace final : public juce::Component
{
public:
    Marketplace();
    ~Marketplace() override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    class SearchBar;
    class CategorySidebar;
    class FeaturedBanner;
    class ProductCard;
    class ProductGrid;

    const std::unique_ptr<juce::Component> searchBar, sidebar, banner, grid;
    juce::Viewport viewport;
};
