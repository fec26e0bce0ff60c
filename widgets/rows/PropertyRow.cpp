#include "widgets/rows/PropertyRow.h"

#include "services/RUndoManager.h"

PropertyRow::PropertyRow (const Target& target, int height)
    : PropertyComponent (target.label, height), node (target.node), property (target.property)
{
    setLookAndFeel (&look.get());
    node.addListener (this);
    addMouseListener (&pressListener, true);
}

PropertyRow::~PropertyRow()
{
    removeMouseListener (&pressListener);
    node.removeListener (this);
    setLookAndFeel (nullptr);
}

void PropertyRow::setValueWhenAbsent (const juce::var& value)
{
    valueWhenAbsent = value;
    refresh();
}

juce::var PropertyRow::getStoredValue() const
{
    return reader != nullptr ? reader() : node.getProperty (property, valueWhenAbsent);
}

void PropertyRow::commit (const juce::var& newValue)
{
    edit ([target = node, name = property, write = writer, newValue]() mutable
    {
        if (write != nullptr)
            write (newValue);
        else if (target.isValid())
            target.setProperty (name, newValue, RUndoManager::get());
    });
}

void PropertyRow::edit (const std::function<void()>& writes)
{
    const auto step = gestureStep != nullptr ? gestureStep : std::make_shared<UndoStep> ("Change " + getName());
    step->resume();

    if (isInGesture)
        gestureStep = step;

    const SafePointer<PropertyRow> self (this);
    juce::NullCheckedInvocation::invoke (onEdit);
    writes();

    if (self != nullptr)
        refresh(); // what holds, should the edit have been refused or limited
}

void PropertyRow::beginGesture()
{
    gestureStep.reset();
    isInGesture = true;
}

void PropertyRow::endGesture()
{
    gestureStep.reset();
    isInGesture = false;
}

void PropertyRow::valueTreePropertyChanged (juce::ValueTree& changed, const juce::Identifier& name)
{
    if (changed == node && shows (name)) // children report here too
        refresh();
}

void PropertyRow::PressListener::mouseDown (const juce::MouseEvent&)
{
    if (const auto callback = row.onPress) // a copy: it may end the row
        callback();
}
