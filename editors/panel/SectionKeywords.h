#pragma once

/** Says in which section of a panel a link id is at home. */
struct SectionKeywords
{
    juce::StringArray words;
    juce::String title; // empty: the panel has no section for these
};

/** The title in the first line of the table that has a word of the link id, in any case; empty when none has. */
inline juce::String findSectionTitle (const std::vector<SectionKeywords>& table, const juce::String& linkID)
{
    for (const auto& line : table)
        for (const auto& word : line.words)
            if (linkID.containsIgnoreCase (word))
                return line.title;

    return {};
}
