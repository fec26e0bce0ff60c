#pragma once

/** One control that comes linked to an effect parameter. */
struct FXComponentItem
{
    juce::String name, category, linkedParameter, componentType, description;

    /** What the canvas builds the control from. */
    juce::var createDragDescription() const;
};

/** The controls under one header. Their own categories may be finer. */
struct FXComponentCategory
{
    juce::String title;
    juce::Colour colour;
    std::vector<FXComponentItem> items;
};

struct FXTemplateItem
{
    juce::String name, description;
};

/** Several linked controls that are dropped together. */
struct FXModuleItem
{
    juce::String name, category, description;
    juce::StringArray components; // parameter ids
    bool hasContainer;

    juce::var createDragDescription() const;
};

// What the effect palette offers, in its order
const std::vector<FXComponentCategory>& getFXComponentCategories();
const std::vector<FXTemplateItem>& getFXTemplateItems();
const std::vector<FXModuleItem>& getFXModuleItems();
