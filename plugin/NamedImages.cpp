#include "plugin/NamedImages.h"

#include "services/FileUtil.h"
#include "services/TreeFiles.h"

#include <array>

void NamedImages::add (const juce::String& name, const juce::Image& image, float scale)
{
    if (name.isNotEmpty() && image.isValid())
        images.add (new NamedImage { name, image, scale > 0.0f ? scale : 1.0f });
}

NamedImage* NamedImages::find (const juce::String& name) const
{
    for (auto* image : images)
        if (image->name == name)
            return image;

    return nullptr;
}

void NamedImages::load (const juce::ValueTree&, const juce::File&) {}
