#pragma once

// What a sold product is known by. It must be the same at each export, on every system and in every version of Vantrel:
// customers' computers find by it which product an installer updates. Products whose files would replace each other have
// the same ones.

/** For Windows, macOS and their installers: "com.acme.glass-eq-0123456789abcdef". At most 102 plain letters, digits, dots and
    hyphens; Inno Setup takes 127. */
juce::String createProductIdentifier (const juce::String& productName, const juce::String& companyName);

/** How the names of its installers begin. Every system takes it, and so does Inno Setup. */
juce::String createInstallerName (const juce::String& productName, const juce::String& companyName);
