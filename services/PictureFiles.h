#pragma once

/** Decodes a picture that may come from anywhere. Invalid when it is damaged, or claims a size that no memory holds. Any
    thread. */
juce::Image decodePicture (const void* data, size_t size, juce::uint64 mostPixels = 100'000'000);
juce::Image loadPicture (const juce::File& file);

/** The picture at a size at which neither edge is longer than this. */
juce::Image shrinkPicture (juce::Image picture, int longestEdge);

/** For the card of a product or a pack. A stranger's picture stays in memory with it, so it has an end to its size. */
constexpr int longestCoverEdge = 1024;
juce::Image decodeCover (const void* data, size_t size);

/** As loadPicture, from memory while some control still shows the file's picture and nobody has changed the file. */
juce::Image loadCachedPicture (const juce::File& file);

/** The same, but an invalid image when it isn't in memory. */
juce::Image findCachedPicture (const juce::File& file);

/** Calls several of such functions side by side. */
std::vector<juce::Image> loadSideBySide (const std::vector<std::function<juce::Image()>>& loaders);
