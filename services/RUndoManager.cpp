#include "services/RUndoManager.h"

// An action counts as its bytes, about 100. However large they are, the last 2,000 steps stay.
static constexpr int maxUnitsToKeep = 1 << 20, minTransactionsToKeep = 2000;

RUndoManager::RUndoManager() : juce::UndoManager (maxUnitsToKeep, minTransactionsToKeep) {}
RUndoManager::~RUndoManager()    { clearSingletonInstance(); }

void RUndoManager::beginNewTransaction (const juce::String& name)
{
    ++numSteps;
    UndoManager::beginNewTransaction (name);
}

RUndoManager* RUndoManager::get()                               { return getInstance(); }
void RUndoManager::newTransaction (const juce::String& name)    { get()->beginNewTransaction (name); }
void RUndoManager::undoLast()                                   { get()->undo(); ++get()->numSteps; get()->dispatchPendingMessages(); }
void RUndoManager::redoLast()                                   { get()->redo(); ++get()->numSteps; get()->dispatchPendingMessages(); }
