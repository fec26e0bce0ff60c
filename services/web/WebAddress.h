#pragma once

/** A link to an address that a user typed or a file names: always http or https, "http://" when it says neither. What a command
    line could misread is percent-encoded, since some systems open links through one.
*/
juce::URL createWebLink (const juce::String& address);

/** True for what begins with "http://" or "https://", in any case. */
bool isWebAddress (const juce::String& address);

/** True for https, and for a numbered port of this very computer: nobody reads what travels there. */
bool isPrivateAddress (const juce::String& address);

/** Opens that link in the user's browser. Message thread. */
void openWebAddress (const juce::String& address);

/** What shows a link; tests put their own here. */
extern std::function<void (const juce::URL&)> webBrowser;
