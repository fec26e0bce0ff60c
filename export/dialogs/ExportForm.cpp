#include "export/dialogs/ExportForm.h"

#include "widgets/dialogs/NewWindowPlace.h"

ExportForm::ExportForm (const juce::String& titleText, float titleHeight, ExportPlatform exportPlatform)
    : platform (std::move (exportPlatform)), title ("title", titleText)
{
    title.setFont (juce::FontOptions (titleHeight, juce::Font::bold));
    title.setJustificationType (juce::Justification::centred);
    addAndMakeVisible (title);

    addButton (cancelButton, [this]
    {
        if (juce::DocumentWindow* window = findParentComponentOfClass<juce::DialogWindow>())
            window->closeButtonPressed();
    });
}

void ExportForm::launch (std::unique_ptr<ExportForm> form, const juce::String& windowTitle, int width, int height)
{
    form->setSize (width, height);

    juce::DialogWindow::LaunchOptions options;
    options.dialogTitle = windowTitle;
    options.dialogBackgroundColour = form->findColour (juce::ResizableWindow::backgroundColourId);
    options.useNativeTitleBar = false;
    options.content.setOwned (form.release());

    auto* window = options.launchAsync();
    window->centreWithSize (width, height);
    holdNewWindowInPlace (*window);
}

void ExportForm::paint (juce::Graphics& g)
{
    g.fillAll (findColour (juce::ResizableWindow::backgroundColourId));
    g.setColour (juce::Colours::grey);
    g.drawRect (getLocalBounds());
}

void ExportForm::runInBackground (std::shared_ptr<ExportContext> context, std::function<Outcome (const ExportJob&)> work,
                                  std::function<void (const Outcome&)> onDone)
{
    jobs.start ("Export", [context, work, system = platform] (const BackgroundJobs::ShouldStop& shouldStop)
    {
        RMemoryLog log;
        return work ({ *context, system, log, context->summary, shouldStop });
    }, std::move (onDone));
}

void ExportForm::addButton (juce::TextButton& button, std::function<void()> onClick)
{
    button.onClick = std::move (onClick);
    addAndMakeVisible (button);
}

void ExportForm::showOutcome (const juce::String& boxTitle, const Outcome& outcome)
{
    alert.show (boxTitle, outcome.text,
                outcome.succeeded ? juce::MessageBoxIconType::InfoIcon : juce::MessageBoxIconType::WarningIcon);
}

juce::Rectangle<int> ExportForm::placeTitle()
{
    auto area = getLocalBounds().reduced (20);
    title.setBounds (area.removeFromTop (40));
    return area;
}

void ExportForm::placeButtons (juce::Rectangle<int> row, std::initializer_list<std::pair<juce::TextButton*, int>> buttons)
{
    for (const auto& [button, width] : buttons)
    {
        button->setBounds (row.removeFromRight (width));
        row.removeFromRight (10);
    }
}

void ExportForm::makeMultiLine (juce::TextEditor& editor)
{
    editor.setInputRestrictions (0); // an agreement may be long, and is stored in another form
    editor.setMultiLine (true);
    editor.setJustification (juce::Justification::topLeft);
    editor.setReturnKeyStartsNewLine (true);
}

juce::File ExportForm::getDesktopFolder (const juce::String& name)
{
    return juce::File::getSpecialLocation (juce::File::userDesktopDirectory).getChildFile (name);
}

juce::String ExportForm::getGatekeeperNote() const
{
    return platform.isLinux() ? ""
                              : "\n\nmacOS note: If Gatekeeper blocks the plug-in, open System Settings > Privacy & "
                                "Security and click "
                                "Open Anyway or Allow Anyway, then rescan plug-ins in your DAW preferences.";
}
