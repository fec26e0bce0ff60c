struct PlaceholderTests final : public juce::UnitTest
{
    PlaceholderTests() : UnitTest ("Placeholder", "services") {}
    void runTest() override    { beginTest ("runs"); expect (true); }
};
static PlaceholderTests placeholderTests;
