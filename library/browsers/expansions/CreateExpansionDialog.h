#pragma once

#include "library/expansions/Expansion.h"
#include "widgets/dialogs/FileDialog.h"

/** The form for a pack's details. It only collects them, and doesn't close itself. */
class CreateExpansionDialog final : public juce::Component
{
public:
    /** As they were typed. */
    struct Details
    {
        juce::String name, author, version, description, pluginId, productId, storeUrl;
        juce::File banner; // empty unless one was chosen
    };

    CreateExpansionDialog();

    void setEditMode (const Expansion&);
    void setBannerFile (const juce::File&);

    std::function<void (const Details&)> onCreate;
    std::function<void()> onCancel;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct Field
    {
        juce::Label label;
        juce::TextEditor editor;
    };

    std::array<Field, 7> fields;
    juce::Label bannerLabel { {}, "Banner:" };
    juce::TextButton bannerButton { "Choose Image..." }, createButton { "Create Expansion" }, cancelButton { "Cancel" };
    juce::File bannerFile;
    FileDialog chooser;
};
