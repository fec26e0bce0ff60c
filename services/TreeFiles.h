#pragma once

/** Writes the tree as XML. The old file is replaced only after everything is safely written; when false comes back it
    is as it was. Names that XML can't hold never reach the file: a node type is mended, such a property is left out.
    Any thread, as long as nobody changes the tree meanwhile. The flag has no effect.
*/
bool saveValueTree (const juce::ValueTree& tree, const juce::File& file, bool unused = false);

/** The half of saveValueTree that writes; false when the stream didn't take everything. */
bool writeValueTree (const juce::ValueTree& tree, juce::OutputStream& stream);

/** The tree in an XML file; an invalid one when it can't be read. Everything in it is text: files keep no types. */
juce::ValueTree loadValueTree (const juce::File& file);

/** The same for the text of such a file. */
juce::ValueTree parseValueTree (const juce::String& text);

/** The project in the file; an invalid tree when it can't be read or is no project. */
juce::ValueTree loadInstrumentFromDisk (const juce::File& file);

/** The picture as text that a project file can hold: JPEG when the source file is one, else PNG, in the form of
    juce::MemoryBlock::toBase64Encoding. Empty for an invalid image.
*/
juce::String getStringFromImage (const juce::Image& image, const juce::File& sourceFile);

/** The picture in a file as such text: the file's own bytes when they are PNG or JPEG. Empty when it holds no picture. */
juce::String getStringFromPictureFile (const juce::File& file);

/** The same text as juce::MemoryBlock::toBase64Encoding makes, many times as fast. */
juce::String getStringFromData (const juce::MemoryBlock& data);

/** The bytes that juce::MemoryBlock::toBase64Encoding turned into text; none when the text is damaged. */
juce::MemoryBlock getDataFromString (const juce::String& text);

/** The picture in such a text; an invalid image when there is none. */
juce::Image getImageFromString (const juce::String& text);

/** The same, from memory while somebody still holds that picture: don't draw into it. */
juce::Image getCachedImageFromString (const juce::String& text);
