#pragma once

/** The application's one undo history. Message thread only. */
class RUndoManager final : public juce::UndoManager,
                           private juce::DeletedAtShutdown
{
public:
    ~RUndoManager() override;

    /** Made at the first call. */
    static RUndoManager* get();

    void beginNewTransaction (const juce::String& name = {});

    /** Undoable edits from now on belong together, until the next call. */
    static void newTransaction (const juce::String& name);

    /** The same as long as edits go into the same step. */
    int getStepNumber() const noexcept    { return numSteps; }

    /** Change listeners have heard of it when these return. */
    static void undoLast();
    static void redoLast();

    /** Brings deleteInstance(), for the shut-down; nothing may call get() afterwards. */
    JUCE_DECLARE_SINGLETON_INLINE (RUndoManager, false)

private:
    RUndoManager();

    int numSteps = 0;
};
