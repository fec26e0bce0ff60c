#include "app/themes/ThemeManager.h"

ThemeManager& ThemeManager::getInstance()
{
    static ThemeManager instance;
    return instance;
}

void ThemeManager::setDarkMode (bool shouldBeDark)
{
    if (std::exchange (darkMode, shouldBeDark) != shouldBeDark)
        listeners.call (&ThemeChangeListener::themeChanged);
}
