#pragma once

/** The commands of the menus and the keyboard, which the program and the designer page answer to. */
namespace CommandIDs
{
enum ID : juce::CommandID
{
    loadProject = 1, saveProject, saveProjectAs, saveTemplate, newBlankProject, newProject, newFromTemplate,
    openRecent, closeProject, exportPlugin,

    importAudio = 14, importMidi, importSample, importFont, exportAudio, exportMidi, quit,

    undo = 21, redo, cut, copy, paste, deleteSelection, selectAll, duplicate, nudgeUp, nudgeDown, nudgeLeft,
    nudgeRight,

    zoomIn = 33, zoomOut, zoomToFit, zoomToSelection, showBrowser, showMixer, showTransport, showInspector,
    fullscreen,

    addAudioTrack = 42, addMidiTrack, addFolderTrack, addAutomationTrack, deleteTrack, duplicateTrack,

    openMappingEditor = 48, openFXEditor, openAudioSettings, openPlayground, about,

    showDebugInfo = 55, addSampleLayer, clearGUI, duplicateGUIAsset, deleteAllSamples, importEULA, lightTheme,
    darkTheme
};
}
