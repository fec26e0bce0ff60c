#include "app/VantrlApplication.h"

START_JUCE_APPLICATION (VantrlApplication)
