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

    const auto isOn = value > 0.5f;

    switch (setLinkedValue (preset->getPresetState(), linkID, value, Rounding::halvesToEven))
    {
        case LinkTarget::visualEQ:
            project.hasUnsavedChanges = true;
            project.updateWindowTitle();
            engine.effectsProcessor.refreshVisualEQFromCurrentPreset();

            if (onVisualEQChanged != nullptr)
                onVisualEQChanged();

            break;

        case LinkTarget::hybridMode:
            if (isOn)
                engine.setHybridMode (true, 0.5f, 0.5f);

            engine.moduleType = isOn ? AudioModuleManager::hybridModule : AudioModuleManager::synthModule;
            break;

        case LinkTarget::preset:
            if (getLinkedProperty (linkID) != IDs::synthEnabled)
                break;

            if (isOn)
                engine.moduleType = AudioModuleManager::synthModule;
            else if (engine.moduleType != AudioModuleManager::hybridModule)
                engine.moduleType = AudioModuleManager::samplerModule;

            break;

        case LinkTarget::module:
        case LinkTarget::none:
            break;
    }
}
