#pragma once

#include "widgets/dialogs/AlertBox.h"

/** The outcome of an export as an alert, for a caller that shows no status window. */
void launchInstToPluginFailed (AlertBox&, bool isWindows);
void launchInstToPluginWasSuccessful (AlertBox&);
void launchInstToMultiplePluginsWasSuccessful (AlertBox&, bool vst3Succeeded, bool auSucceeded);
