#pragma once

#include "designer/tools/Thumbnails.h"
#include "widgets/dialogs/AlertBox.h"

/** The saved groups of controls, to drag onto the canvas or to delete. */
class TemplateBrowser final : public juce::Component,
                              public juce::DragAndDropContainer,
                              public juce::ListBoxModel
{
public:
    TemplateBrowser();

    /** Reads the templates' folder anew. A hidden browser waits until it is shown. */
    void refresh();

    /** Asks first. */
    void deleteTemplate (const juce::File&);

    static bool isAddableTemplateFile (const juce::File&);

    /** To be called by whoever has changed the templates' folder. */
    inline static std::function<void()> onTemplatesChanged;

    int getNumRows() override                        { return templateFiles.size(); }
    juce::String getNameForRow (int row) override    { return templateFiles[row].getFileNameWithoutExtension(); }
    void paintListBoxItem (int row, juce::Graphics&, int width, int height, bool isSelected) override;
    void listBoxItemClicked (int row, const juce::MouseEvent&) override;
    juce::var getDragSourceDescription (const juce::SparseSet<int>& rows) override;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    void visibilityChanged() override    { refresh(); }

    juce::Array<juce::File> templateFiles;
    juce::Label title { {}, "Templates" };
    juce::TextButton refreshButton { "Refresh" };
    juce::ListBox list { "Templates", this };
    Thumbnails previews { list, 68 };
    AlertBox question;
};
