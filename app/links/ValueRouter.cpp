#include "app/links/ValueRouter.h"

#include "engine/AudioModuleManager.h"
#include "model/links/LinkedValue.h"
#include "projects/VantrelAppParameters.h"

ValueRouter::ValueRouter (AudioModuleManager& engineToPlay, VantrelAppParameters& openProject)
    : engine (engineToPlay), project (openProject)
{
}

void ValueRouter::setValue (const juce::String& linkID, float value)
{
    auto* preset = engine.instrumentParameters.getCurrentPreset();

    if (preset == nullptr)
        return;

    if (setLinkedValue (preset->getPresetState(), linkID, value) != LinkTarget::visualEQ)
        return;

    project.hasUnsavedChanges = true;
    project.updateWindowTitle();
    engine.effectsProcessor.refreshVisualEQFromCurrentPreset();
    juce::NullCheckedInvocation::invoke (onVisualEQChanged);
}
