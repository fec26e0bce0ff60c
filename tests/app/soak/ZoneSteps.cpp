/*
 * Plays a random user on the sample page, who drops sounds, pulls at zones and works on the
 * waveform. The steps get the editor from showPage(), which also brings the page back if a gesture
 * has left it. Without zones editZone() drops sounds instead, so an empty map soon has something
 * to edit.
 */
#include "tests/app/soak/SoakSession.h"

static MappingEditor& showPage (SoakSession& s)
{
    s.show (AppNavigation::sampleEditorPage);
    runPendingMessages();
    return *s.pages.mappingEditor;
}

static void dropSounds (SoakSession& s)
{
    juce::StringArray paths;

    // Picks one to four sounds, and the same file may come up twice.
    for (int i = 1 + s.user.pick (4); i > 0; --i)
        paths.add (s.user.pickFile ([] (const auto& file) { return file.hasFileExtension ("wav"); }).getFullPathName());

    // A drop from outside can't be played with mouse events, so the handler is called directly,
    // once the page has said that it wants the files, as the framework would ask. The limit is
    // checked before the drop, so the map can end up with more than 20 zones.
    if (auto& page = showPage (s); page.zoneMap.canvas.getNumZones() < 20 && page.isInterestedInFileDrag (paths))
        page.filesDropped (paths, s.user.pick (page.getWidth()), s.user.pick (page.getHeight()));
}

static void editZone (SoakSession& s)
{
    auto& canvas = showPage (s).zoneMap.canvas;

    if (canvas.getNumZones() == 0)
        return dropSounds (s);

    const auto zone = canvas.getZoneBounds (s.user.pick (canvas.getNumZones()));
    const auto inside = s.user.pickPoint (zone);

    // Listing the inner point twice gives it two chances in six, and each edge one. Right and
    // bottom lie just outside a rectangle, hence the - 1: a zone at x 10 with a width of 30 has
    // its right at 40, but its last column is 39.
    const std::vector places { inside, inside, inside.withX (zone.getX()), inside.withX (zone.getRight() - 1),
                               inside.withY (zone.getY()), inside.withY (zone.getBottom() - 1) };

    s.user.useMouse (canvas, s.user.pickOf (places));
}

static void editWaveform (SoakSession& s)
{
    auto& page = showPage (s);
    // Without zones pick (0) still answers 0, so the first index is asked for even when there is
    // none.
    page.selectSample (s.user.pick (page.zoneMap.canvas.getNumZones()));

    for (int i = 1 + s.user.pick (5); i > 0; --i)
        s.user.useAnythingIn (&showPage (s).sampleEditor);

    s.user.press (&showPage (s).sampleEditor, "*");
}

SoakSteps getZoneSteps()
{
    return {
        { "drop sounds", 5, dropSounds },
        { "a zone", 10, editZone },
        { "the waveform", 5, editWaveform },
        { "the list of samples", 5, [] (auto& s) { s.user.useAnythingIn (&showPage (s).sampleList); } },
        { "the tabs of the layers", 3, [] (auto& s) { s.user.useAnythingIn (&showPage (s).layerTabs); } },
        { "a button of the sample page", 3, [] (auto& s) { s.user.press (&showPage (s), "*"); } },
        { "the sample page", 3, [] (auto& s) { s.user.useAnythingIn (&showPage (s)); } },
        { "the sample library", 3, [] (auto& s) { showPage (s); s.user.useAnythingIn (s.pages.sampleBrowser.get()); } }
    };
}
