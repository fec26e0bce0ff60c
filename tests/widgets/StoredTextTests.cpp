#include "designer/containers/ContainerManagerWindow.h"
#include "designer/containers/TabManagerWindow.h"
#include "export/dialogs/ExportDialog.h"
#include "export/dialogs/ExportSettingsWindow.h"
#include "library/browsers/expansions/CreateExpansionDialog.h"
#include "model/IDs.h"
#include "services/TreeFiles.h"
#include "tests/support/SampledProject.h"

struct StoredTextTests final : public juce::UnitTest
{
    StoredTextTests() : UnitTest ("Stored texts", "widgets") {}

    void runTest() override
    {
        beginTest ("whatever is pasted into a field that is stored, the project opens again");

        const auto project = createSampledProject();
        ExportContext context;
        ExportSettingsWindow settings (nullptr, context, ExportPlatform::getCurrent());
        ExportDialog form (project);
        CreateExpansionDialog pack;
        ContainerManagerWindow panel (juce::ValueTree ("PANEL"));
        TabManagerWindow tabs (juce::ValueTree ("TABS"));
        AlertBox box;
        box.ask ("Rename", {}, juce::MessageBoxIconType::NoIcon, { { "Name" } }, "OK", {});

        struct Case { const char* name; juce::Component* window; int numFields; };

        for (const auto& c : { Case { "export settings", &settings, 2 }, { "Build Plugin", &form, 3 }, { "pack", &pack, 7 },
                               { "panel", &panel, 1 }, { "tabs", &tabs, 1 },
                               { "question", juce::Component::getCurrentlyModalComponent(), 1 } })
            expectEquals (countSafeFields (*c.window), c.numFields, c.name);
    }

private:
    static int countSafeFields (juce::Component& component)
    {
        auto* editor = dynamic_cast<juce::TextEditor*> (&component);

        if (editor != nullptr && ! editor->isMultiLine()) // agreements are long, and are stored in another form
        {
            editor->selectAll();
            editor->insertTextAtCaret (juce::String::repeatedString (juce::String::fromUTF8 ("\xc3\xa4"), 250'000));

            juce::MemoryOutputStream saved;
            const juce::ValueTree stored ("A", { { IDs::name, editor->getText() } });
            return editor->getText().isNotEmpty() && writeValueTree (stored, saved)
                   && parseValueTree (saved.toUTF8()).isEquivalentTo (stored);
        }

        int numSafe = 0;

        for (auto* child : component.getChildren())
            numSafe += countSafeFields (*child);

        return numSafe;
    }
};

static StoredTextTests storedTextTests;
