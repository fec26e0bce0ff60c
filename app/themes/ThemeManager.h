#pragma once

/** The colours of the application's own panels and pages. */
struct Theme
{
    juce::Colour background, panel, text, icon, surface, accent, button, buttonHighlight, indicator, card, field, border, selection;
    float fontSize = 14.0f;
};

/** Called after the theme has changed. */
struct ThemeChangeListener
{
    virtual ~ThemeChangeListener() = default;
    virtual void themeChanged() = 0;
};

/** Light or dark: the program starts dark. Message thread. */
class ThemeManager
{
public:
    static ThemeManager& getInstance();

    const Theme& getCurrentTheme() const noexcept    { return currentTheme; }
    bool isDarkMode() const noexcept                 { return darkMode; }
    void setDarkMode (bool shouldBeDark);

    void addListener (ThemeChangeListener* listener)       { listeners.add (listener); }
    void removeListener (ThemeChangeListener* listener)    { listeners.remove (listener); }

private:
    Theme currentTheme;
    bool darkMode = true;
    juce::ListenerList<ThemeChangeListener> listeners;
};
