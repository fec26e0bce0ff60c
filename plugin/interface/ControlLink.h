#pragma once

/** What the link of a control in the designed interface stands for. */
namespace ControlLink
{
    /** The control's link id; empty when it is linked to nothing. */
    juce::String getId (const juce::ValueTree& control);

    /** The name of the parameter that the link means. Other links stay as they are: the plug-in keeps a value for each. */
    juce::String getParameter (const juce::ValueTree& control);

    bool isToggleParameter (const juce::ValueTree& control);
    bool isPresetSelector (const juce::ValueTree& dropDown);
    bool isExpansionSelector (const juce::ValueTree& dropDown);

    // A button or label can say by its link, text or name that it opens a browser
    bool isPresetBrowserToggle (const juce::ValueTree& control);
    bool isExpansionBrowserToggle (const juce::ValueTree& control);
}
