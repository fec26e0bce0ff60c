#include "designer/canvas/TestSound.h"

#include "designer/DesignerHost.h"
#include "model/IDs.h"
#include "model/instrument/PresetParameters.h"
#include "model/instrument/TestValues.h"
#include "services/AutomaticChange.h"

static constexpr int synthModule = 1;

static juce::ValueTree getPresetState (DesignerHost& host)
{
    auto* preset = host.getCurrentPreset();
    return preset != nullptr ? preset->getPresetState() : juce::ValueTree();
}

TestSound::TestSound (DesignerHost& host, juce::ValueTree project)
    : projectState (std::move (project)), preset (getPresetState (host)), moduleBefore (host.getActiveAudioModule())
{
    if (! preset.isValid())
        return;

    const auto usesSynth = moduleBefore == synthModule || preset[IDs::synthEnabled];
    writeTestValues (preset, usesSynth);

    if (usesSynth)
        host.setActiveAudioModule (synthModule);

    projectState.addListener (this);
}

TestSound::~TestSound()    { returnValues(); }

void TestSound::returnValues()
{
    projectState.removeListener (this);
    removeTestValues (projectState);
}

void TestSound::valueTreePropertyChanged (juce::ValueTree& node, const juce::Identifier& property)
{
    if (node.hasType (IDs::PRESET) && ! AutomaticChange::isUnderway())
        keepMovedValue (node, property);
}

void TestSound::end (DesignerHost& host)
{
    const auto isAsItWasLeft = preset[IDs::synthEnabled] && getPresetState (host) == preset && host.getActiveAudioModule() == synthModule;
    returnValues();

    if (isAsItWasLeft)
        host.setActiveAudioModule (moduleBefore);
}
