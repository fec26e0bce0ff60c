#include "designer/canvas/ContainerIds.h"
#include "designer/canvas/ControlCreation.h"
#include "designer/canvas/GUIView.h"
#include "model/interface/ControlBounds.h"
#include "model/interface/InterfaceTree.h"
#include "model/interface/InterfaceVisibility.h"
#include "model/visualeq/VisualEQIDs.h"
#include "services/FileUtil.h"
#include "services/RUndoManager.h"
#include "widgets/rows/UndoStep.h"

namespace
{
    using New = NewControl;
    using Type = ControlType;

    struct Recipe
    {
        New what;
        Type type;
        const char* layerName;
        bool layerIsNumbered;
        juce::ValueTree (*build) (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight);
    };

    juce::ValueTree buildCheckbox (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        const auto assets = FileUtil::getAssetsFile();
        auto node = createButtonState (index, compIndex, x, y, canvasWidth, canvasHeight);

        return node.setProperty (IDs::w, 28, nullptr)
                   .setProperty (IDs::h, 28, nullptr)
                   .setProperty (IDs::onImageName, "default_checkbox_on", nullptr)
                   .setProperty (IDs::onImagePath, assets.getChildFile ("default_checkbox_on.png").getFullPathName(), nullptr)
                   .setProperty (IDs::offImageName, "default_checkbox_off", nullptr)
                   .setProperty (IDs::offImagePath, assets.getChildFile ("default_checkbox_off.png").getFullPathName(), nullptr)
                   .setProperty (IDs::toggle, true, nullptr)
                   .setProperty (IDs::controlRole, "checkbox", nullptr);
    }

    juce::ValueTree buildLabel (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        return createLabelState (index, compIndex, x, y, canvasWidth, canvasHeight, 15.0f, "Label");
    }

    juce::ValueTree buildStaticImage (int index, int compIndex, int x, int y, int, int)
    {
        return createStaticImageState (index, compIndex, x, y, 300, 300);
    }

    juce::ValueTree buildTabbedContainer (int index, int compIndex, int x, int y, int, int)
    {
        return createTabbedContainerState (index, compIndex, x, y, 400, 300);
    }

    juce::ValueTree buildVisualEQ (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        return createVisualEQState (index, compIndex, x, y, canvasWidth, canvasHeight)
                   .setProperty (IDs::linkID, "visualEQEnabled", nullptr)
                   .setProperty (Vantrel::VisualEQIDs::useOpenGL, false, nullptr);
    }

    juce::ValueTree buildExpansionBrowser (int, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        return createExpansionBrowserState (0, compIndex, x, y, canvasWidth, canvasHeight)
            .setProperty (IDs::browserMode, "expansion", nullptr);
    }

    juce::ValueTree buildPresetBrowser (int, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        return createExpansionBrowserState (0, compIndex, x, y, canvasWidth, canvasHeight)
            .setProperty (IDs::browserMode, "preset", nullptr);
    }

    juce::ValueTree buildPanel (int index, int, int x, int y, int, int)
    {
        return { IDs::PanelContainer, { { IDs::index, index },
                                        { IDs::x, x },
                                        { IDs::y, y },
                                        { IDs::width, 200 },
                                        { IDs::height, 150 },
                                        { IDs::title, "Panel " + juce::String (index + 1) },
                                        { IDs::expanded, true },
                                        { IDs::visible, true },
                                        { IDs::panelId, juce::Uuid().toString() },
                                        { IDs::panelToggleGroup, "" } } };
    }

    juce::ValueTree buildLed (int index, int, int x, int y, int, int)
    {
        return { IDs::LED, { { IDs::x, x }, { IDs::y, y }, { IDs::w, 50 }, { IDs::h, 50 }, { IDs::ledIndex, index } } };
    }

    /** In the order of NewControl. */
    const Recipe recipes[]
    {
        { New::knob,             Type::knob,            "Knob",              true,  createKnobState },
        { New::fader,            Type::fader,           "Fader",             true,  createFaderState },
        { New::button,           Type::button,          "Button",            true,  createButtonState },
        { New::checkbox,         Type::button,          "Checkbox",          true,  buildCheckbox },
        { New::dropDown,         Type::dropDown,        "DropDown",          true,  createDropDownState },
        { New::label,            Type::label,           "Label",             true,  buildLabel },
        { New::meter,            Type::meter,           "Meter",             true,  createMeterState },
        { New::expansionBrowser, Type::browser,         "Expansion Browser", false, buildExpansionBrowser },
        { New::presetBrowser,    Type::browser,         "Preset Browser",    false, buildPresetBrowser },
        { New::vuMeter,          Type::vuMeter,         "VU Meter",          true,  createVUMeterState },
        { New::analyzer,         Type::analyzer,        "Analyzer",          true,  createSpectrumAnalyzerState },
        { New::keyboard,         Type::keyboard,        "Keyboard",          true,  createKeyboardState },
        { New::drumPad,          Type::drumPad,         "DrumPad",           true,  createDrumPadState },
        { New::midiMeter,        Type::midiMeter,       "MIDI Meter",        true,  createMidiMeterState },
        { New::vendorButton,     Type::vendorButton,    "Vendor Button",     true,  createVendorButtonState },
        { New::staticImage,      Type::staticImage,     "Image",             true,  buildStaticImage },
        { New::visualEQ,         Type::visualEQ,        "Visual EQ",         false, buildVisualEQ },
        { New::tabbedContainer,  Type::tabbedContainer, "Tabbed Container",  true,  buildTabbedContainer },
        { New::panelContainer,   Type::panelContainer,  "Panel",             true,  buildPanel },
        { New::led,              Type::led,             "LED",               true,  buildLed }
    };

    static_assert (std::size (recipes) == (size_t) New::numKinds);

    bool holdsTab (const juce::ValueTree& gui, const juce::String& tabId)
    {
        for (const auto& child : gui)
            if (child.getChildWithName (IDs::TABS).getChildWithProperty (IDs::tabId, tabId).isValid())
                return true;

        return false;
    }

    /** The builder counts containers, so after a deletion it can name a tab like one that exists. */
    void makeTabsUnique (const juce::ValueTree& gui, const juce::ValueTree& newNode)
    {
        for (auto tab : newNode.getChildWithName (IDs::TABS))
            if (holdsTab (gui, tab[IDs::tabId]))
                tab.setProperty (IDs::tabId, juce::Uuid().toString(), nullptr);
    }
}

juce::ValueTree ControlCreation::create (NewControl what, int x, int y)
{
    const auto& recipe = recipes[(size_t) what];
    jassert (recipe.what == what);
    const auto index = (int) canvas.getControls (recipe.type).size();

    auto node = recipe.build (index, 0, x, y, canvas.getWidth(), canvas.getHeight());
    makeTabsUnique (canvas.getGUIState(), node);
    add (node, recipe.layerName + (recipe.layerIsNumbered ? " " + juce::String (index + 1) : juce::String()));
    return node;
}

void ControlCreation::add (juce::ValueTree node, const juce::String& layerName)
{
    auto& gui = canvas.getGUIState();

    if (! gui.isValid())
        return;

    const auto name = layerName.isNotEmpty() ? layerName : LayerTree::getNameFor (node);
    node.setProperty (IDs::layerID, canvas.createLayersForControls ({ name })[0], nullptr);
    keepInsideInterface (node, gui, nullptr);

    gui.appendChild (node, RUndoManager::get());
    canvas.loadControl (node);
    canvas.controlsAdded();
}

void ControlCreation::addCopies (const std::vector<juce::ValueTree>& copies)
{
    const auto addition = canvas.selectAdded();
    const auto pause = canvas.pauseRefresh();
    moveIntoInterface (copies, canvas.getGUIState());

    giveLayers (sortLowestFirst (copies, canvas.getGUIState()), {});

    for (const auto& copy : copies)
        addCopy (copy);

    canvas.controlsAdded();
}

void ControlCreation::giveLayers (const std::vector<juce::ValueTree>& copies, const juce::String& endOfNames)
{
    juce::StringArray names;

    for (const auto& copy : copies)
        names.add (LayerTree::getNameFor (copy)
                   + (findControlKind (copy)->type == ControlType::panelContainer ? juce::String() : endOfNames));

    const auto ids = canvas.createLayersForControls (names);

    for (size_t i = 0; i < copies.size(); ++i)
        juce::ValueTree (copies[i]).setProperty (IDs::layerID, ids[(int) i], nullptr);
}

void ControlCreation::addCopy (juce::ValueTree copy)
{
    const auto& kind = *findControlKind (copy);

    if (kind.type != ControlType::visualEQ && kind.type != ControlType::browser)
        copy.setProperty (kind.indexProperty, (int) canvas.getControls (kind.type).size(), nullptr);

    keepInsideInterface (copy, canvas.getGUIState(), nullptr);
    canvas.getGUIState().appendChild (copy, RUndoManager::get());
    canvas.loadControl (copy);
}

/** Members go with their container when that is copied too. */
void ControlCreation::placeBeside (const std::vector<juce::ValueTree>& controls, std::vector<juce::ValueTree>& copies) const
{
    const auto containers = findContainersWithin (controls);

    for (size_t i = 0; i < copies.size(); ++i)
    {
        auto& copy = copies[i];
        const auto isPanel = findControlKind (copy)->type == ControlType::panelContainer;

        if (isPanel)
            copy.setProperty (IDs::title, LayerTree::getNameFor (copy) + " Copy", nullptr);

        if (containers[i] >= 0)
            continue;

        const auto distance = isPanel ? (int) copy.getProperty (IDs::width, 200) + 20 : (int) copy[IDs::w];
        copy.setProperty (IDs::x, (int) copy[IDs::x] + distance, nullptr);
        keepInsideInterface (copy, canvas.getGUIState(), nullptr);
    }

    for (size_t i = 0; i < copies.size(); ++i)
    {
        auto outermost = i;

        for (size_t depth = 0; containers[outermost] >= 0 && depth < copies.size(); ++depth) // containers can hold each other
            outermost = (size_t) containers[outermost];

        if (outermost == i)
            continue;

        for (const auto& axis : { IDs::x, IDs::y })
        {
            const auto distance = (int) copies[outermost][axis] - (int) controls[outermost][axis];
            copies[i].setProperty (axis, (int) controls[i][axis] + distance, nullptr);
        }
    }
}

void ControlCreation::duplicate (const std::vector<juce::ValueTree>& controls)
{
    if (controls.empty())
        return;

    const UndoStep step (controls.size() == 1 ? "Duplicating component" : "Duplicating components");
    const auto addition = canvas.selectAdded();
    const auto pause = canvas.pauseRefresh();
    std::vector<juce::ValueTree> copies;

    for (const auto& source : controls)
        copies.push_back (source.createCopy());

    placeBeside (controls, copies);
    renewContainerIds (copies, canvas.getGUIState());

    giveLayers (sortLowestFirst (copies, canvas.getGUIState()), " Copy");

    for (const auto& copy : copies)
        addCopy (copy);

    canvas.controlsAdded();
}
