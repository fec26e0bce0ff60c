#include "controls/FontLibrary.h"
#include "model/IDs.h"
#include "services/FilePath.h"
#include "services/FileReading.h"
#include "services/FileUtil.h"
#include "services/TreeFiles.h"

#include <set>

#if JUCE_LINUX
 #include <ft2build.h>
 #include FT_FREETYPE_H
#endif

namespace
{
    juce::Font getDefaultFont()                          { return juce::Font (juce::FontOptions()); }
    juce::Font getFontOf (juce::Typeface::Ptr typeface)  { return juce::Font (juce::FontOptions (std::move (typeface))); }

    /** FreeType opens fonts without any character, family or style, and the framework takes all three for granted. */
    bool isWhole (const juce::MemoryBlock& data)
    {
       #if JUCE_LINUX
        FT_Library library {};
        FT_Face face {};

        if (FT_Init_FreeType (&library) != 0)
            return false;

        const auto* bytes = static_cast<const FT_Byte*> (data.getData());
        const auto result = FT_New_Memory_Face (library, bytes, (FT_Long) data.getSize(), 0, &face) == 0
                             && face->num_charmaps > 0 && face->family_name != nullptr && face->style_name != nullptr;
        FT_Done_FreeType (library); // and the face
        return result;
       #else
        return true;
       #endif
    }

    /** Text is scaled by the height that a font claims for its lines. With next to none, each letter would cover a hundred
        screens, and take seconds and hundreds of megabytes to draw. */
    bool hasHeight (const juce::Typeface& typeface)
    {
        constexpr auto most = 10.0f; // usual is about 1

        return typeface.getMetrics (juce::TypefaceMetricsKind::legacy).heightToPoints <= most
               && typeface.getMetrics (juce::TypefaceMetricsKind::portable).heightToPoints <= most;
    }

    juce::Typeface::Ptr createTypeface (const juce::MemoryBlock& data)
    {
        if (data.isEmpty() || ! isWhole (data))
            return {};

        const auto typeface = juce::Typeface::createSystemTypefaceFor (data.getData(), data.getSize());
        return typeface != nullptr && hasHeight (*typeface) ? typeface : juce::Typeface::Ptr();
    }

    /** Follows links, and enters each folder once however many links lead to it. */
    void findFiles (const juce::File& folder, std::set<std::filesystem::path>& seen, juce::Array<juce::File>& found)
    {
        std::error_code error;
        const auto realPath = std::filesystem::canonical (toPath (folder), error);

        if (error || ! seen.insert (realPath).second)
            return;

        auto children = folder.findChildFiles (juce::File::findFilesAndDirectories, false);
        children.sort(); // the folder's own order differs from machine to machine, and the first match wins

        for (const auto& child : children)
        {
            if (child.isDirectory())
                findFiles (child, seen, found);
            else
                found.add (child);
        }
    }

    juce::String getFamily (const juce::String& typefaceName)    { return typefaceName.upToFirstOccurrenceOf (" ", false, false); }

    juce::String getFullName (const juce::Font& font)
    {
        const auto style = font.getTypefaceStyle();
        return style.length() >= 2 ? font.getTypefaceName() + " " + style : font.getTypefaceName();
    }
}

std::optional<AssetFont> AssetFont::fromFontFile (const juce::File& file)
{
    const auto data = loadFile (file);

    if (data.isEmpty())
        return {};

    const auto typeface = createTypeface (data);

    if (typeface == nullptr || typeface->getName().isEmpty())
        return {};

    const auto font = getFontOf (typeface);
    return AssetFont { file, font, getFullName (font) };
}

//==============================================================================
void VantrelFontAssets::findFiles()
{
    clearFonts();
    std::set<std::filesystem::path> seen;
    ::findFiles (FileUtil::getAssetsFile().getChildFile ("Fonts"), seen, files);
}

void VantrelFontAssets::loadNextFile()
{
    if (auto font = AssetFont::fromFontFile (files[nextFile++]))
        fonts.push_back (std::move (*font));
}

void VantrelFontAssets::loadAllFonts()
{
    findFiles();

    while (nextFile < files.size())
        loadNextFile();
}

void VantrelFontAssets::loadFonts()
{
    findFiles();
    triggerAsyncUpdate();
}

void VantrelFontAssets::handleAsyncUpdate()
{
    if (nextFile < files.size())
    {
        loadNextFile();
        triggerAsyncUpdate();
    }
}

void VantrelFontAssets::clearFonts()
{
    cancelPendingUpdate();
    fonts.clear();
    files.clear();
    nextFile = 0;
}

//==============================================================================
FontLibrary::Listener::Listener()     { Get().listeners.push_back (this); }
FontLibrary::Listener::~Listener()    { std::erase (Get().listeners, this); }

FontLibrary::FontLibrary() : systemTypefaceNames (juce::Font::findAllTypefaceNames()) {}

FontLibrary& FontLibrary::Get()
{
    // A plug-in keeps its fonts until it is unloaded. The framework counts them, and must not stop before that.
    [[maybe_unused]] static const auto firstFont = getDefaultFont();

    static FontLibrary library;
    return library;
}

void FontLibrary::addRef()
{
    const std::scoped_lock lock (Get().referenceLock);

    if (++Get().references == 1)
        initResources();
}

void FontLibrary::removeRef()
{
    const std::scoped_lock lock (Get().referenceLock);

    if (--Get().references == 0)
        releaseResources();
}

void FontLibrary::initResources()    { Get().assets.loadAllFonts(); }

void FontLibrary::releaseResources()
{
    Get().assets.clearFonts();
    Get().importedFonts.clear();
}

juce::Font FontLibrary::getFont (const juce::String& typefaceName, float height)
{
    const auto& library = Get();
    const auto family = getFamily (typefaceName);

    if (library.systemTypefaceNames.contains (typefaceName))
        return juce::Font (juce::FontOptions().withName (typefaceName)).withHeight (height);

    if (const auto* imported = library.findImported (typefaceName))
        return imported->font.withHeight (height);

    for (const auto& asset : library.assets.fonts)
        if (asset.fullName == typefaceName)
            return asset.font.withHeight (height);

    for (const auto& asset : library.assets.fonts)
        if (asset.font.getTypefaceName() == family)
            return asset.font.withHeight (height);

    for (const auto& imported : library.importedFonts)
        if (imported.font.getTypefaceName() == family)
            return imported.font.withHeight (height);

    return getDefaultFont().withHeight (height);
}

juce::StringArray FontLibrary::getLibraryTypefaceNames()
{
    auto names = Get().systemTypefaceNames;

    for (const auto& asset : Get().assets.fonts)
        names.add (asset.fullName);

    for (const auto& imported : Get().importedFonts)
        names.add (imported.fullName);

    names.removeDuplicates (true);
    names.sort (true);
    return names;
}

std::vector<AssetFont>& FontLibrary::getAssetFonts()    { return Get().assets.fonts; }

const FontLibrary::ImportedFont* FontLibrary::findImported (const juce::String& fullName) const
{
    const auto found = std::find_if (importedFonts.begin(), importedFonts.end(),
                                     [&] (const auto& imported) { return imported.fullName == fullName; });
    return found != importedFonts.end() ? &*found : nullptr;
}

/** Another project's font of that name goes. */
void FontLibrary::keep (ImportedFont font)
{
    const auto old = std::find_if (importedFonts.begin(), importedFonts.end(),
                                   [&] (const auto& imported) { return imported.fullName == font.fullName; });

    if (old != importedFonts.end())
        *old = std::move (font);
    else
        importedFonts.push_back (std::move (font));
}

bool FontLibrary::isValidFontFile (const juce::File& file)
{
    const auto extension = file.getFileExtension();
    return extension == ".otf" || extension == ".ttf";
}

bool FontLibrary::importUserAssetFont (const juce::File& file)
{
    if (! isValidFontFile (file))
        return false;

    auto font = AssetFont::fromFontFile (file);

    if (! font.has_value())
        return false;

    auto& library = Get();
    library.keep ({ font->fullName, getStringFromData (loadFile (file)), file.getFileExtension(), font->font });
    library.assets.fonts.push_back (std::move (*font));

    const auto toTell = library.listeners;

    for (auto* listener : toTell)
        if (std::find (library.listeners.begin(), library.listeners.end(), listener)
            != library.listeners.end()) // an earlier one may have deleted it
            listener->assetFontsUpdated (library.assets.fonts);

    return true;
}

void FontLibrary::loadProjectFonts (const juce::ValueTree& gui)
{
    loadImportedFonts (gui);
    addFontsFromGuiState (gui);
}

void FontLibrary::loadImportedFonts (const juce::ValueTree& gui)
{
    for (const auto& child : gui)
        if (child.hasType (IDs::IMPORTEDFONT))
            importUserAssetFont (FileUtil::getFile (child[IDs::importedFontPath].toString()));
}

std::vector<juce::Value> FontLibrary::getAllTypefaceNames (const juce::ValueTree& gui)
{
    std::vector<juce::Value> values;
    addValuesInList (gui, values, { IDs::labelTypeface, IDs::dropDownTypeface });
    return values;
}

void FontLibrary::embedFontsToValueTree (juce::ValueTree& gui)
{
    juce::ValueTree embedded { "embedded" };

    for (auto i = gui.getNumChildren(); --i >= 0;)
    {
        if (const auto font = gui.getChild (i); font.hasType (IDs::FONT))
        {
            gui.removeChild (i, nullptr);
            embedded.appendChild (font, nullptr);
        }
    }

    juce::StringArray names;

    for (const auto& value : getAllTypefaceNames (gui))
        names.addIfNotAlreadyThere (value.toString());

    for (const auto& name : names)
    {
        juce::ValueTree font (IDs::FONT, { { IDs::fontName, name }, { IDs::fontData, "0." }, { IDs::fontFileExtension, "" } });

        // of a project from another computer it may be the only copy
        if (const auto old = embedded.getChildWithProperty (IDs::fontName, name); old.isValid())
            font = old.createCopy();

        const auto& assets = getAssetFonts();
        const auto asset = std::find_if (assets.begin(), assets.end(), [&] (const auto& other) { return other.fullName == name; });
        const auto write = [&font] (const juce::String& data, const juce::String& fileExtension)
        {
            font.setProperty (IDs::fontData, data, nullptr).setProperty (IDs::fontFileExtension, fileExtension, nullptr);
        };

        if (const auto* imported = Get().findImported (name))
            write (imported->data, imported->fileExtension);
        else if (const auto data = asset != assets.end() ? loadFile (asset->file) : juce::MemoryBlock(); ! data.isEmpty())
            write (getStringFromData (data), asset->file.getFileExtension());

        gui.appendChild (font, nullptr);
    }
}

juce::Font FontLibrary::getFontFromTree (const juce::ValueTree& fontNode)
{
    const auto typeface = createTypeface (getDataFromString (fontNode[IDs::fontData].toString()));

    if (typeface != nullptr && typeface->getName().isNotEmpty())
        return getFontOf (typeface);

    return getDefaultFont();
}

void FontLibrary::addFontsFromGuiState (const juce::ValueTree& gui)
{
    for (const auto& child : gui)
    {
        if (! child.hasType (IDs::FONT))
            continue;

        const auto data = child[IDs::fontData].toString();
        const auto* known = Get().findImported (child[IDs::fontName].toString());

        if (known != nullptr && known->data == data) // a plug-in comes here each time its window opens
            continue;

        if (const auto typeface = createTypeface (getDataFromString (data)); typeface != nullptr && typeface->getName().isNotEmpty())
            Get().keep ({ getFullName (getFontOf (typeface)), data, child[IDs::fontFileExtension], getFontOf (typeface) });
    }
}

void addValuesInList (const juce::ValueTree& tree, std::vector<juce::Value>& values, const std::vector<juce::Identifier>& properties)
{
    for (const auto& property : properties)
        if (tree.hasProperty (property))
            values.push_back (juce::ValueTree (tree).getPropertyAsValue (property, nullptr));

    for (const auto& child : tree)
        addValuesInList (child, values, properties);
}
