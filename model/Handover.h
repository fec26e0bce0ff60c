#pragma once

#include <juce_core/juce_core.h>

/** Hands finished, reference-counted objects from the message thread to one reading thread,
    which never waits, frees or allocates. An object belongs to one Handover only. */
template <typename Type>
class Handover
{
public:
    using Ptr = juce::ReferenceCountedObjectPtr<Type>;

    /** Message thread. Older objects stay alive until nobody uses them. */
    void publish (Ptr newest)
    {
        current.store (newest.get());

        if (newest != nullptr && std::find (kept.begin(), kept.end(), newest) == kept.end())
            kept.push_back (std::move (newest));

        collect();
    }

    /** The reading thread, once a block. Null when nothing was published; the object is good until the next read().
        Whoever needs it longer keeps a Ptr: dropping that never frees, because this Handover holds one too. */
    Type* read() noexcept
    {
        for (;;)
        {
            auto* candidate = current.load();
            inUse.store (candidate);

            if (current.load() == candidate) // else it may have been freed before collect() could see that we want it
                return candidate;
        }
    }

    /** Message thread: frees what neither the reader nor any other owner holds. */
    void collect()
    {
        const auto* newest = current.load();
        const auto* reading = inUse.load(); // before the counts: the reader takes its references while it reads

        std::erase_if (kept, [=] (const Ptr& object)
        {
            return object.get() != newest && object.get() != reading && object->getReferenceCount() == 1;
        });
    }

    /** Message thread: whether objects wait for a collect() that finds them unused. */
    bool hasOlderObjects() const noexcept    { return kept.size() > (current.load() != nullptr ? 1 : 0); }

private:
    std::atomic<Type*> current { nullptr }, inUse { nullptr };
    std::vector<Ptr> kept; // newest last
};
