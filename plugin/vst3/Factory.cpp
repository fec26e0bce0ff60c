#include "plugin/identity/PluginIdentity.h"
#include "plugin/vst3/ClientIdentity.h"
#include "services/TextDecoding.h"
#undef GetPluginFactory

#define JUCE_VST3HEADERS_INCLUDE_HEADERS_ONLY 1
#include <juce_audio_processors/format_types/juce_VST3Headers.h>

#include <dlfcn.h>
#include <fstream>
#include <sstream>

static std::string readMetadata()
{
    Dl_info module {};

    if (dladdr (reinterpret_cast<const void*> (&readMetadata), &module) == 0 || module.dli_fname == nullptr)
        return {};

    const std::string path (module.dli_fname);
    const auto contents = path.rfind ("/Contents/");

    if (contents == path.npos)
        return {};

    const std::ifstream file (path.substr (0, contents) + "/Contents/Resources/ExportMetadata.json", std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf(); // an iterator would throw when reading fails, and end the host
    return text.str();
}

/** Asked for by static objects while the module is loaded, so nothing static may be used here but this. */
static const PluginIdentity& getIdentity()
{
    static const auto identity = readPluginIdentity (readMetadata());
    return identity;
}

namespace juce
{
const char* getVantrelVST3FactoryPluginName()      { return getIdentity().name.c_str(); }
const char* getVantrelVST3FactoryManufacturer()    { return getIdentity().vendor.c_str(); }
std::uint32_t getVantrelVST3IdWord (int index)     { return getIdentity().idWords[(size_t) index]; }
}

extern "C" Steinberg::IPluginFactory* PLUGIN_API getFrameworkPluginFactory();

namespace
{
    using namespace Steinberg;

    /** The framework's factory, but for two things: it offers only the plug-in's two classes, as the bundle's moduleinfo.json
        does, and its wide texts hold the letters that the narrow ones spell in UTF-8. */
    class PluginFactory final : public IPluginFactory3
    {
    public:
        PluginFactory() : framework (static_cast<IPluginFactory3*> (getFrameworkPluginFactory())) {}

        tresult PLUGIN_API queryInterface (const TUID id, void** result) override
        {
            for (const auto& known : { FUnknown::iid, IPluginFactory::iid, IPluginFactory2::iid, IPluginFactory3::iid })
            {
                if (FUnknownPrivate::iidEqual (id, known))
                {
                    addRef();
                    *result = this;
                    return kResultOk;
                }
            }

            *result = nullptr;
            return kNoInterface;
        }

        uint32 PLUGIN_API addRef() override    { return ++references; }

        uint32 PLUGIN_API release() override
        {
            const auto left = --references;

            if (left == 0)
                delete this;

            return left;
        }

        tresult PLUGIN_API getFactoryInfo (PFactoryInfo* info) override    { return framework->getFactoryInfo (info); }
        int32 PLUGIN_API countClasses() override                           { return numClasses; }

        tresult PLUGIN_API getClassInfo (int32 index, PClassInfo* info) override
        {
            return isClass (index) ? framework->getClassInfo (index, info) : kInvalidArgument;
        }

        tresult PLUGIN_API getClassInfo2 (int32 index, PClassInfo2* info) override
        {
            return isClass (index) ? framework->getClassInfo2 (index, info) : kInvalidArgument;
        }

        tresult PLUGIN_API getClassInfoUnicode (int32 index, PClassInfoW* info) override
        {
            if (! isClass (index) || framework->getClassInfoUnicode (index, info) != kResultOk)
                return kInvalidArgument;

            const auto write = [] (const std::string& text, auto& field)
            {
                decodeText (text.data(), text.size())
                    .copyToUTF16 (reinterpret_cast<juce::CharPointer_UTF16::CharType*> (field), sizeof (field));
            };

            write (getIdentity().name, info->name);
            write (getIdentity().vendor, info->vendor);
            return kResultOk;
        }

        tresult PLUGIN_API createInstance (FIDString classId, FIDString interfaceId, void** result) override
        {
            return framework->createInstance (classId, interfaceId, result);
        }

        tresult PLUGIN_API setHostContext (FUnknown* context) override    { return framework->setHostContext (context); }

    private:
        ~PluginFactory()    { framework->release(); }

        static constexpr int32 numClasses = 2;
        static bool isClass (int32 index) noexcept    { return index >= 0 && index < numClasses; }

        IPluginFactory3* const framework;
        std::atomic<uint32> references { 1 };
    };
}

extern "C" SMTG_EXPORT_SYMBOL Steinberg::IPluginFactory* PLUGIN_API GetPluginFactory()
{
    return new PluginFactory();
}
