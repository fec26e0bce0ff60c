#pragma once

/** For copies of controls that go into the interface together. Copied panels and tabs get ids of their own, and their copied
    members follow them; so the originals keep theirs. Other members stay where they are, unless the interface has no such container.
*/
void renewContainerIds (const std::vector<juce::ValueTree>& copies, const juce::ValueTree& gui);

/** For each of these controls the position of the container among them that it is a member of; -1 for the others. */
std::vector<int> findContainersWithin (const std::vector<juce::ValueTree>& controls);
