# The framework is compiled as it comes: what differs is set in VantrelModule/CMakeLists.txt.
set (VANTREL_JUCE_SOURCE_DIR "${VANTREL_JUCE_INPUT_DIR}")
