#pragma once

struct DesignerHost;

/** While it lives, the current preset has the test values and, if it uses the synthesiser, plays on that alone. */
class TestSound final : private juce::ValueTree::Listener
{
public:
    TestSound (DesignerHost&, juce::ValueTree project);

    /** The user's values return, also in presets that were copied meanwhile. */
    ~TestSound() override;

    /** The same, and the engine plays as it did before, unless something else has switched it since. */
    void end (DesignerHost&);

private:
    void valueTreePropertyChanged (juce::ValueTree&, const juce::Identifier&) override;
    void returnValues();

    juce::ValueTree projectState, preset;
    int moduleBefore;

    JUCE_DECLARE_NON_COPYABLE (TestSound)
};
