#pragma once

struct DesignerHost;

/** Gives the current preset a sound that lets every effect and the synthesiser be heard, as one undo step. */
void writeTestValues (DesignerHost&);
