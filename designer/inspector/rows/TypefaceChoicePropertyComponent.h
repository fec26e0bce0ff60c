#pragma once

#include "controls/FontLibrary.h"
#include "widgets/rows/RowTable.h"

namespace juce::TypefaceChoicePropertyComponent
{
    /** A choice of the typefaces that the font library has now; stores the name. */
    inline std::unique_ptr<PropertyRow> createWithAllFonts (const PropertyRow::Target& target)
    {
        return Rows::textChoice (FontLibrary::getLibraryTypefaceNames()) (target);
    }
}
