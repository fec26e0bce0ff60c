#include "widgets/themes/ThemeManager.h"

#include "widgets/themes/Palette.h"

static Theme getTheme (bool isDark)
{
    using juce::Colour;
    namespace Colours = juce::Colours;

    if (isDark)
        return { .background = Colour (0xff1d1d1f),
                 .panel = Colour (0xff1d1d1f),
                 .text = Colours::white,
                 .icon = Colours::white,
                 .surface = DarkColors::panelBg,
                 .accent = DarkColors::accent,
                 .button = DarkColors::controlBg,
                 .buttonHighlight = DarkColors::border,
                 .indicator = Colour (0xff00ff00),
                 .card = DarkColors::panelBg,
                 .field = Colours::black,
                 .border = Colours::dimgrey,
                 .selection = DarkColors::sectionHeader };

    return { .background = Colours::white,
             .panel = Colour (0xff625c8b),
             .text = Colours::black,
             .icon = Colours::white,
             .surface = Colour (0xffe6e6e6),
             .accent = Colours::blue,
             .button = Colours::lightblue,
             .buttonHighlight = Colours::lightblue.brighter (0.1f),
             .indicator = Colours::lightgreen,
             .card = Colour (0xffe6e6e6),
             .field = Colours::whitesmoke,
             .border = Colour (0xffb0b0b0),
             .selection = Colour (0xffe6e6e6) };
}

ThemeManager::ThemeManager() : currentTheme (getTheme (darkMode)) {}

ThemeManager& ThemeManager::getInstance()
{
    static ThemeManager instance;
    return instance;
}

void ThemeManager::setDarkMode (bool shouldBeDark)
{
    if (std::exchange (darkMode, shouldBeDark) == shouldBeDark)
        return;

    currentTheme = getTheme (darkMode);
    listeners.call (&ThemeChangeListener::themeChanged);
}
