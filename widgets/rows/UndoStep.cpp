#include "widgets/rows/UndoStep.h"

#include "services/RUndoManager.h"

UndoStep::UndoStep (juce::String stepName) : name (std::move (stepName))
{
    RUndoManager::newTransaction (name);
}

UndoStep::~UndoStep()
{
    if (auto* history = RUndoManager::getInstanceWithoutCreating(); history != nullptr)
        if (history->getCurrentTransactionName() == name)
            history->beginNewTransaction();
}

void UndoStep::resume() const
{
    if (RUndoManager::get()->getCurrentTransactionName() != name)
        RUndoManager::newTransaction (name);
}
