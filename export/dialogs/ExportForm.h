#pragma once

#include "export/ExportJob.h"
#include "services/BackgroundJobs.h"
#include "services/XmlText.h"
#include "widgets/dialogs/AlertBox.h"

/** What the export's forms share: their frame and title, labelled fields, and work that leaves the window alive. Closing a
    form stops its work. */
class ExportForm : public juce::Component
{
public:
    /** In a window of this size that owns the form. */
    static void launch (std::unique_ptr<ExportForm>, const juce::String& windowTitle, int width, int height);

    void paint (juce::Graphics&) override;

protected:
    ExportForm (const juce::String& titleText, float titleHeight, ExportPlatform = {});

    /** A control under its caption. */
    template <typename Control>
    struct Labelled
    {
        Labelled (juce::Component& form, const juce::String& name, const juce::String& caption) : label (name, caption)
        {
            if constexpr (std::is_same_v<Control, juce::TextEditor>)
            {
                control.setJustification (juce::Justification::centredLeft);
                control.setInputRestrictions (longestTypedText);
            }

            control.setName (caption);
            form.addAndMakeVisible (label);
            form.addAndMakeVisible (control);
        }

        /** Takes its room and a gap from the top of the area. */
        void place (juce::Rectangle<int>& area, int height = 30)
        {
            label.setBounds (area.removeFromTop (24));
            control.setBounds (area.removeFromTop (height));
            area.removeFromTop (10);
        }

        Control* operator->()    { return &control; }

        juce::Label label;
        Control control;
    };

    using Field = Labelled<juce::TextEditor>;

    struct Outcome
    {
        bool succeeded;
        juce::String text;
    };

    /** Does a step of an export on another thread, then calls back on this one. */
    void runInBackground (std::shared_ptr<ExportContext>, std::function<Outcome (const ExportJob&)> work,
                          std::function<void (const Outcome&)> onDone);

    void addButton (juce::TextButton&, std::function<void()> onClick);
    void showOutcome (const juce::String& boxTitle, const Outcome&);

    /** The room inside the margin and below the title, which it places. */
    juce::Rectangle<int> placeTitle();

    /** Buttons and their widths, from right to left. */
    static void placeButtons (juce::Rectangle<int> row, std::initializer_list<std::pair<juce::TextButton*, int>>);

    static void makeMultiLine (juce::TextEditor&);
    static juce::File getDesktopFolder (const juce::String& name = "VantrelExports");

    /** To follow a message of success; empty on Linux. */
    juce::String getGatekeeperNote() const;

    const ExportPlatform platform;
    juce::TextButton cancelButton { "Cancel" };
    BackgroundJobs jobs;

private:
    juce::Label title;
    AlertBox alert;
};
