#include "designer/tools/templates/TemplateDrawer.h"

#include "services/FileUtil.h"
#include "widgets/themes/Palette.h"

TemplateDrawer::TemplateDrawer()
{
    header.onClick = [this] { setExpanded (! isExpanded()); };
    addAndMakeVisible (header);
    addChildComponent (browser);
    show (getStateFile().loadFileAsString().trim() == "1");
}

juce::File TemplateDrawer::getStateFile()
{
    return FileUtil::getSettingsFolder().getChildFile ("GuiDesigner/template_drawer_state.txt");
}

void TemplateDrawer::show (bool isOpen)
{
    header.setButtonText (isOpen ? "Templates v" : "Templates ^");
    browser.setVisible (isOpen);
}

void TemplateDrawer::setExpanded (bool isOpen)
{
    if (isOpen == isExpanded())
        return;

    show (isOpen);

    if (const auto file = getStateFile(); file.getParentDirectory().createDirectory())
        file.replaceWithText (isOpen ? "1" : "0");

    if (onExpandedChanged != nullptr)
        onExpandedChanged (isOpen);
}

void TemplateDrawer::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xff1e1e1e));
    g.setColour (DarkColors::border);
    g.fillRect (0, 0, getWidth(), 1);
}

void TemplateDrawer::resized()
{
    auto area = getLocalBounds();
    header.setBounds (area.removeFromTop (28).reduced (4, 2));
    browser.setBounds (area);
}
