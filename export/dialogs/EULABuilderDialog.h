#pragma once

#include "export/dialogs/ExportForm.h"

/** Edits the project's licence agreement, starting from one of three templates. Made for 700 by 600. */
class EULABuilderDialog final : public ExportForm
{
public:
    explicit EULABuilderDialog (juce::ValueTree openProject);

    void resized() override;

    std::function<void (const juce::String&)> onSaved;

private:
    void loadTemplate();
    void saveEULA();

    juce::ValueTree project;

    Labelled<juce::ComboBox> templates { *this, "template", "Template:" };
    juce::TextButton loadButton { "Load Template" };
    Field agreement { *this, "eulaText", "EULA Text:" };
    juce::TextButton saveButton { "Save EULA" };
};
