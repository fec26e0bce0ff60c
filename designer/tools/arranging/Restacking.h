#pragma once

enum class Towards { front, back };
enum class Distance { oneLayer, allTheWay };

/** Moves these controls in front of others or behind them; among themselves they stay as they lie. A control that shares its
    layer gets one of its own first, and a layer joins the group of its new neighbour. Undoable; opens no transaction. */
void restack (const juce::ValueTree& gui, const std::vector<juce::ValueTree>& controls, Towards, Distance);
