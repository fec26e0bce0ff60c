#pragma once

/** While one lives, what its thread changes in a project is the program's doing and no work of the user's: defaults
    that are filled in, values that are only borrowed.
*/
class AutomaticChange
{
public:
    AutomaticChange() noexcept    { ++depth; }
    ~AutomaticChange()            { --depth; }

    static bool isUnderway() noexcept    { return depth > 0; }

private:
    static inline thread_local int depth = 0;

    JUCE_DECLARE_NON_COPYABLE (AutomaticChange)
};
