#pragma once

class MainComponent;

/** A command of the menus or the keyboard. */
struct AppCommand
{
    juce::CommandID id;
    const char* name;
    const char* description;
    const char* category;
    juce::KeyPress key;
    void (*perform) (MainComponent&);       // null: nothing happens
    bool (*isTicked)() = nullptr;
    std::vector<juce::KeyPress> otherKeys = {}; // where other keyboards have it
};

const std::vector<AppCommand>& getAppCommands();

/** Null when there is no such command. */
const AppCommand* findAppCommand (juce::CommandID);
