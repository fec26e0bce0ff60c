#pragma once

/** What a browser tells the canvas about the thing that is dragged. */
inline juce::var describeDrag (const juce::String& source, std::initializer_list<juce::NamedValueSet::NamedValue> properties)
{
    auto description = std::make_unique<juce::DynamicObject>();
    description->setProperty ("source", source);

    for (const auto& property : properties)
        description->setProperty (property.name, property.value);

    return description.release();
}
