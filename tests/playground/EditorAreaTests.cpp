#if JUCE_LINUX

#include "export/playground/EditorArea.h"
#include "tests/playground/FakePlugin.h"
#include "tests/support/Messages.h"
#include "widgets/X11.h"

/** A plug-in whose toolkit shows its window itself, without telling the framework. */
class EditorAreaTests final : public juce::UnitTest
{
public:
    EditorAreaTests() : UnitTest ("Editor area", "playground") {}

    void runTest() override
    {
        beginTest ("a plug-in's own window is hidden before it is handed to the desktop");

        auto& xlib = *findFrameworkXlib();
        auto* display = juce::XWindowSystem::getInstance()->getDisplay();
        const auto isShown = [&] (::Window window)
        {
            XWindowAttributes attributes {};
            xlib.xGetWindowAttributes (display, window, &attributes);
            return attributes.map_state != IsUnmapped;
        };

        EditorArea area (juce::Colours::black);
        area.setBounds (50, 50, 300, 200);
        area.addToDesktop (juce::ComponentPeer::windowIsTemporary);
        area.setVisible (true);

        FakePlugin plugin (2, 2);
        auto editor = std::make_unique<Editor> (plugin);
        auto& host = editor->host;
        area.setEditor (std::move (editor));
        runPendingMessages();

        const auto window = xlib.xCreateWindow (display, (::Window) host.getHostWindowID(), 0, 0, 100, 50, 0, CopyFromParent, InputOutput,
                                                nullptr, 0, nullptr);
        xlib.xMapWindow (display, window);
        expect (runMessagesUntil ([&] { return isShown (window); }));
        runMessages (100);

        area.setEditor (nullptr);
        expect (! isShown (window));
        xlib.xDestroyWindow (display, window);
    }

private:
    struct Editor final : juce::AudioProcessorEditor
    {
        explicit Editor (juce::AudioProcessor& processor) : AudioProcessorEditor (processor)
        {
            setSize (100, 50);
            addAndMakeVisible (host);
            host.setBounds (getLocalBounds());
        }

        ~Editor() override    { host.removeClient(); }

        juce::XEmbedComponent host { true, false };
    };
};

static EditorAreaTests editorAreaTests;

#endif
