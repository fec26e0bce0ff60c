#include "tests/AssertionWatch.h"

static std::atomic<const char*> toleratedFile { nullptr };

AssertionWatch::ScopedTolerance::ScopedTolerance (const char* fileName)    { toleratedFile = fileName; }
AssertionWatch::ScopedTolerance::~ScopedTolerance()                        { toleratedFile = nullptr; }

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
        if (const auto* file = toleratedFile.load(); file != nullptr && text.find (file) != text.npos)
            return character;

        ++numAssertions;
    }

    console->sputn (text.data(), (std::streamsize) text.size());
    return character;
}
