#pragma once

#include <juce_data_structures/juce_data_structures.h>
#include <juce_graphics/juce_graphics.h>

#include <mutex>
#include <optional>

/** A font that came from a file of the assets folder or of the user. */
struct AssetFont
{
    /** Nothing when no typeface can be made from the file. */
    static std::optional<AssetFont> fromFontFile (const juce::File&);

    juce::File file;
    juce::Font font;
    juce::String fullName;      // "Roboto Bold"; the bare typeface name when there is no style
};

/** The fonts of the assets folder's "Fonts", and those that users import. */
class VantrelFontAssets final : private juce::AsyncUpdater
{
public:
    ~VantrelFontAssets() override    { cancelPendingUpdate(); }

    void loadAllFonts();
    void loadFonts();       // one file a turn of the message loop
    void clearFonts();

    std::vector<AssetFont> fonts;

private:
    void findFiles();
    void loadNextFile();
    void handleAsyncUpdate() override;

    juce::Array<juce::File> files;
    int nextFile = 0;
};

/** Turns the typeface names of a designed interface into fonts: those of the system, of projects, of the user and of the assets folder.
    Message thread, except for addRef and removeRef.
*/
class FontLibrary
{
public:
    /** Hears when fonts were imported, from its construction on. */
    class Listener
    {
    public:
        Listener();
        virtual ~Listener();
        virtual void assetFontsUpdated (std::vector<AssetFont>& assetFonts) = 0;
    };

    static FontLibrary& Get();

    /** The first reference loads the assets folder's fonts, the last one to go releases all but the system's. */
    static void addRef();
    static void removeRef();
    static void initResources();
    static void releaseResources();

    /** An unknown name gives the default font. */
    static juce::Font getFont (const juce::String& typefaceName, float height);
    static juce::StringArray getLibraryTypefaceNames();
    static std::vector<AssetFont>& getAssetFonts();

    static bool isValidFontFile (const juce::File&);
    static bool importUserAssetFont (const juce::File&);

    // These take the GUI node of a project

    /** For one that was opened: the user's files that it names, and the fonts that it holds, which come first. */
    static void loadProjectFonts (const juce::ValueTree& gui);
    static void loadImportedFonts (const juce::ValueTree& gui);

    /** Rewrites the FONT children, without undo. Only for a copy of the project: in the live tree a later undo would
        hit the wrong child. */
    static void embedFontsToValueTree (juce::ValueTree& gui);
    static void addFontsFromGuiState (const juce::ValueTree& gui);
    static juce::Font getFontFromTree (const juce::ValueTree& fontNode);
    static std::vector<juce::Value> getAllTypefaceNames (const juce::ValueTree& gui);

private:
    /** Its file may go before the project is saved, or never was on this computer. */
    struct ImportedFont
    {
        juce::String fullName, data, fileExtension; // the file as text
        juce::Font font;
    };

    FontLibrary();
    void keep (ImportedFont);
    const ImportedFont* findImported (const juce::String& fullName) const;

    juce::StringArray systemTypefaceNames;
    VantrelFontAssets assets;
    std::vector<ImportedFont> importedFonts; // one of each name
    std::vector<Listener*> listeners;
    std::mutex referenceLock;
    int references = 0;
};

/** Appends every property of the tree that has one of the names, depth first. */
void addValuesInList (const juce::ValueTree& tree, std::vector<juce::Value>& values, const std::vector<juce::Identifier>& properties);
