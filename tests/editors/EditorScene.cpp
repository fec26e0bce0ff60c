/*
 * Puts the layer column and both dock panels into one window and gives tests the means to work
 * them: rows are found by path, changed through their own widgets, and the resulting instrument is
 * rendered and compared by ear-like measure. The static undo history is cleared at both ends of a
 * scene, so no steps pass from one to the next.
 */
#include "tests/editors/EditorScene.h"

#include "tests/support/ComponentSearch.h"

EditorScene::EditorScene()
{
    RUndoManager::get()->clearUndoHistory();

    for (auto* column : std::initializer_list<juce::Component*> { &synthEditor.leftTabs, &fxPanel, &synthPanel })
    {
        // The number of children already added gives the place: x is 0, 360, then 720, and the
        // last column ends at 1080, inside the window's 1100.
        column->setBounds (window.getNumChildComponents() * 360, 0, 360, window.getHeight());
        window.addAndMakeVisible (column);
    }
}

// Runs before the members are destroyed, so the undo steps go while the trees they refer to still
// exist.
EditorScene::~EditorScene()    { RUndoManager::get()->clearUndoHistory(); }

void EditorScene::showPreset()
{
    fxPanel.setPresetState (preset);
    synthPanel.setPresetState (preset);
}

void EditorScene::click (juce::Component& target)
{
    mouse.click (window.getLocalPoint (&target, target.getLocalBounds().getCentre()));
}

//==============================================================================
juce::String getPath (const PropertyRow& row)
{
    const auto section = row.getParentComponent()->getName();
    return (section.isEmpty() ? row.getNode().getType().toString() : section) + "/" + row.getName();
}

// Returns the first exact match and throws if there is none, so callers can use the reference
// unchecked.
PropertyRow& findRow (juce::Component& parent, const juce::String& path)
{
    for (auto* row : findAll<PropertyRow> (parent))
        if (getPath (*row) == path)
            return *row;

    throw std::runtime_error ("No row " + path.toStdString());
}

void changeRow (PropertyRow& row)
{
    if (auto* slider = findComponent<juce::Slider> (row))
    {
        // Works on the slider's length, so skewed ranges are covered. From above 0.45 it goes to
        // 0.2, otherwise to 0.7, which is a move of at least a quarter of the length, apart from
        // snapping.
        const auto isHigh = slider->valueToProportionOfLength (slider->getValue()) > 0.45;
        slider->setValue (slider->proportionOfLengthToValue (isHigh ? 0.2 : 0.7), juce::sendNotificationSync);
    }
    else if (auto* list = findComponent<juce::ComboBox> (row))
    {
        list->setSelectedItemIndex (list->getSelectedItemIndex() == 0 ? 1 : 0, juce::sendNotificationSync);
    }
    else
    {
        // Calls the handler itself, at once; the button's own toggle state isn't changed by this.
        findChild<juce::Button> (row).onClick();
    }
}

juce::String getOpenSections (juce::Component& panel)
{
    const auto& sections = findChild<juce::PropertyPanel> (panel);
    juce::StringArray open;

    for (int i = 0; i < sections.getSectionNames().size(); ++i)
        if (sections.isSectionOpen (i))
            open.add (sections.getSectionNames()[i]);

    return open.joinIntoString (", ");
}

//==============================================================================
juce::AudioBuffer<float> renderPhrase (const juce::ValueTree& instrument, double seconds)
{
    using Player = TestInstrument;

    Player player;
    player.engine.instrumentParameters.loadState (instrument.createCopy());
    player.reload();

    // The default 0.4 s gives 17640 samples: the bend comes at 8820 and the notes end at 13230,
    // which leaves the last quarter for their release.
    const auto length = juce::roundToInt (seconds * 44100.0);

    return player.play (length, { { 0, Player::on (36) }, { 1500, Player::on (55) }, { 3000, Player::on (76) },
                                  { length / 2, juce::MidiMessage::pitchWheel (1, 12000) },
                                  { length * 3 / 4, juce::MidiMessage::allNotesOff (1) } });
}

bool soundsDifferent (const juce::AudioBuffer<float>& a, const juce::AudioBuffer<float>& b)
{
    const auto audible = 0.001f * a.getMagnitude (0, a.getNumSamples()); // 60 dB below the peak

    for (int channel = 0; channel < a.getNumChannels(); ++channel)
        for (int i = 0; i < a.getNumSamples(); ++i)
            if (std::abs (a.getSample (channel, i) - b.getSample (channel, i)) > audible)
                return true;

    return false;
}

void setProperties (juce::ValueTree node, const juce::String& assignments)
{
    // Splits at white space, so a value can't contain any, and is stored as text. Empty tokens, as
    // from a leading space, are skipped.
    for (const auto& assignment : juce::StringArray::fromTokens (assignments, false))
        if (assignment.isNotEmpty())
            node.setProperty (assignment.upToFirstOccurrenceOf ("=", false, false),
                              assignment.fromFirstOccurrenceOf ("=", false, false), nullptr);
}
