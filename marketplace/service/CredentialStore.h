#pragma once

/** Keeps a key to a web service out of files: in the keychain on macOS, the credential manager on Windows, elsewhere in
    memory until the program ends. Any thread. */
class CredentialStore
{
public:
    virtual ~CredentialStore() = default;

    enum Entry { marketplaceKey, buildServiceToken };

    /** That of this system. */
    static CredentialStore& get (Entry = marketplaceKey);

   #if JUCE_MAC || JUCE_WINDOWS
    static constexpr bool outlastsProgram = true;
   #else
    static constexpr bool outlastsProgram = false;
   #endif

    /** Empty when there is none, or the system refuses. */
    virtual juce::String read() const = 0;

    /** An empty key removes the entry. False when the system refuses. */
    virtual bool write (const juce::String& key) = 0;
};
