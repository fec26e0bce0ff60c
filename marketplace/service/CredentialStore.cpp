#include "marketplace/service/CredentialStore.h"

#if JUCE_MAC
 #define Point CarbonPoint // names that the framework has too
 #define Component CarbonComponent
 #include <Security/Security.h>
 #undef Point
 #undef Component
#elif JUCE_WINDOWS
 #include <windows.h>
 #include <wincred.h>
#endif

namespace
{
#if JUCE_MAC

    class SystemStore final : public CredentialStore
    {
    public:
        explicit SystemStore (const juce::String& entryName) : name (entryName) {}

        juce::String read() const override
        {
            const auto query = createQuery();
            CFDictionarySetValue (query.get(), kSecReturnData, kCFBooleanTrue);
            CFTypeRef found = nullptr;

            if (SecItemCopyMatching (query.get(), &found) != errSecSuccess || found == nullptr)
                return {};

            const Owned<CFDataRef> data (static_cast<CFDataRef> (found));
            return juce::String::fromUTF8 (reinterpret_cast<const char*> (CFDataGetBytePtr (data.get())),
                                           (int) CFDataGetLength (data.get()));
        }

        bool write (const juce::String& key) override
        {
            const auto query = createQuery();

            if (key.isEmpty())
            {
                const auto status = SecItemDelete (query.get());
                return status == errSecSuccess || status == errSecItemNotFound;
            }

            const Owned<CFDataRef> data (CFDataCreate (nullptr, reinterpret_cast<const UInt8*> (key.toRawUTF8()),
                                                       (CFIndex) key.getNumBytesAsUTF8()));
            const auto change = createDictionary();
            CFDictionarySetValue (change.get(), kSecValueData, data.get());

            if (const auto status = SecItemUpdate (query.get(), change.get()); status != errSecItemNotFound)
                return status == errSecSuccess;

            CFDictionarySetValue (query.get(), kSecValueData, data.get());
            return SecItemAdd (query.get(), nullptr) == errSecSuccess;
        }

    private:
        struct Release
        {
            void operator() (CFTypeRef object) const    { CFRelease (object); }
        };

        template <typename Reference>
        using Owned = std::unique_ptr<std::remove_pointer_t<Reference>, Release>;

        static Owned<CFMutableDictionaryRef> createDictionary()
        {
            return Owned<CFMutableDictionaryRef> (CFDictionaryCreateMutable (nullptr, 0, &kCFTypeDictionaryKeyCallBacks,
                                                                             &kCFTypeDictionaryValueCallBacks));
        }

        Owned<CFMutableDictionaryRef> createQuery() const
        {
            auto query = createDictionary();
            CFDictionarySetValue (query.get(), kSecClass, kSecClassGenericPassword);
            CFDictionarySetValue (query.get(), kSecAttrService, CFSTR ("Vantrel"));
            CFDictionarySetValue (query.get(), kSecAttrAccount, Owned<CFStringRef> (name.toCFString()).get());
            return query;
        }

        const juce::String name;
    };

#elif JUCE_WINDOWS

    class SystemStore final : public CredentialStore
    {
    public:
        explicit SystemStore (const juce::String& entryName) : name (entryName) {}

        juce::String read() const override
        {
            PCREDENTIALW found = nullptr;

            if (! CredReadW (target, CRED_TYPE_GENERIC, 0, &found))
                return {};

            const auto key = juce::String::fromUTF8 (reinterpret_cast<const char*> (found->CredentialBlob),
                                                     (int) found->CredentialBlobSize);
            CredFree (found);
            return key;
        }

        bool write (const juce::String& key) override
        {
            if (key.isEmpty())
                return CredDeleteW (target, CRED_TYPE_GENERIC, 0) || GetLastError() == ERROR_NOT_FOUND;

            CREDENTIALW entry {};
            entry.Type = CRED_TYPE_GENERIC;
            entry.TargetName = const_cast<LPWSTR> (target);
            entry.CredentialBlob = reinterpret_cast<LPBYTE> (const_cast<char*> (key.toRawUTF8()));
            entry.CredentialBlobSize = (DWORD) key.getNumBytesAsUTF8();
            entry.Persist = CRED_PERSIST_LOCAL_MACHINE;
            return CredWriteW (&entry, 0) != FALSE;
        }

    private:
        const juce::String name, path = "Vantrel/" + name;
        const wchar_t* const target = path.toWideCharPointer();
    };

#else

    class SystemStore final : public CredentialStore
    {
    public:
        explicit SystemStore (const juce::String&) {}

        juce::String read() const override
        {
            const juce::ScopedLock scope (lock);
            return stored;
        }

        bool write (const juce::String& key) override
        {
            const juce::ScopedLock scope (lock);
            stored = key;
            return true;
        }

    private:
        juce::CriticalSection lock;
        juce::String stored;
    };

#endif
}

CredentialStore& CredentialStore::get (Entry entry)
{
    static SystemStore marketplace ("CobaltForge API key"), buildService ("Export build service token");
    return entry == marketplaceKey ? marketplace : buildService;
}
