#include "editors/synth/SynthEditorPanel.h"

#include "controls/rows/CatalogueRows.h"
#include "editors/panel/FrequencyRows.h"
#include "editors/panel/SectionKeywords.h"
#include "engine/AudioModuleManager.h"
#include "model/IDs.h"

namespace
{
    constexpr int tallRowHeight = 34;

    std::unique_ptr<PropertyRow> createPowerToggle (const PropertyRow::Target& target)
    {
        auto row = Rows::parameter() (target);
        row->setPreferredHeight (tallRowHeight);
        return row;
    }

    struct Section
    {
        const char* title;
        RowTable rows;
    };

    const std::vector<Section>& getSections()
    {
        static const std::vector<Section> sections
        {
            { "CORE",     { { "Synth Enabled",    IDs::synthEnabled,   createPowerToggle },
                            { "Synth Mode",       IDs::synthMode,      Rows::parameter() },
                            { "Number of Voices", IDs::numVoices,      Rows::parameter() },
                            { "Glide Time",       IDs::glideTime,      Rows::parameter ("s") },
                            { "Pitch Bend Range", IDs::pitchBendRange, Rows::parameter() } } },
            { "ENVELOPE", { { "Attack",           IDs::attack,         Rows::parameterBar() },
                            { "Decay",            IDs::decay,          Rows::parameterBar() },
                            { "Sustain",          IDs::sustain,        Rows::parameterBar() },
                            { "Release",          IDs::release,        Rows::parameterBar() } } },
            { "FILTER",   { { "Filter Type",      IDs::filterType,     Rows::parameter() },
                            { "Slope",            IDs::filterSlope,    Rows::parameter() },
                            { "Cutoff",           IDs::filterCutoff,   Rows::frequency (0.0, 1.0) } } },
            { "EFFECTS",  { { "Drive Enabled",    IDs::driveOnOff,     createPowerToggle },
                            { "Drive Amount",     IDs::drive,          Rows::parameter ("dB") },
                            { "Chorus Mix",       IDs::chorusMix,      Rows::parameter ("%") },
                            { "Chorus Rate",      IDs::chorusRate,     Rows::parameter ("Hz") },
                            { "Delay Mix",        IDs::delayMix,       Rows::parameter ("%") },
                            { "Delay Time",       IDs::delayTimeMSec,  Rows::parameter ("ms") },
                            { "Delay Sync",       IDs::delaySync,      createPowerToggle },
                            { "Delay Division",   IDs::delayDivision,  Rows::parameter() },
                            { "Reverb Mix",       IDs::reverbMix,      Rows::parameter ("%") },
                            { "Reverb Size",      IDs::reverbSize,     Rows::parameter ("%") } } },
            { "OUTPUT",   { { "Output Gain",      IDs::gain,           Rows::parameter ("dB") },
                            { "Limiter",          IDs::limiterOnOff,   createPowerToggle } } }
        };

        return sections;
    }

    /** A row over something that isn't in the project. */
    std::unique_ptr<PropertyRow> createEngineRow (const juce::String& label, const RowKind& kind, std::function<juce::var()> reader,
                                                  std::function<void (const juce::var&)> writer)
    {
        auto row = createRow ({}, { label, {}, kind });
        row->reader = std::move (reader);
        row->writer = std::move (writer);
        row->setPreferredHeight (tallRowHeight);
        return row;
    }
}

SynthEditorPanel::SynthEditorPanel() : ParameterPanel ("Synth Parameters", { "SynthEditor", SectionStates::OtherValues::closed }) {}

void SynthEditorPanel::setAudioModuleManager (AudioModuleManager* engine)
{
    audioModuleManager = engine;
    rebuildPropertyPanel();
}

void SynthEditorPanel::setPresetState (const juce::ValueTree& preset)
{
    ParameterPanel::setPresetState (preset);
    propertyPanel.refreshAll();
}

void SynthEditorPanel::valueTreePropertyChanged (juce::ValueTree& changed, const juce::Identifier& property)
{
    if (changed == presetState && (property == IDs::synthEnabled || property == IDs::toggleHybridMode))
        triggerAsyncUpdate(); // the engine may hear of it after this panel
}

//==============================================================================
void SynthEditorPanel::addSections()
{
    hybridMix = 0.5f;

    for (const auto& section : getSections())
    {
        const auto isCore = &section == &getSections().front();
        auto rows = createRows (presetState, section.rows,
                                [this] (const juce::Identifier& property) { pick (property.toString()); });

        if (isCore && audioModuleManager != nullptr)
        {
            rows.insert (1, createHybridModeRow());
            rows.insert (2, createHybridMixRow());
        }

        addSection (section.title, rows, isCore);
    }
}

juce::PropertyComponent* SynthEditorPanel::createHybridModeRow()
{
    const auto isHybrid = [this] { return audioModuleManager->moduleType == AudioModuleManager::hybridModule; };

    auto row = createEngineRow ("Hybrid Mode", Rows::toggle(), isHybrid, [this] (const juce::var& isOn)
    {
        audioModuleManager->switchHybridMode (isOn);
        presetState.setProperty (IDs::toggleHybridMode, isOn, nullptr); // else the export would leave the samples out

        if ((bool) isOn)
            hybridMix = 0.5f;

        propertyPanel.refreshAll();
    });

    row->onPress = [this] { pick (IDs::synthEnabled.toString()); };
    return row.release();
}

juce::PropertyComponent* SynthEditorPanel::createHybridMixRow()
{
    auto row = createEngineRow ("Hybrid Mix (Synth)", Rows::slider ({ 0, 1, 0.001 }), [this] { return hybridMix; },
                                [this] (const juce::var& mix)
    {
        hybridMix = mix;
        audioModuleManager->setHybridMode (true, hybridMix, 1.0f - hybridMix);
    });

    row->onPress = [this] { pick (IDs::synthEnabled.toString()); };
    return row.release();
}

//==============================================================================
void SynthEditorPanel::navigateToParameter (const juce::String& linkID)
{
    static const std::vector<SectionKeywords> keywords
    {
        { { "voice", "glide", "pitch", "mode" },       "CORE" },
        { { "osc", "wave", "pulse", "synth" },         {} },
        { { "attack", "decay", "sustain", "release" }, "ENVELOPE" },
        { { "lfo", "arp" },                            {} },
        { { "filter", "cutoff", "slope" },             "FILTER" },
        { { "drive", "chorus", "delay", "reverb" },    "EFFECTS" },
        { { "gain", "limiter", "output" },             "OUTPUT" }
    };

    if (const auto title = findSectionTitle (keywords, linkID); title.isNotEmpty())
        openSection (title);
}
