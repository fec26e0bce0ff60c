#pragma once

#include "library/browsers/expansions/ExpansionCard.h"
#include "library/expansions/ExpansionManager.h"
#include "widgets/dialogs/FileDialog.h"
#include "widgets/dialogs/JobWindow.h"

class InstrumentParameters;
struct PackFilling;

/** The page of expansion packs: makes them, fills them from the open project, imports and exports their packages. */
class ExpansionBrowser final : public juce::Component,
                               private ExpansionManager::Listener,
                               private ThemeChangeListener
{
public:
    ExpansionBrowser (ExpansionManager&, InstrumentParameters&);
    ~ExpansionBrowser() override;

    /** A message later, after every selection. Null when no pack is selected. */
    std::function<void (Expansion*)> onExpansionSelected;

    void selectExpansion (int index);

    /** Marks the open project's pack, or none. Call it when another project was opened. */
    void selectAppliedExpansion();

    void rebuildCards();

    // What the buttons do
    void showCreateDialog();
    void showEditDialog();
    void showAddPresetsDialog();
    void importExpansionPackage();
    void exportSelectedExpansionPackage();
    void saveSelectedExpansionPackChanges();
    void deleteSelectedExpansion();

    // What follows once the user has chosen
    void importPackage (const juce::File&);
    void exportPackage (const juce::File&);
    void addPresetsToExpansion (Expansion*, const juce::Array<int>& presetIndices, bool includeSkin);

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    struct Action;
    static const std::vector<Action>& getActions();

    Expansion* getSelectedExpansion() const    { return manager.getExpansion (selectedIndex); }
    juce::ValueTree getProject() const;
    void setSelectedIndex (int);
    void followSelectedFolder();
    void refresh();
    void openSelectedFolder();
    void deleteConfirmed();
    void packageUnpacked (const UnpackedPackage&);
    void saveConfirmed();
    void fillExpansion (Expansion*, const juce::Array<int>& presetIndices, bool includeSkin, bool replacesPresets);
    void updatePresetFiles (const Expansion&, const PackFilling&, bool replacesPresets);
    juce::Array<int> getEveryPreset() const;
    juce::String getProjectCode (const Expansion&);
    std::vector<juce::ValueTree> getPresets (const juce::Array<int>& indices) const;
    juce::Array<juce::File> findReplacedFiles (const Expansion&, const std::vector<juce::ValueTree>&, bool addsSkin);
    int findAppliedExpansion();
    void layOutCards();
    void openDialog (const juce::String& title, std::unique_ptr<juce::Component>);
    void closeDialog();

    void expansionListChanged() override;
    void themeChanged() override;

    ExpansionManager& manager;
    InstrumentParameters& instrument;

    juce::Label title { {}, "Expansions" };
    juce::OwnedArray<juce::TextButton> buttons; // one for each action
    juce::Component cardContainer;
    juce::OwnedArray<ExpansionCard> cards;
    juce::Viewport viewport;
    FileDialog chooser;
    AlertBox alertBox;
    JobWindow jobWindow;
    SafePointer<juce::DialogWindow> dialog;

    int selectedIndex = -1;
    juce::File selectedFolder; // finds the pack again when others come and go

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (ExpansionBrowser)
};
