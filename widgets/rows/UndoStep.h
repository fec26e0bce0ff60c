#pragma once

/** One named step of the undo history: what is edited while this lives is taken back together, and nothing else with it.
    A step in which nothing is edited leaves the history as it was. */
class UndoStep
{
public:
    explicit UndoStep (juce::String stepName);
    ~UndoStep();

    /** For a gesture that lasts, before each edit: opens the step again if an undo or another step has come between. */
    void resume() const;

private:
    const juce::String name;

    JUCE_DECLARE_NON_COPYABLE (UndoStep)
};
