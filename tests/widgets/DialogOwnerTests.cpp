#include "tests/support/Messages.h"
#include "widgets/DialogOwner.h"

#if JUCE_LINUX

#include "widgets/X11.h"

struct DialogOwnerTests final : public juce::UnitTest
{
    DialogOwnerTests() : UnitTest ("Dialogs' owner", "widgets") {}

    /** A program's or a host's window, with the part that opens dialogs in it. */
    struct MainWindow final : juce::DocumentWindow
    {
        MainWindow() : DocumentWindow ("Main", juce::Colours::black, allButtons)
        {
            setUsingNativeTitleBar (true);
            setSize (300, 200);
            setVisible (true);
        }
    };

    static Window getId (const juce::Component& window)    { return reinterpret_cast<Window> (window.getWindowHandle()); }

    /** 0 when it names none. */
    static Window findOwner (const juce::Component& window)
    {
        auto* display = XOpenDisplay (nullptr);
        Window owner = 0;
        const auto isNamed = XGetTransientForHint (display, getId (window), &owner) != 0;
        XCloseDisplay (display);
        return isNamed ? owner : 0;
    }

    void runTest() override
    {
        beginTest ("a dialog names the window that it belongs to, a question about it names the dialog, and menus name none");

        MainWindow host;
        expect (runMessagesUntil ([&host]
        {
            const auto frame = host.getPeer()->getFrameSizeIfPresent();
            return frame && frame->getTop() > 0; // the window manager has it
        }));
        runMessages (50);

        juce::Component editor; // a plug-in's, in the host's window
        editor.setBounds (0, 0, 100, 100);
        editor.addToDesktop (0, host.getWindowHandle());
        editor.setVisible (true);

        const DialogOwner owner (editor);
        juce::AlertWindow dialog ("Dialog", {}, juce::MessageBoxIconType::NoIcon),
                          question ("Question", {}, juce::MessageBoxIconType::NoIcon);
        juce::Component menu;
        menu.addToDesktop (juce::ComponentPeer::windowIsTemporary);
        menu.setVisible (true);
        dialog.enterModalState (false);
        question.enterModalState (false);
        runMessages (50);

        expect (findOwner (dialog) == getId (host));
        expect (findOwner (question) == getId (dialog));
        expect (findOwner (menu) == 0);
        expect (findOwner (host) == 0);

        question.exitModalState (0);
        dialog.exitModalState (0);
        runMessages (50);
    }
};

static DialogOwnerTests dialogOwnerTests;

#endif
