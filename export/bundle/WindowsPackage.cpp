#include "export/bundle/WindowsPackage.h"

bool exportWindowsVST3Plugin (const ExportJob&, const juce::File&)    { return false; }
