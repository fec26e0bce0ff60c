#pragma once

#include "model/IDs.h"
#include "model/interface/InterfaceTree.h"

/** An interface with controls of many kinds, containers and a layer, all heaped in its top left corner. */
inline juce::ValueTree createMixedInterface()
{
    auto gui = createGUIState();

    for (const auto create : { createKnobState, createFaderState, createButtonState, createDropDownState,
                               createMeterState, createVUMeterState, createSpectrumAnalyzerState, createMidiMeterState,
                               createVendorButtonState, createVisualEQState, createExpansionBrowserState })
        gui.appendChild (create (0, 1, 10, 10, 1000, 492), nullptr);

    gui.appendChild (createTabbedContainerState (0, 1, 10, 10, 300, 200), nullptr);
    gui.appendChild (createLabelState (0, 1, 10, 10, 1000, 492, 15.0f, "Label"), nullptr);
    gui.appendChild ({ IDs::PanelContainer, { { IDs::panelId, "P" }, { IDs::width, 200 }, { IDs::height, 150 } } }, nullptr);
    gui.appendChild ({ IDs::LAYERS, {}, { { IDs::LAYER, { { IDs::layerID, "L" }, { IDs::opacity, 0.5 } } } } }, nullptr);

    for (auto control : gui)
        control.setProperty (IDs::layerID, "L", nullptr);

    gui.getChild (1).setProperty (IDs::parentPanelId, "P", nullptr);
    return gui;
}
