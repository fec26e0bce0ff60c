#pragma once

#include "services/BackgroundJobs.h"

/** Small pictures of files for the rows of a list. They are made one at a time on another thread, and only for rows that
    are on show; of a file only its thumbnail and its size are kept. */
class Thumbnails
{
public:
    struct Picture
    {
        juce::Image thumbnail;     // invalid when the file holds no picture
        juce::Rectangle<int> size; // of the whole picture; then empty
    };

    /** A film strip's thumbnail shows its first frame. */
    Thumbnails (juce::ListBox& listToFill, int edgeLength) : list (listToFill), edge (edgeLength) {}

    /** For painting the row: an invalid image until it is there, when the row is repainted. */
    juce::Image get (const juce::File&, int row);

    /** Reads the file now if nobody has yet. */
    juce::Rectangle<int> getPictureSize (const juce::File&);

    /** For a list with other rows. */
    void clear();

private:
    static Picture read (const juce::File&, int edge);
    void startNext();

    juce::ListBox& list;
    const int edge;
    std::map<juce::File, Picture> pictures;
    std::map<int, juce::File> wanted; // by row
    std::optional<BackgroundJobs> reading;
};
