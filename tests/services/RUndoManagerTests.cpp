#include "services/RUndoManager.h"

struct RUndoManagerTests final : public juce::UnitTest
{
    RUndoManagerTests() : juce::UnitTest ("Undo history", "services") {}

    void runTest() override
    {
        beginTest ("2,000 large steps can be undone");

        juce::ValueTree tree { "GUI" };

        for (int step = 1; step <= 2500; ++step)
        {
            RUndoManager::newTransaction ("Step");

            for (int i = 0; i < 20; ++i)
                tree.setProperty ("p" + juce::String (i), step, RUndoManager::get());
        }

        for (int i = 0; i < 2000; ++i)
            RUndoManager::undoLast();

        expectEquals ((int) tree["p0"], 500);

        RUndoManager::redoLast();
        expectEquals ((int) tree["p19"], 501);
        RUndoManager::deleteInstance();
    }
};

static RUndoManagerTests undoManagerTests;
