#include "designer/CommandIDs.h"
#include "tests/app/soak/SoakSession.h"

static void chooseMenuItem (SoakSession& s)
{
    auto* model = &s.main.getMenus();
    const auto names = model->getMenuBarNames();
    const auto index = s.user.pick (names.size());
    const auto menu = model->getMenuForIndex (index, names[index]);
    std::vector<juce::PopupMenu::Item> items;

    for (juce::PopupMenu::MenuItemIterator iterator (menu, true); iterator.next();)
        if (const auto& item = iterator.getItem(); item.isEnabled && ! item.isSeparator && item.subMenu == nullptr
                                                          && item.itemID != CommandIDs::quit)
            items.push_back (item);

    if (items.empty()) // behind an open question
        return;

    const auto item = s.user.pickOf (items);
    s.user.note ("  " + item.text);

    if (item.commandManager != nullptr)
        item.commandManager->invokeDirectly (item.itemID, false);
    else
        juce::NullCheckedInvocation::invoke (item.action);
}

static void repeatKey (SoakSession& s, int modifiers)
{
    for (int i = 1 + s.user.pick (s.user.oneIn (5) ? 30 : 4); i > 0; --i)
    {
        s.user.pressKey (s.main, { 'z', juce::ModifierKeys::commandModifier | modifiers, 0 });

        if (s.user.oneIn (2))
            runPendingMessages();
    }
}

SoakSteps getProgramSteps()
{
    return {
        { "a menu item", 8, chooseMenuItem },
        { "undo", 10, [] (auto& s) { repeatKey (s, 0); } },
        { "redo", 4, [] (auto& s) { repeatKey (s, juce::ModifierKeys::shiftModifier); } },
        { "undo and redo", 4, [] (auto& s) { repeatKey (s, 0); repeatKey (s, juce::ModifierKeys::shiftModifier); } },
        { "a page", 3, [] (auto& s) { s.main.setPage ((AppNavigation::Page) s.user.pick (AppNavigation::settingsPage + 1)); } },
        { "connect or test", 2, [] (auto& s) { s.user.press (&s.main, s.user.oneIn (3) ? "Test" : "Connect"); } },
        { "another project", 1, [] (auto& s)
        {
            s.main.loadProjectFromFile (s.getProject (s.user.pick (s.numProjects)).getFullPathName());
        } }
    };
}
