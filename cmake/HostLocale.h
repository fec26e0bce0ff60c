#pragma once

// Read before juce_core and juce_gui_basics. A plug-in shares the process's locale with its host, which may write decimal commas:
// JUCE would change that locale whenever it lays out text or reads a key, and write its own numbers by it.

#include <locale>
#include <ostream>

// The stream through which juce::String writes numbers, "std::ostream o (this)". JUCE gives the classic locale to its buffer only.
#define o(buffer) o (buffer); o.imbue (std::locale::classic())

#ifdef __linux__
 #include <cwctype>
 #include <langinfo.h>

/** A locale of our own, next to the process's. */
struct OwnLocale
{
    OwnLocale (int categories, const char* name)
        : handle (newlocale (categories, name, nullptr))
    {
        if (handle == nullptr) // it isn't installed
            handle = newlocale (categories, "C", nullptr);
    }

    ~OwnLocale()    { freelocale (handle); }

    /** The user's language and country are asked of this one. */
    static locale_t getUsers()
    {
        static const OwnLocale locale (LC_ALL_MASK, "");
        return locale.handle;
    }

    /** Knows the letters of all languages, where the process's "C" knows only A to Z. */
    static locale_t getLetters()
    {
        static const OwnLocale locale (LC_CTYPE_MASK, "C.UTF-8");
        return locale.handle;
    }

    static const char* leaveProcessAlone() noexcept    { return nullptr; }

    locale_t handle;
};

 #define setlocale(category, name)    OwnLocale::leaveProcessAlone()
 #define nl_langinfo(item)            nl_langinfo_l (item, OwnLocale::getUsers())
 #define towupper(letter)             towupper_l (letter, OwnLocale::getLetters())
 #define towlower(letter)             towlower_l (letter, OwnLocale::getLetters())
 #define iswspace(letter)             iswspace_l (letter, OwnLocale::getLetters())
 #define iswalpha(letter)             iswalpha_l (letter, OwnLocale::getLetters())
 #define iswalnum(letter)             iswalnum_l (letter, OwnLocale::getLetters())
#endif
