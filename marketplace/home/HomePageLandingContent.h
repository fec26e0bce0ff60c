#pragma once

#include "marketplace/home/HomePainter.h"
#include "marketplace/home/RecentProjects.h"
#include "marketplace/service/ProductCatalogue.h"
#include "services/BackgroundJobs.h"

/** All that the Home page shows: four cards in a column. It looks for projects after it was first painted, and asks the
    marketplace, both beside the message thread. */
class HomePageLandingContent final : public juce::Component,
                                     private juce::ListBoxModel
{
public:
    static constexpr int height = 1320;

    HomePageLandingContent();

    /** A double click on a row. */
    std::function<void (juce::String path)> onOpenProjectFile;

    /** The next paint looks for the projects again. */
    void forgetSearch()    { hasSearched = false; }

    /** Asks the marketplace for its products, unless they are there. */
    void fetchCatalogue();

    const std::vector<ProjectInfo>& getRecentProjects() const noexcept    { return recentProjects; }
    const ProductCatalogue& getCatalogue() const noexcept                 { return catalogue; }

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseUp (const juce::MouseEvent&) override;

    juce::TextButton newProjectButton { "New Project" }, openProjectButton { "Open Project" }, browseProjectsButton { "Browse Projects" };

private:
    int getNumRows() override    { return (int) recentProjects.size(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int rowHeight, bool isSelected) override;
    void listBoxItemDoubleClicked (int row, const juce::MouseEvent&) override;
    void addButtons();
    void searchProjects();

    juce::TextButton loginButton { "Login" }, registerButton { "Register" }, browseSamplesButton { "Browse Samples" },
                     oneShotsButton { "One Shots" }, expansionsButton { "Vantrel Expansions" };
    juce::ListBox projectList { "Hero Project Browser", this };

    std::vector<ProjectInfo> recentProjects;
    bool hasSearched = false, hasFound = false;

    ProductCatalogue catalogue;
    bool isFetching = false;
    int galleryLimit = 0;
    std::vector<HomePainter::Area> productCardAreas; // as last drawn

    BackgroundJobs jobs;
};
