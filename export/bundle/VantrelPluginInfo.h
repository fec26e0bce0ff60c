#pragma once

namespace VantrelPluginInfo
{

/** PluginInfo.dat, which names the plug-in in a Windows bundle: a magic number, the two codes, name and company each after
    its length in bytes, and a zero byte. Numbers have 32 bits, the lowest first. */
struct Data
{
    void init (const juce::String& name, const juce::String& company, juce::int32 first, juce::int32 second);

    /** The text's letters make both codes. */
    void init (const juce::String& name, const juce::String& company, const juce::String& code);

    bool save (const juce::File&) const;

    /** A file that holds no whole record leaves the fields as they are. */
    void load (const juce::File&);

    std::unique_ptr<juce::InputStream> createInputStream() const;

    juce::String pluginName, companyName;
    juce::int32 firstCode = 0, secondCode = 0;
    juce::MemoryBlock bytes; // the record as it stands in the file
};

/** The text's first four bytes as a number, the first lowest. */
juce::uint32 packCode (const juce::String& code);

} // namespace VantrelPluginInfo
