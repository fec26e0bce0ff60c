#pragma once

/** The XML in text that may come from anywhere; null when it is none, or holds what our files never do and the
    framework's parser can't take: CDATA, document types, loose "&" and "<", instructions behind the first tag, nesting
    without end. */
std::unique_ptr<juce::XmlElement> parseXml (const juce::String& text);

/** In characters, of what users type into fields that are stored: parseXml refuses longer ones that aren't ASCII. */
constexpr int longestTypedText = 10'000;

/** The first tag that begins with this, such as "<GUI", but nothing of what it holds. The text may break off behind it. Empty
    when there is none. */
juce::String findTag (const juce::String& text, const juce::String& beginning);

/** False when the stream didn't take everything. */
bool writeXml (const juce::XmlElement&, juce::OutputStream&);

/** As replaceFile does it. */
bool saveXml (const juce::XmlElement&, const juce::File&);
