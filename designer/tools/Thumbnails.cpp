/*
 * Fills a cache of thumbnails by file, one background job at a time. get() answers from the cache
 * or notes the row's wish, and startNext() picks the next wish; each finished job stores its
 * picture, repaints its row and starts the following one.
 */
#include "designer/tools/Thumbnails.h"

#include "controls/FilmStrip.h"
#include "designer/controls/ControlPictures.h"
#include "services/PictureFiles.h"

Thumbnails::Picture Thumbnails::read (const juce::File& file, int edge)
{
    const auto whole = loadPicture (file);

    if (! whole.isValid())
        return {};

    const auto size = whole.getBounds();
    const auto shown = looksLikeFilmStrip (size) ? FilmStrip (size).getFrame (0) : size;
    const auto small = shrinkPicture (whole.getClippedImage (shown), edge);
    return { small.createCopy(), size }; // a clipped image would keep the whole one
}

juce::Image Thumbnails::get (const juce::File& file, int row)
{
    if (const auto found = pictures.find (file); found != pictures.end())
        return found->second.thumbnail;

    wanted[row] = file;
    startNext();
    return {};
}

juce::Rectangle<int> Thumbnails::getPictureSize (const juce::File& file)
{
    if (! pictures.contains (file))
    {
        // Blocks the caller while it reads. A file without a picture is stored too, with an empty
        // size, so it is not read again until clear().
        pictures[file] = read (file, edge);
        list.repaint();
    }

    return pictures[file].size;
}

void Thumbnails::clear()
{
    reading.reset();
    wanted.clear();
    pictures.clear();
}

void Thumbnails::startNext()
{
    // Drops wishes already met and those whose row has scrolled out of view; painting such a row
    // later asks again.
    std::erase_if (wanted, [this] (const auto& request)
    {
        return pictures.contains (request.second) || ! list.getRowPosition (request.first, true).intersects (list.getLocalBounds());
    });

    if (reading.has_value() || wanted.empty())
        return;

    const auto row = wanted.begin()->first;
    const auto file = wanted.begin()->second;

    // The job gets copies of the path and the edge length, so it touches no members.
    reading.emplace().start ("Thumbnail",
                             [file, length = edge] (const BackgroundJobs::ShouldStop&) { return read (file, length); },
                             [this, file, row] (const Picture& picture)
                             {
                                 pictures[file] = picture;
                                 list.repaintRow (row);
                                 reading.reset();
                                 startNext();
                             });
}
