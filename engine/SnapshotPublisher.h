#pragma once

#include "engine/EngineSnapshot.h"
#include "model/Handover.h"
#include "model/InstrumentParameters.h"

/** Follows the instrument on the message thread: whenever the structure of the selected preset changes, it reads the
    sample files that are new and hands the audio thread a fresh EngineSnapshot. */
class SnapshotPublisher final
{
public:
    explicit SnapshotPublisher (InstrumentParameters&);

    /** Audio thread, once a block. Null without a preset. */
    EngineSnapshot* read() noexcept     { return snapshots.read(); }

private:
    Handover<EngineSnapshot> snapshots;
};
