#pragma once

/** The value in JSON that may come from anywhere; void when it is none, or nested deeper than the stack should go. */
juce::var parseJson (const juce::String& text);

/** A new object with these members, in this order. */
juce::var createObject (juce::NamedValueSet members);

using JsonKeys = std::initializer_list<const char*>;

/** The first of these members that is there and not null; void when the value is no object or has none of them. */
juce::var getFirstMember (const juce::var& object, JsonKeys);

/** The first of these members whose text isn't empty. Numbers and booleans have one, objects and arrays don't. */
juce::String getObjectString (const juce::var& object, JsonKeys);
