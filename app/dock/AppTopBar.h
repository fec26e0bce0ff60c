#pragma once

class AppTopBar final : public juce::Component
{
public:
    std::function<void()> onNewClicked, onOpenClicked, onSaveClicked, onExportClicked;
};
