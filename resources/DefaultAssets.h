#pragma once

/** Puts the pictures that new controls use into the assets folder, where the designer looks for them.
    Files that are there already stay as they are. Returns false when one can't be written.
*/
bool installDefaultAssets();
