#pragma once

#include "designer/layers/LayerManager.h"
#include "tests/support/CanvasFixture.h"
#include "tests/support/Messages.h"
#include "tests/support/TestPictures.h"

/** The canvas with the lists of layers and containers at its right, as the program shows them. */
struct DockFixture : CanvasFixture
{
    explicit DockFixture (juce::ValueTree projectToUse = createProject()) : CanvasFixture (std::move (projectToUse))
    {
        manager.setBounds (canvas.getRight(), 0, 460, canvas.getHeight());
        addAndMakeVisible (manager);
        setSize (manager.getRight(), manager.getBottom());
    }

    /** The first one inside that the condition holds for. */
    template <typename Type>
    static Type* find (juce::Component& parent, const std::function<bool (Type&)>& condition = [] (Type&) { return true; })
    {
        for (auto* child : parent.getChildren())
        {
            if (auto* found = dynamic_cast<Type*> (child); found != nullptr && condition (*found))
                return found;

            if (auto* found = find<Type> (*child, condition))
                return found;
        }

        return nullptr;
    }

    /** Types the text into the dialog that is open, and confirms. */
    static bool answer (const juce::String& text)
    {
        auto* dialog = dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent());

        if (dialog == nullptr)
            return false;

        dialog->getTextEditor ("text")->setText (text);
        dialog->triggerButtonClick ("OK");
        return runMessagesUntil ([] { return juce::Component::getNumCurrentlyModalComponents() == 0; });
    }

    LayerManager manager { project, canvas };
};
