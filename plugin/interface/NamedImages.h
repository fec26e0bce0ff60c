#pragma once

/** A picture of the designed interface. */
struct NamedImage
{
    juce::String name;
    juce::Image image;   // never an invalid one
    float scale = 1.0f;
};

/** The pictures that an interface brings along, found by the names its controls use. Message thread. */
class NamedImages
{
public:
    NamedImages();
    ~NamedImages();

    /** Takes the pictures stored in the interface itself, then those that it names by path: from there, or the copy of
        the same file name in the folder. None is decoded before the first is asked for, and all instances share them. */
    void load (const juce::ValueTree& interfaceTree, const juce::File& folder);

    /** Decodes in the background, and waits no longer than this. When it returns false, find would take its time. */
    bool prepare (int timeoutMs);

    /** Also finds a picture by its file name, and by a similar name. Null when there is none; good until the next load. */
    NamedImage* find (const juce::String& name) const;

private:
    void decode (const juce::ValueTree& interfaceTree) const;
    bool has (const juce::String& name) const;
    void add (const juce::String& name, const juce::Image& image, float scale = 1.0f) const;

    class Decoding;

    juce::File pictureFolder;
    mutable std::unique_ptr<Decoding> decoding;
    mutable juce::ValueTree undecoded;
    mutable juce::OwnedArray<NamedImage> images;
};
