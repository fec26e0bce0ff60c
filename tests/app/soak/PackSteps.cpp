#include "tests/app/soak/SoakSession.h"
#include "tests/support/Children.h"

static ExpansionBrowser* showPage (SoakSession& s)
{
    s.show (AppNavigation::expansionsPage);
    return s.pages.expansionBrowser.get();
}

static void useCard (SoakSession& s)
{
    if (findAll<ExpansionCard> (*showPage (s)).empty())
        s.user.press (showPage (s), "New Expansion");

    s.user.useAnythingIn (s.user.pickOf (findAll<ExpansionCard> (*showPage (s))));
}

static void changePack (SoakSession& s)
{
    useCard (s);

    for (int i = 0; i < 2; ++i)
        s.user.press (showPage (s), s.user.oneIn (2) ? "* Pack" : "*");
}

static void leavePack (SoakSession& s)
{
    auto& page = *showPage (s);
    s.user.useMouse (page, { page.getWidth() / 2, page.getHeight() - 30 });
}

SoakSteps getPackSteps()
{
    return {
        { "make a pack", 1, [] (auto& s) { s.user.press (showPage (s), "New Expansion"); } },
        { "apply a pack", 2, useCard },
        { "fill, export, import or delete a pack", 5, changePack },
        { "leave a pack", 2, leavePack }
    };
}
