#include "services/FileFingerprint.h"
#include "tests/support/ScopedHome.h"

struct FileFingerprintTests final : public juce::UnitTest
{
    FileFingerprintTests() : juce::UnitTest ("Fingerprints of files", "services") {}

    void runTest() override
    {
        beginTest ("a fingerprint is the standard's on every computer: songs keep it for good");

        const ScopedHome home;

        struct Case { juce::String text; const char* fingerprint; };

        for (const auto& c : { Case { {}, "ef46db3751d8e999" }, Case { "a", "d24ec4f1a98c6e5b" }, Case { "abc", "44bc2cf5ad770999" },
                               Case { "Nobody inspects the spammish repetition", "fbcea83c8a378bf1" },
                               Case { juce::String::repeatedString ("0123456789", 60001), "232004035e075423" } })
            expectEquals (getFingerprint (home.createFile ("file", c.text)), juce::String (c.fingerprint));

        beginTest ("there is none of what can't be read to its end");

        expectEquals (getFingerprint (home.folder.getChildFile ("gone")), juce::String());
        expectEquals (getFingerprint (home.createFile ("file"), [] { return true; }), juce::String());
    }
};

static FileFingerprintTests fileFingerprintTests;
