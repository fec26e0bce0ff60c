#include "export/dialogs/CompileExportDialog.h"
#include "export/dialogs/EULABuilderDialog.h"
#include "export/dialogs/ExportDialog.h"
#include "export/dialogs/InstallerBuilderDialog.h"
#include "projects/ProjectAgreement.h"
#include "services/web/WebAddress.h"
#include "tests/export/FakeSystem.h"
#include "tests/support/ComponentSearch.h"
#include "tests/support/ExportRun.h"
#include "tests/support/SampledProject.h"

class ExportDialogTests final : public juce::UnitTest
{
public:
    ExportDialogTests() : UnitTest ("Export dialogs", "export") {}

    void runTest() override
    {
        testBuildPlugin();
        testAgreement();
        testInstaller();
        testCompiling();
    }

private:
    static juce::TextEditor& getField (juce::Component& form, const juce::String& caption)
    {
        return *findComponent<juce::TextEditor> (form, [&] (auto& editor) { return editor.getName() == caption; });
    }

    static void choose (juce::Component& form, int itemId)
    {
        findComponent<juce::ComboBox> (form)->setSelectedId (itemId);
    }
    static juce::File getDesktop()
    {
        return juce::File::getSpecialLocation (juce::File::userDesktopDirectory);
    }

    /** Returns title and text of the box that follows, and closes it. */
    static juce::String pressAndRead (juce::Component& form, const juce::String& button)
    {
        findButton (form, button)->onClick();

        if (! runMessagesUntil ([] { return ExportRun::getWindow() != nullptr; }, 60000))
            return "no box";

        const auto text = ExportRun::getWindow()->getDescription();
        ExportRun::press ("OK");
        return text;
    }

    /** Opens the form that the button leads to. */
    juce::Component& open (juce::Component& form, const juce::String& button)
    {
        findButton (form, button)->onClick();
        auto& opened = *findComponent<ExportForm> (*juce::Component::getCurrentlyModalComponent());
        expectUsable (opened);
        return opened;
    }

    void cancel (juce::Component& form)
    {
        const juce::Component::SafePointer<juce::Component> shown (&form);
        findButton (form, "Cancel")->onClick();
        expect (runMessagesUntil ([&] { return shown == nullptr; }), "the form stays");
    }

    void expectUsable (juce::Component& form)
    {
        juce::RectangleList<int> taken;

        for (const auto* child : form.getChildren())
        {
            const auto bounds = child->getBounds();
            expect (bounds.getHeight() >= 20 && bounds.getWidth() >= 80 && form.getLocalBounds().contains (bounds)
                        && ! taken.intersects (bounds),
                    child->getName() + " " + bounds.toString());
            taken.add (bounds);
        }
    }

    void expectHas (const juce::String& text, const juce::String& part)
    {
        expect (text.contains (part), "no \"" + part + "\" in: " + text);
    }

    void testBuildPlugin()
    {
        for (const auto isMac : { true, false })
        {
            beginTest (juce::String ("Build Plugin makes the project's plug-in for ") + (isMac ? "macOS" : "Windows")
                       + " as the form names it");

            FakeSystem system (isMac);
            system.addWindowsShell();
            const auto project = createSampledProject();
            ExportDialog dialog (project, system.platform);
            dialog.setSize (800, 600);
            expectUsable (dialog);
            expectEquals (getField (dialog, "Company Name:").getText(), juce::String ("Acme"));

            getField (dialog, "Plugin Name:").setText ("Hall ");
            expectHas (pressAndRead (dialog, "Build Plugin"), "instrument is not installed");

            choose (dialog, 2);
            expectHas (pressAndRead (dialog, "Build Plugin"),
                       "Plugin build exported to " + getDesktop().getFullPathName() + "/VantrelExports");
            expectEquals (project.getChildWithName (IDs::INSTRUMENT)[IDs::instrumentName].toString(),
                          juce::String ("Hall "));

            const auto contents = getDesktop().getChildFile ("VantrelExports/Hall.vst3/Contents");
            expect (contents.getChildFile (isMac ? "MacOS/Hall" : "x86_64-win/Hall.vst3").existsAsFile());
            expectEquals (
                juce::JSON::parse (contents.getChildFile ("Resources/ExportMetadata.json"))["pluginName"].toString(),
                juce::String ("Hall"));
            expect (contents.getChildFile ("Resources/InstrumentState.xml").existsAsFile());
        }

        beginTest ("Test Plugin compiles into a folder of its own, and installs nothing");

        FakeSystem system (true);
        system.addCompiler();
        ExportDialog dialog (createSampledProject(), system.platform);
        const auto bundle = getDesktop().getChildFile ("VantrelTest/Echo.vst3");
        expectHas (pressAndRead (dialog, "Test Plugin"), "Plugin built and copied to:\n" + bundle.getFullPathName());
        expect (bundle.isDirectory() && ! system.platform.vst3Folders[0].exists());

        juce::File (system.platform.cmake).deleteFile();
        expectHas (pressAndRead (dialog, "Test Plugin"), "Could not start build process.");
    }

    void testAgreement()
    {
        beginTest ("an agreement made of a template is saved in the project, and reaches the installer builder");

        const FakeSystem system (true);
        const auto project = createSampledProject();
        ExportDialog dialog (project, system.platform);

        auto& builder = open (dialog, "Edit EULA");
        choose (builder, 2);
        expectEquals (getField (builder, "EULA Text:").getText(), juce::String ("Enter your EULA text here..."));
        findButton (builder, "Load Template")->onClick();
        expectHas (pressAndRead (builder, "Save EULA"), "EULA has been saved to the project settings.");
        expect (getProjectAgreement (project).startsWith ("MIT License")
                    && getProjectAgreement (project).endsWith ("SOFTWARE."));

        getField (builder, "EULA Text:").clear();
        expectHas (pressAndRead (builder, "Save EULA"), "empty");
        cancel (builder);

        auto& installer = open (dialog, "Ship / Build Installer");
        expect (getField (installer, "EULA Text:").getText().startsWith ("MIT License"));
        cancel (installer);
    }

    void testInstaller()
    {
        beginTest ("the installer builder says what is missing, then builds, and without Inno Setup writes its script");

        FakeSystem system (false);
        system.addInstallerTools();
        const auto exports = system.home.folder.getChildFile ("out"),
                   output = exports.getChildFile ("Installers/build/windows");
        juce::StringArray shown;
        const juce::ScopedValueSetter browser (webBrowser, decltype (webBrowser) ([&] (const juce::URL& url)
        {
            shown.add (url.getDomain());
        }));

        InstallerBuilderDialog dialog (" ", " ", exports, " ", system.platform);
        dialog.showFolder = [&] (const juce::File& folder) { shown.add (folder.getFileName()); };
        expectHas (pressAndRead (dialog, "Build Shipping Installer"),
                   "Export the plugin first. Vantrel could not find the export folder");
        exports.createDirectory();
        expectHas (pressAndRead (dialog, "Build Shipping Installer"),
                   "No exported VST3, CLAP, or data payload was found");

        system.home.createFile ("out/My Plugin.vst3/Contents/x86_64-win/My Plugin.vst3");
        system.home.createFile ("out/My Plugin_Data/PluginData.rom");
        getField (dialog, "Version:").setText ("2.1");
        getField (dialog, "EULA File (optional):").setText (system.home.createFile ("terms.txt",
                                                                                    "Chosen terms").getFullPathName());

        const auto setup = output.getChildFile ("My_Plugin-2.1-Windows-Setup.exe");
        expectHas (pressAndRead (dialog, "Build Shipping Installer"), "Installer created:\n" + setup.getFullPathName());
        expectHas (setup.loadFileAsString(), "Chosen terms");

        const auto manifest = juce::JSON::parse (output.getChildFile ("My Plugin-PluginInstaller.json"));
        expectEquals (manifest["installerName"].toString(), juce::String ("My_Plugin-2.1"));
        expectEquals (manifest["payloads"][1]["windowsSource"].toString(), juce::String ("../../../My Plugin_Data"));

        system.home.folder.getChildFile ("bin/ISCC").deleteFile();
        expectHas (pressAndRead (dialog, "Generate Installer"),
                   "script instead:\n" + output.getChildFile ("My_Plugin-2.1.iss").getFullPathName());
        expectEquals (shown.joinIntoString (" "), juce::String ("windows jrsoftware.org windows"));

        getField (dialog, "Version:").setText ("../x");
        expectHas (pressAndRead (dialog, "Generate Installer"),
                   "Installer build failed:\nThe manifest's productVersion can't be used");
    }

    void testCompiling()
    {
        beginTest ("the compile dialog exports what its controls say");

        FakeSystem system (true);
        system.addCompiler ("[ -e \"$HOME/hang\" ] && { rm \"$HOME/hang\"; sleep 600; }");
        auto dialog = std::make_unique<CompileExportDialog> (
            createSampledProject(), juce::Array { system.home.createFile ("kick.wav") }, system.platform);
        expectUsable (*dialog);

        getField (*dialog, "Plugin Name:").setText (" ");
        expectHas (pressAndRead (*dialog, "Export"), "Plugin name cannot be empty");

        getField (*dialog, "Plugin Name:").setText (" My Synth ");
        findButton (*dialog, "Effect (FX)")->setToggleState (true, juce::sendNotification);
        expectHas (pressAndRead (*dialog, "Export"), "The plugin has also been installed to your VST3 folder.");
        expect (showsLabel (*dialog, "Export complete! Plugin saved to Desktop/VantrelExports"));

        const auto metadata = getDesktop().getChildFile ("VantrelExports/My_Synth.vst3/Contents/Resources/ExportMetadata.json");
        expectEquals (juce::JSON::parse (metadata)["pluginType"].toString(), juce::String ("fx"));
        expect (system.home.folder.getChildFile ("project/Resources/kick.wav").exists());

        beginTest ("closing it ends the export");

        const auto hang = system.home.createFile ("hang"),
                   project = getDesktop().getChildFile ("VantrelExports/My_Synth_build");
        findButton (*dialog, "Export")->onClick();
        expect (runMessagesUntil ([&] { return ! hang.exists(); }) && project.exists());
        dialog.reset();
        expect (runMessagesUntil ([&] { return ! project.exists(); }));
        runPendingMessages();
        expect (ExportRun::getWindow() == nullptr);
    }
};

static ExportDialogTests exportDialogTests;
