#pragma once

#include "widgets/rows/PropertyRow.h"

/** A text that is stored when its edit ends. Files dropped on it add their paths. */
class ValidatedTextPropertyComponent : public PropertyRow
{
public:
    struct Listener
    {
        virtual ~Listener() = default;

        /** Comes while the user types, and once more when the edit has been stored. */
        virtual void textPropertyComponentChanged (ValidatedTextPropertyComponent*) = 0;
    };

    /** maxCharacters limits what can be typed; 0 for no limit. */
    ValidatedTextPropertyComponent (const Target&, int maxCharacters, bool isMultiLine = false,
                                    std::unique_ptr<juce::TextEditor::InputFilter> = {}, bool isEditable = true);
    ~ValidatedTextPropertyComponent() override;

    /** What is stored, not what an open editor holds. */
    virtual juce::String getText() const                { return getStoredValue().toString(); }
    virtual void setText (const juce::String& typed)    { commit (typed); }

    /** Ends an open edit as Return does, so that text still being typed is used. */
    void commitCurrentEditor();

    void setEditable (bool);
    void setInterestedInFileDrag (bool isInterested)    { takesFiles = isInterested; }

    void addListener (Listener* listener)       { if (listener != nullptr) listeners.add (listener); }
    void removeListener (Listener* listener)    { listeners.remove (listener); }

    juce::Label& getLabel() noexcept;

    void refresh() override;
    void colourChanged() override;
    void lookAndFeelChanged() override    { colourChanged(); }

private:
    class LabelComp;

    void textWasEdited();

    std::unique_ptr<LabelComp> label;
    juce::ListenerList<Listener> listeners;
    bool takesFiles = true;
};
