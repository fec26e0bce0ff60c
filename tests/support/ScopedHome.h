#pragma once

/** A user without any files, for as long as it lives. */
class ScopedHome
{
public:
    ScopedHome()
    {
        folder.createDirectory();
        setHome (folder.getFullPathName());
    }

    ~ScopedHome()
    {
        setHome (oldHome);
        folder.deleteRecursively();
    }

    /** A file below the home folder, with its folders. */
    juce::File createFile (const juce::String& path, const juce::String& content = "x") const
    {
        const auto file = folder.getChildFile (path);
        file.create();
        file.replaceWithText (content);
        return file;
    }

    const juce::File folder = juce::File::createTempFile ("home");

private:
    static void setHome (const juce::String& path)
    {
        for (const auto* name : { "HOME", "CFFIXED_USER_HOME" })
            setenv (name, path.toRawUTF8(), 1);
    }

    const juce::String oldHome = juce::File::getSpecialLocation (juce::File::userHomeDirectory).getFullPathName();
};
