#pragma once

/** The XML in text that may come from anywhere; null when it is none, or holds what our files never do and the
    framework's parser can't take: CDATA, document types, loose "&" and "<", instructions behind the first tag, nesting
    without end. */
std::unique_ptr<juce::XmlElement> parseXml (const juce::String& text);

/** False when the stream didn't take everything. */
bool writeXml (const juce::XmlElement&, juce::OutputStream&);

/** As replaceFile does it. */
bool saveXml (const juce::XmlElement&, const juce::File&);
