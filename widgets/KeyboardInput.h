#pragma once

/** While one exists, keys are what the keyboard layout that is on says, and dead keys and Compose write accents.
    One for a program's or a plug-in's window serves all its others too.

    On Linux the framework takes a shortcut's letter from the first layout, though another one is on, and knows neither of
    the two ways to write an accent. */
class KeyboardInput
{
public:
    KeyboardInput();

private:
    std::shared_ptr<void> reader; // one for all
};
