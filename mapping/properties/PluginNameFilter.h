#pragma once

/** Lets only ASCII letters, digits and commas into the plug-in's name. */
class PluginNameFilter final : public juce::TextEditor::InputFilter
{
public:
    juce::String filterNewText (juce::TextEditor&, const juce::String& newInput) override
    {
        return newInput.retainCharacters ("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789,");
    }
};
