#pragma once

class MainComponent;

/** Makes the pages, panels and bars of the window, and connects what they report with what the program does. */
class PageBuilder
{
public:
    explicit PageBuilder (MainComponent&);

    using Trace = std::function<void (const char* step)>;

    /** The pages that show one project. Those of the project before go first. */
    void buildProjectPages (const Trace& trace = {});
    void addProjectPages();

    // Once, in this order
    void buildOtherPages();
    void buildRightDock();
    void buildDesignerTools();
    void buildBars();
    void buildLeftPanel();

private:
    void removeProjectPages();
    void wireDesigner();
    void wireHomePage();
    void wireSampleEditor();
    void wireSampleBrowser();
    void wireRightDock();
    void attachVisualEQs();

    MainComponent& main;
};
