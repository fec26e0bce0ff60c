#pragma once

/** The colours of the application's own panels and pages. */
struct Theme
{
    juce::Colour background,        // of pages
                 panel,             // bars and side panels
                 text,
                 icon,              // of what isn't selected
                 surface,           // cards of galleries
                 accent,
                 button, buttonHighlight,
                 indicator,
                 card,              // on the home page
                 field, border, selection;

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

    /** Changes in place: what paints with it needs no more than a repaint. */
    const Theme& getCurrentTheme() const noexcept    { return currentTheme; }
    bool isDarkMode() const noexcept                 { return darkMode; }
    void setDarkMode (bool shouldBeDark);

    void addListener (ThemeChangeListener* listener)       { listeners.add (listener); }
    void removeListener (ThemeChangeListener* listener)    { listeners.remove (listener); }

private:
    ThemeManager();

    bool darkMode = true;
    Theme currentTheme;
    juce::ListenerList<ThemeChangeListener> listeners;
};
