/** Empty window until the shell stands. */
class VantrelApplication final : public juce::JUCEApplication
{
public:
    const juce::String getApplicationName() override       { return "Vantrel"; }
    const juce::String getApplicationVersion() override    { return "2.5.0"; }

    void initialise (const juce::String&) override
    {
        window = std::make_unique<Window>();
        window->setVisible (true);
    }

    void shutdown() override    { window.reset(); }

private:
    struct Window final : public juce::DocumentWindow
    {
        Window() : DocumentWindow ("Vantrel", juce::Colours::black, allButtons)    { centreWithSize (1500, 900); }
        void closeButtonPressed() override    { juce::JUCEApplication::quit(); }
    };

    std::unique_ptr<Window> window;
};

START_JUCE_APPLICATION (VantrelApplication)
