#pragma once

// Read before the framework's VST3 client, which takes a plug-in's identity from these macros: here they ask the copy of
// the bundle that is being loaded.

#include <cstdint>

namespace juce
{
const char* getVantrelVST3FactoryPluginName();
const char* getVantrelVST3FactoryManufacturer();
std::uint32_t getVantrelVST3IdWord (int index);
}

#define JucePlugin_Name             juce::getVantrelVST3FactoryPluginName()
#define JucePlugin_Manufacturer     juce::getVantrelVST3FactoryManufacturer()
#define JucePlugin_ManufacturerCode juce::getVantrelVST3IdWord (0)
#define JucePlugin_PluginCode       juce::getVantrelVST3IdWord (1)
#define kVstVersionString           "VST 3.8.0"
#define GetPluginFactory            getFrameworkPluginFactory
