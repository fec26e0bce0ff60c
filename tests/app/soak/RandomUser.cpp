#include "tests/app/soak/RandomUser.h"

#include "export/dialogs/ExportSettingsWindow.h"
#include "tests/support/Children.h"

namespace
{
    using Key = juce::KeyPress;
    using Modifiers = juce::ModifierKeys;
    using Watched = juce::Component::SafePointer<juce::Component>;

    constexpr int left = Modifiers::leftButtonModifier, right = Modifiers::rightButtonModifier,
                  shift = Modifiers::shiftModifier, command = Modifiers::commandModifier, alt = Modifiers::altModifier;

    juce::Component* getModal()    { return juce::Component::getCurrentlyModalComponent(); }

    /** These start other programs. */
    bool leavesTheProgram (const juce::Component& part)
    {
        const auto* button = dynamic_cast<const juce::Button*> (&part);
        return button != nullptr && button->getButtonText() == "Open Folder";
    }

    void collectParts (juce::Component& part, std::vector<juce::Component*>& parts)
    {
        if (! part.isVisible() || ! part.isEnabled() || part.getLocalBounds().isEmpty() || leavesTheProgram (part))
            return;

        bool takesClicks = false, childrenTakeClicks = false;
        part.getInterceptsMouseClicks (takesClicks, childrenTakeClicks);

        if (takesClicks)
            parts.push_back (&part);

        if (takesClicks || childrenTakeClicks)
            for (auto* child : part.getChildren())
                collectParts (*child, parts);
    }

    std::vector<juce::Component*> getParts (juce::Component* area)
    {
        std::vector<juce::Component*> parts;

        if (area != nullptr && area->isShowing())
            collectParts (*area, parts);

        return parts;
    }

    void scrollTo (const Watched& part, juce::Point<int> position)
    {
        for (Watched parent = part->getParentComponent(); parent != nullptr && part != nullptr;)
        {
            const auto inParent = parent->getLocalPoint (part, position);
            auto* viewport = dynamic_cast<juce::Viewport*> (parent.getComponent());
            parent = parent->getParentComponent();

            if (viewport != nullptr && ! viewport->getLocalBounds().reduced (12).contains (inParent))
                viewport->setViewPosition (viewport->getViewPosition() + inParent - viewport->getLocalBounds().getCentre());
        }
    }
}

void RandomUser::note (const juce::String& what)
{
    history.add (what);
    history.removeRange (0, history.size() - 40);

    if (getenv ("SOAK_TRACE") != nullptr) // a crash leaves no time to tell
        juce::Logger::writeToLog (what);
}

juce::Point<int> RandomUser::pickPoint (juce::Rectangle<int> area)
{
    return area.getPosition() + juce::Point<int> { pick (area.getWidth()), pick (area.getHeight()) };
}

juce::File RandomUser::pickFile (const std::function<bool (const juce::File&)>& isSuitable)
{
    std::vector<juce::File> files;

    for (const auto& file : folder.findChildFiles (juce::File::findFiles, true))
        if (isSuitable (file))
            files.push_back (file);

    std::sort (files.begin(), files.end());
    return pickOf (files);
}

juce::String RandomUser::pickText()
{
    static const std::vector<const char*> odd { "", " ", "0", "-1", "0.5", "127", "128", "1e30", "-1e30", "nan",
                                                "99999999999", "C3", "Bass", "a/b", "..", "<&\">", "#ff8800",
                                                "Fl\xc3\xbcgel \xe2\x99\xaf" };

    return oneIn (2) ? juce::String (pick (130)) : juce::String::fromUTF8 (pickOf (odd));
}

//==============================================================================
void RandomUser::send (juce::ComponentPeer* window, Place place, int modifiers)
{
    if (! juce::ComponentPeer::isValidPeer (window))
        return;

    Modifiers::currentModifiers = modifiers;
    window->handleMouseEvent (juce::MouseInputSource::InputSourceType::mouse, window->globalToLocal (place), modifiers,
                              juce::MouseInputSource::defaultPressure, juce::MouseInputSource::defaultOrientation, time += 10);
}

void RandomUser::click (juce::Component& part, juce::Point<int> position, int modifiers, int times)
{
    auto* window = part.getPeer();
    const auto place = part.localPointToGlobal (position).toFloat();
    time += 1000; // no double click with the last one

    for (send (window, place, 0); times > 0; --times)
    {
        send (window, place, modifiers);
        send (window, place, modifiers & ~Modifiers::allMouseButtonModifiers);
    }

    Modifiers::currentModifiers = {};
}

void RandomUser::drag (juce::Component& part, juce::Point<int> position, int modifiers)
{
    const Watched top = part.getTopLevelComponent();
    auto* window = part.getPeer();
    auto place = part.localPointToGlobal (position).toFloat();
    const auto reach = oneIn (4) ? 400 : 40;
    time += 1000;

    send (window, place, 0);
    send (window, place, modifiers);

    for (int moves = 1 + pick (4); moves > 0 && top != nullptr; --moves)
    {
        place += pickPoint ({ -reach, -reach, 2 * reach, 2 * reach }).toFloat();
        send (window, place, modifiers);

        if (top != nullptr && oneIn (12)) // the other hand is free
            pressAnyKey (*top);

        if (oneIn (3))
            runPendingMessages();
    }

    send (window, place, 0);
    Modifiers::currentModifiers = {};
}

void RandomUser::turnWheel (juce::Component& part, juce::Point<int> position)
{
    auto* window = part.getPeer();
    const juce::MouseWheelDetails wheel { 0.0f, random.nextFloat() - 0.5f, false, false, false };
    const juce::ScopedValueSetter keys (Modifiers::currentModifiers, Modifiers (oneIn (3) ? command : 0));

    window->handleMouseWheel (juce::MouseInputSource::InputSourceType::mouse,
                              window->globalToLocal (part.localPointToGlobal (position).toFloat()), time += 1000, wheel);
}

void RandomUser::pressKey (juce::Component& inWindow, const Key& key)
{
    note ("  key " + key.getTextDescription());

    if (auto* window = inWindow.getPeer())
        window->handleKeyPress (key);
}

void RandomUser::pressAnyKey (juce::Component& inWindow)
{
    static const std::vector<Key> keys
    {
        Key (Key::deleteKey), Key (Key::backspaceKey), Key (Key::returnKey), Key (Key::escapeKey), Key (Key::tabKey),
        Key (Key::spaceKey), Key (Key::upKey), Key (Key::downKey), Key (Key::leftKey), Key (Key::rightKey),
        { Key::upKey, shift, 0 }, { 'z', command, 0 }, { 'z', command, 0 }, { 'z', command | shift, 0 },
        { 'a', command, 0 }, { 'c', command, 0 }, { 'v', command, 0 }, { 'd', command, 0 },
        { 'g', command, 0 }, { '1', command, 0 }, { '2', command, 0 }
    };

    const auto* focused = juce::Component::getCurrentlyFocusedComponent();

    if (focused == nullptr || ! leavesTheProgram (*focused))
        pressKey (inWindow, pickOf (keys));
}

void RandomUser::typeIfAsked()
{
    juce::Component::SafePointer field (dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent()));

    if (field == nullptr || field->isReadOnly() || field->findParentComponentOfClass<juce::FileChooserDialogBox>() != nullptr)
        return;

    const auto text = pickText();
    note ("  type " + text.quoted());
    field->selectAll();
    field->insertTextAtCaret (text);
    runPendingMessages();

    if (field != nullptr && ! oneIn (4)) // else whatever comes next finds it half done
        pressKey (*field, Key (oneIn (6) ? Key::escapeKey : Key::returnKey));
}

//==============================================================================
void RandomUser::useMouse (juce::Component& partToUse, juce::Point<int> position)
{
    const Watched part (&partToUse), dialog (getModal());
    scrollTo (part, position);

    if (part == nullptr || ! part->isShowing())
        return;

    const Watched top = part->getTopLevelComponent();
    const auto held = oneIn (5) ? pickOf<int> ({ shift, command, alt }) : 0;
    const auto gesture = pickOf<juce::String> ({ "click", "click", "click", "click", "drag", "drag", "drag",
                                                 "right click", "double click", "wheel" });
    note ("  " + gesture + " " + typeid (partToUse).name() + " " + part->getName().quoted());
    ++numGestures;

    if (gesture == "drag")
        drag (*part, position, left | held);
    else if (gesture == "wheel")
        turnWheel (*part, position);
    else
        click (*part, position, (gesture == "right click" ? right : left) | held, gesture == "double click" ? 2 : 1);

    runPendingMessages();
    typeIfAsked();

    if (top != nullptr && getModal() == dialog && oneIn (5))
        pressAnyKey (*top);

    if (dialog == nullptr)
        answerEverything();
}

void RandomUser::use (juce::Component& part)    { useMouse (part, pickPoint (part.getLocalBounds())); }

void RandomUser::useAnythingIn (juce::Component* area)
{
    if (auto* part = pickOf (getParts (area)))
        use (*part);
}

void RandomUser::press (juce::Component* area, const juce::String& buttonText)
{
    auto parts = getParts (area);

    std::erase_if (parts, [&] (auto* part)
    {
        const auto* button = dynamic_cast<juce::Button*> (part);
        return button == nullptr || ! button->getButtonText().matchesWildcard (buttonText, false);
    });

    const Watched button = pickOf (parts), dialog = getModal();

    if (button != nullptr)
        scrollTo (button, button->getLocalBounds().getCentre());

    if (button == nullptr)
        return;

    note ("  press " + button->getName());
    ++numGestures;
    click (*button, button->getLocalBounds().getCentre(), left);

    if (dialog == nullptr)
        answerEverything();
}

//==============================================================================
void RandomUser::answerEverything()
{
    constexpr int patience = 12;

    for (int round = 0;; ++round)
    {
        runPendingMessages();
        auto* modal = getModal();

        if (modal == nullptr)
            return;

        note ("  answer " + modal->getName().quoted());

        if (dynamic_cast<ExportSettingsWindow*> (modal) != nullptr) // an export may start a compiler
            modal->exitModalState (0);
        else if (auto* alert = dynamic_cast<juce::AlertWindow*> (modal); alert != nullptr && alert->getNumButtons() > 0)
            answerAlert (*alert);
        else if (auto* chooser = dynamic_cast<juce::FileChooserDialogBox*> (modal))
            answerChooser (*chooser);
        else if (round > patience)
            modal->exitModalState (0);
        else if (auto* label = dynamic_cast<juce::Label*> (modal))
            label->hideEditor (oneIn (4));
        else if (modal->getName() == "menu")
            answerMenu (*modal);
        else
            fillIn (*modal);
    }
}

void RandomUser::answerMenu (juce::Component& menuToAnswer)
{
    const Watched menu (&menuToAnswer);

    for (int steps = 1 + pick (2 * menu->getNumChildComponents()); steps > 0; --steps)
        menu->keyPressed (Key (Key::downKey));

    menu->keyPressed (Key (oneIn (10) ? Key::escapeKey : Key::returnKey));

    if (menu != nullptr && menu == getModal()) // the item has a menu of its own
        menu->keyPressed (Key (Key::rightKey));
}

void RandomUser::answerAlert (juce::AlertWindow& alert)
{
    for (auto* field : findAll<juce::TextEditor> (alert))
        if (! field->isReadOnly() && ! oneIn (3))
            field->setText (pickText());

    auto* button = alert.getButton (pick (alert.getNumButtons()));

    if (button->getButtonText() == "Cancel")
        button = alert.getButton (pick (alert.getNumButtons()));

    note ("  press " + button->getButtonText());
    button->triggerClick();
}

void RandomUser::answerChooser (juce::FileChooserDialogBox& chooser)
{
    auto& browser = findChild<juce::FileBrowserComponent> (chooser);

    const auto file = browser.isSaveMode() ? folder.getChildFile ("Saved " + juce::String (pick (4)))
                                           : pickFile ([&] (auto& each) { return browser.isFileSuitable (each); });

    for (auto* field : findAll<juce::TextEditor> (browser))
        field->setReadOnly (false); // where several files may be chosen, none can be typed

    note ("  choose " + file.getFileName());
    browser.setFileName (file == juce::File() ? folder.getFullPathName() : file.getFullPathName());
    chooser.exitModalState (oneIn (10) ? 0 : 1);
}

void RandomUser::fillIn (juce::Component& dialogToFill)
{
    const Watched dialog (&dialogToFill);

    for (auto* field : findAll<juce::TextEditor> (dialogToFill))
        if (! field->isReadOnly() && field->isEmpty())
            field->setText (pickText());

    for (int i = pick (4); i > 0 && dialog != nullptr && dialog == getModal(); --i)
        useAnythingIn (dialog);

    for (int i = 0; i < 3 && dialog != nullptr && dialog == getModal(); ++i)
        press (dialog, "*");

    if (dialog != nullptr && dialog == getModal() && oneIn (2))
        pressKey (*dialog, Key (Key::escapeKey));
}
