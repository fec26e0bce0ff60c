#pragma once

/** A link to an address that a user typed or a file names: always http or https, "http://" when it says neither. What a command
    line could misread is percent-encoded, since some systems open links through one.
*/
juce::URL createWebLink (const juce::String& address);
