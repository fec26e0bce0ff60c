#include "app/links/ValueRouter.h"

#include "engine/AudioModuleManager.h"
#include "model/IDs.h"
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

    switch (setLinkedValue (preset->getPresetState(), linkID, value))
    {
        case LinkTarget::visualEQ:
            project.hasUnsavedChanges = true;
            project.updateWindowTitle();
            engine.effectsProcessor.refreshVisualEQFromCurrentPreset();

            if (onVisualEQChanged != nullptr)
                onVisualEQChanged();

            break;

        case LinkTarget::preset:
            if (value > 0.5f && getLinkedProperty (linkID) == IDs::synthEnabled && preset->getValues().hybridMode)
                preset->getPresetState().setProperty (IDs::toggleHybridMode, false, nullptr); // now it plays alone

            break;

        case LinkTarget::hybridMode:
        case LinkTarget::module:
        case LinkTarget::none:
            break;
    }
}
