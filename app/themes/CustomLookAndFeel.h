#pragma once

namespace juce
{

/** How buttons, menus and other widgets of the application look. */
class CustomLookAndFeel final : public LookAndFeel_V4
{
};

}
