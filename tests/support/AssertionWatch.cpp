#include "tests/support/AssertionWatch.h"

static std::atomic<const AssertionWatch::ScopedTolerance*> tolerance { nullptr };

AssertionWatch::ScopedTolerance::ScopedTolerance (std::initializer_list<const char*> fileNames) : files (fileNames)    { tolerance = this; }
AssertionWatch::ScopedTolerance::~ScopedTolerance()    { tolerance = nullptr; }

AssertionWatch::AssertionWatch() : console (std::cerr.rdbuf (this)) {}
AssertionWatch::~AssertionWatch()    { std::cerr.rdbuf (console); }

int AssertionWatch::overflow (int character)
{
    const std::scoped_lock oneThread (mutex);
    line += (char) character;

    if (character != '\n')
        return character;

    const auto text = std::exchange (line, {});

    if (text.find ("Assertion failure") != text.npos)
    {
        if (const auto* current = tolerance.load())
            for (const auto* file : current->files)
                if (text.find (file) != text.npos)
                    return character;

        ++numAssertions;
    }

    console->sputn (text.data(), (std::streamsize) text.size());
    return character;
}
