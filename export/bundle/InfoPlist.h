#pragma once

/** A macOS bundle's Info.plist: keys, each followed by its value. */

/** The text after the key; empty when there is none. */
juce::String getPlistStringValue (const juce::XmlElement& plist, const juce::String& key);

/** Replaces the key's value, or adds both at the end. */
void setPlistStringValue (juce::XmlElement& plist, const juce::String& key, const juce::String& value);
