#pragma once

#include "designer/tools/assets/ComponentTreeBrowser.h"
#include "designer/tools/assets/FontPage.h"
#include "designer/tools/assets/ImagesBrowserPage.h"
#include "widgets/themes/ThemeManager.h"

/** Controls, pictures and fonts to drag onto the canvas. */
class GuiAssetsBrowser final : public juce::Component,
                               private ThemeChangeListener
{
public:
    GuiAssetsBrowser();
    ~GuiAssetsBrowser() override;

    /** Where the pictures' page starts. */
    static juce::File getDefaultImagesRoot();

    void paint (juce::Graphics&) override;
    void resized() override    { tabs.setBounds (getLocalBounds()); }

private:
    void themeChanged() override;

    ComponentTreeBrowser componentsPage;
    ImagesBrowserPage imagesPage;
    FontPage fontsPage;
    juce::TabbedComponent tabs { juce::TabbedButtonBar::TabsAtTop };
};
