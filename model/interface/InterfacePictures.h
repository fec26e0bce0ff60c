#pragma once

#include "model/IDs.h"
#include "model/interface/ControlKinds.h"

#include <map>
#include <set>

/** The copy of a picture that a project holds. */
struct PictureCopy
{
    /** Any thread. Empty when the file holds no picture. */
    static PictureCopy read (const juce::File&);

    juce::String data;      // the picture file as text
    juce::int64 time = 0;   // ms since 1970: the file it was taken from has another picture when it was written later
};

/** Decides which picture each part of a designed interface means, and keeps the project's copies of them.

    Files go, and on another computer others have their names. So the project's copy counts. The file that it was taken from
    does when it was written since, or when there is no copy. One that has the name alone is the last resort.

    Copies come and go without undo. One that nothing shows any more stays, as an undo step may want it back, until
    removeUnused() is called on a tree without a history.
*/
class InterfacePictures
{
public:
    /** The GUI node, or another one that has controls and IMAGES as its children; or a control in there. */
    explicit InterfacePictures (juce::ValueTree interfaceOrControl);

    struct Source
    {
        bool isFound() const noexcept    { return file != juce::File() || copy.data.isNotEmpty(); }

        /** From memory while somebody shows it; don't draw into it. Invalid when there is none. */
        juce::Image load() const;

        /** What a project keeps of it. */
        PictureCopy read() const;

        juce::File file;    // one that exists and counts, or none
        PictureCopy copy;   // instead of a file, or of one that turns out to be damaged
    };

    Source find (const juce::ValueTree& node, const ImageProperties&) const;

    /** Holds a copy of the picture from now on and returns the name that a control gives it, beside the file's path. A picture
        that was taken before and has been edited since changes wherever it is shown. */
    juce::String take (const juce::File&);

    /** For a file that another program has written: what shows it gets the new picture. */
    void renew (const juce::File&, const PictureCopy&);

    /** For controls that come from another interface: they keep the pictures that they had there. */
    void takeAlong (const std::vector<juce::ValueTree>& controls, const InterfacePictures& origin);

    /** Takes a copy of every picture whose file counts. Two of one name get names of their own, which the controls then carry. */
    void takeAll();

    void removeUnused();

    /** For an interface from a file. Older versions noted no times; a copy is as old as the file that holds it. */
    void addMissingTimes (juce::Time savedAt);

    /** The files that the interface names, whether they exist or not, with the times of the copies taken from them. */
    std::map<juce::File, juce::int64> getFiles() const;

private:
    juce::ValueTree getCopies() const    { return gui.getChildWithName (IDs::IMAGES); }
    PictureCopy getCopy (const juce::String& name) const;
    juce::String store (const juce::String& wantedName, const juce::String& path, const PictureCopy&);
    void write (const juce::String& name, const PictureCopy&);
    bool isFreeFor (const juce::String& name, const juce::String& path) const;
    void tellUsers (const juce::String& name);

    juce::ValueTree gui;
};
