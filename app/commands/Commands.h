#pragma once

class MainComponent;

/** Carries out what menus and keys ask for. */
class Commands final : private juce::ApplicationCommandTarget
{
public:
    /** The window hears the keys, since it has the focus until the user clicks on something. */
    Commands (MainComponent&, juce::Component& window);
    ~Commands() override;

    void registerAll();

    juce::ApplicationCommandManager manager;

private:
    ApplicationCommandTarget* getNextCommandTarget() override    { return nullptr; }
    void getAllCommands (juce::Array<juce::CommandID>&) override;
    void getCommandInfo (juce::CommandID, juce::ApplicationCommandInfo&) override;
    bool perform (const InvocationInfo&) override;

    MainComponent& main;
    juce::Component& window;
};
