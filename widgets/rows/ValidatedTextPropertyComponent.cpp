#include "widgets/rows/ValidatedTextPropertyComponent.h"

class ValidatedTextPropertyComponent::LabelComp final : public juce::Label,
                                                        public juce::FileDragAndDropTarget,
                                                        private juce::TextEditor::InputFilter
{
public:
    LabelComp (ValidatedTextPropertyComponent& owner, int maxCharacters, bool multiLine, std::unique_ptr<InputFilter> ownFilter)
        : row (owner), lengthLimit (maxCharacters, {}), isMultiLine (multiLine), filter (std::move (ownFilter))
    {
        if (isMultiLine)
            setJustificationType (juce::Justification::topLeft);
    }

    ~LabelComp() override    { hideEditor (true); } // it uses the filters

    bool isInterestedInFileDrag (const juce::StringArray&) override    { return row.takesFiles && isEditable(); }

    void filesDropped (const juce::StringArray& files, int, int) override
    {
        const SafePointer<Label> self (this);
        const auto text = getText() + files.joinIntoString (isMultiLine ? "\n" : ", ");

        juce::TextEditor typing; // what can't be typed can't be dropped either
        row.setText (filter != nullptr ? filterNewText (typing, text) : text);

        if (self != nullptr)
            showEditor();
    }

private:
    juce::TextEditor* createEditorComponent() override
    {
        auto* newEditor = Label::createEditorComponent();
        newEditor->setInputFilter (this, false);
        newEditor->setMultiLine (isMultiLine, true);
        newEditor->setReturnKeyStartsNewLine (isMultiLine);
        newEditor->onTextChange = [this] { row.textWasEdited(); };
        return newEditor;
    }

    /** An editor takes one filter, and its length limit is one. */
    juce::String filterNewText (juce::TextEditor& typing, const juce::String& input) override
    {
        InputFilter& limit = lengthLimit;
        return limit.filterNewText (typing, filter != nullptr ? filter->filterNewText (typing, input) : input);
    }

    void textWasEdited() override
    {
        const SafePointer<Label> self (this);
        row.setText (getText());

        if (self != nullptr)
            row.textWasEdited();
    }

    ValidatedTextPropertyComponent& row;
    juce::TextEditor::LengthAndCharacterRestriction lengthLimit;
    const bool isMultiLine;
    const std::unique_ptr<InputFilter> filter;
};

ValidatedTextPropertyComponent::ValidatedTextPropertyComponent (const Target& target, int maxCharacters, bool isMultiLine,
                                                                std::unique_ptr<juce::TextEditor::InputFilter> filter,
                                                                bool isEditable)
    : PropertyRow (target, isMultiLine ? 100 : 25),
      label (std::make_unique<LabelComp> (*this, maxCharacters, isMultiLine, std::move (filter)))
{
    label->setTitle (target.label);
    addAndMakeVisible (*label);
    setEditable (isEditable);
    ValidatedTextPropertyComponent::colourChanged();
    ValidatedTextPropertyComponent::refresh();
}

ValidatedTextPropertyComponent::~ValidatedTextPropertyComponent() = default;

juce::Label& ValidatedTextPropertyComponent::getLabel() noexcept    { return *label; }
void ValidatedTextPropertyComponent::commitCurrentEditor()          { label->hideEditor (false); }
void ValidatedTextPropertyComponent::setEditable (bool editable)    { label->setEditable (editable, editable, false); }
void ValidatedTextPropertyComponent::refresh()                      { label->setText (getText(), juce::dontSendNotification); }

void ValidatedTextPropertyComponent::colourChanged()
{
    label->setColour (juce::Label::backgroundColourId, findColour (juce::TextPropertyComponent::backgroundColourId));
    label->setColour (juce::Label::outlineColourId, findColour (juce::TextPropertyComponent::outlineColourId));
    label->setColour (juce::Label::textColourId, findColour (juce::TextPropertyComponent::textColourId));
}

void ValidatedTextPropertyComponent::textWasEdited()
{
    listeners.callChecked (BailOutChecker (this), [this] (Listener& listener) { listener.textPropertyComponentChanged (this); });
}
