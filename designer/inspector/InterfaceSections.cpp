#include "designer/inspector/InterfaceSections.h"

#include "designer/inspector/InspectorRows.h"
#include "designer/inspector/rows/ImageRows.h"
#include "model/IDs.h"

RowTable getEditorSettingsRows()
{
    return { { "Show Grid",         IDs::editorShowGrid,     Rows::toggle() },
             { "Dark Grid",         IDs::editorDarkGrid,     Rows::toggle() },
             { "Grid Width",        IDs::editorGridW,        Rows::length() },
             { "Grid Height",       IDs::editorGridH,        Rows::length() },
             { "Horizontal Offset", IDs::editorGridOffsetX,  Rows::offset() },
             { "Vertical Offset",   IDs::editorGridOffsetY,  Rows::offset() },
             { "Snapping On/Off",   IDs::editorSnapToGrid,   Rows::toggle() },
             { "Snap to Right",     IDs::editorSnapToRight,  Rows::toggle() },
             { "Snap to Bottom",    IDs::editorSnapToBottom, Rows::toggle() } };
}

RowTable getInterfaceRows()
{
    return RowTable { { "Width",            IDs::guiW,         Rows::length() },
                      { "Height",           IDs::guiH,         Rows::length() },
                      { "Load Background",  IDs::bgImageName,  Rows::kindOf<LoadBGButton>() },
                      { "BG Image On/Off",  IDs::bgImageOnOff, Rows::toggle() },
                      { "Background Color", IDs::bgColor,      Rows::colour() } }
         + getTintRows ({});
}
