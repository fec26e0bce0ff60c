#pragma once

#include "model/instrument/Catalogue.h"
#include "widgets/rows/RowTable.h"

class GUIView;

// What a control drives or shows

RowSpec getLinkChooserRow (GUIView&, ParameterKind);

/** Of knobs and faders: a continuous parameter, or a setting of one of the current preset's layers. */
RowTable getSliderLinkRows (const juce::ValueTree& control, GUIView&);

/** Of buttons and labels. */
RowSpec getToggleLinkRow();

/** Range and channel. */
RowTable getMeterRows();

/** Appends "No Link" and each setting of each of the preset's layers; nothing for an invalid preset. */
void generateLayerLinkOptions (juce::StringArray& texts, juce::Array<juce::var>& values, const juce::ValueTree& preset);
