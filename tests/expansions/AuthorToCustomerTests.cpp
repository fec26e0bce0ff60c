#include "controls/FontLibrary.h"
#include "model/interface/InterfaceTree.h"
#include "services/FileReplacement.h"
#include "tests/support/Children.h"
#include "tests/support/FileChooserProgram.h"
#include "tests/support/HostWindow.h"
#include "tests/support/RealScreen.h"
#include "tests/support/TestBundle.h"
#include "tests/support/TestFonts.h"
#include "tests/support/TestInstrument.h"
#include "tests/support/TestPacks.h"
#include "tests/support/TestPictures.h"
#include "tests/support/TestProgram.h"

#if JUCE_LINUX

/** A pack's whole way: from its author's project into an exported plug-in in somebody else's host. */
class AuthorToCustomerTests final : public juce::UnitTest
{
public:
    AuthorToCustomerTests() : juce::UnitTest ("A pack from its author to a customer", "expansions") {}

    void runTest() override
    {
        beginTest ("the author exports a pack with samples, a picture, a font and a skin");

        const ScopedHome customer;
        const auto package = customer.folder.getChildFile ("Pads.vnexp");
        makePackage (package);

        beginTest ("with the author's files gone, the plug-in installs it, shows its skin and plays its presets");

        const FileChooserProgram chooser (customer, "echo '" + package.getFullPathName() + "'");
        TestInstrument maker;
        const TestBundle bundle (customer.folder, "Keys", createInstrument (maker));
        auto plugin = bundle.load();
        window = std::make_unique<HostWindow> (*plugin, juce::Point (50, 50));
        expectLook (ownColour);
        expectPitch (*plugin, 220.0);

        openBrowser();
        click (installButton);
        expectPitch (*plugin, 440.0);
        click (secondPreset);
        expectPitch (*plugin, 880.0);
        click (closeButton);
        expectLook (skinColour);
        expect (RealScreen::capture (*window).getPixelAt (420, 320) == pictureColour);

        Expansion installed;
        installed.loadFromFolder (FileUtil::getPluginAppDataDir ("Acme", "Keys").getChildFile ("Expansions/Pads"));
        expectEquals (
            FontLibrary::getFontFromTree (installed.loadGUISkin().getChildWithName (IDs::FONT)).getTypefaceName(),
            juce::String ("Wobotx"));

        beginTest ("the host's session brings that back");

        juce::MemoryBlock session;
        plugin->getStateInformation (session);
        const auto reopened = bundle.load();
        reopened->setStateInformation (session.getData(), (int) session.getSize());
        window = nullptr;
        window = std::make_unique<HostWindow> (*reopened, juce::Point (50, 50));
        expectLook (skinColour);
        expectPitch (*reopened, 880.0);

        beginTest ("a song that was saved while the pack was missing has it back once it is installed");

        window = nullptr;
        installed.folder.deleteRecursively();
        const auto without = bundle.load();
        without->setStateInformation (session.getData(), (int) session.getSize());
        window = std::make_unique<HostWindow> (*without, juce::Point (50, 50));
        expectLook (ownColour);
        expectEquals (playMiddleC (*without), 0.0, "silence rather than another recording");

        juce::MemoryBlock savedWithout;
        without->getStateInformation (savedWithout);
        openBrowser();
        click (installButton);
        expectPitch (*without, 880.0);
        click (closeButton);
        expectLook (skinColour);

        reopened->setStateInformation (savedWithout.getData(), (int) savedWithout.getSize());
        window = nullptr;
        window = std::make_unique<HostWindow> (*reopened, juce::Point (50, 50));
        expectLook (skinColour);
        expectPitch (*reopened, 880.0);

        beginTest ("the plug-in's own presets and look can be had again");

        openBrowser();
        click (belowCards);
        expectPitch (*reopened, 220.0);
        click (closeButton);
        expectLook (ownColour);

        window = nullptr;
        runMessages (100); // the plug-in's framework wants to tell the mouse that the window is gone
    }

private:
    std::unique_ptr<HostWindow> window;
    const juce::Colour ownColour { 0xff803010 }, skinColour { 0xff108030 }, pictureColour { 0xfff0f020 };

    // In a window of 800 by 500
    const juce::Point<int> browserButton { 40, 440 }, installButton { 550, 28 }, closeButton { 772, 28 },
                           secondPreset { 600, 116 }, belowCards { 100, 400 };

    static juce::ValueTree createInterface (juce::Colour background)
    {
        auto button = createButtonState (0, 0, 20, 420, 800, 500);
        button.setProperty (IDs::text, "Expansions", nullptr);
        return { IDs::GUI, { { IDs::guiW, 800 }, { IDs::guiH, 500 }, { IDs::bgColor, background.toString() } }, { button } };
    }

    /** Every sample is called the same. */
    static juce::ValueTree createPreset (TestInstrument& studio, const juce::String& presetName, double frequency)
    {
        studio.folder.getChildFile (presetName).createDirectory();
        const auto file = studio.writeFile (presetName + "/C3.wav", TestInstrument::makeSine (frequency, 48000.0, 48000), 48000.0);

        auto preset = createPresetState (presetName), layer = createLayerState (0, "Layer");
        layer.appendChild (createSampleState (file, 60, { 0, 127 }, { 0, 127 }), nullptr);
        preset.appendChild (layer, nullptr);
        return preset;
    }

    void makePackage (const juce::File& package)
    {
        TestProgram author;
        TestInstrument studio;

        const auto picture = studio.folder.getChildFile ("logo.png");
        replaceFile (picture, [&] (auto& stream)
        {
            return juce::PNGImageFormat().writeImageToStream (TestPictures::createColourStrip (40, 40, { pictureColour }), stream);
        });

        expect (FontLibrary::importUserAssetFont (createFont (studio.folder.getChildFile ("font.ttf"), "Wobotx", "Regular")));
        auto gui = createInterface (skinColour), label = createLabelState (0, 2, 200, 100, 800, 500, 30.0f, "Pads");
        gui.appendChild (createStaticImageState (picture, 0, 1, 400, 300, 40, 40), nullptr);
        gui.appendChild (label.setProperty (IDs::labelTypeface, "Wobotx Regular", nullptr), nullptr);

        const juce::ValueTree instrument { IDs::INSTRUMENT, {}, { createPreset (studio, "Air", 440.0),
                                                                  createPreset (studio, "Bell", 880.0) } };
        replaceProjectContent (author.project, { IDs::VANTREL_STATE, {}, { gui, instrument } });
        author.main.reloadSampler();

        ExpansionManager disk;
        disk.expansionsFolder = FileUtil::getExpansionsFolder ("Vantrel", {});
        addTestPack (disk, "Pads", {});

        auto& page = *author.main.getPages().expansionBrowser;
        pressButton (page, "Refresh");
        page.selectExpansion (0);
        runPendingMessages();
        pressButton (page, "Save Pack");
        page.exportPackage (package);
        expect (runMessagesUntil ([]
        {
            const auto* open = juce::Component::getCurrentlyModalComponent();
            return open != nullptr && open->getName() == "Expansion Exported";
        }));
        expect (package.existsAsFile() && author.answer ("OK"));
    }

    ExportContext createInstrument (TestInstrument& maker) const
    {
        auto context = createContext ("Keys", "Acme");
        context.pluginType = PluginType::instrument;
        context.projectState = { IDs::VANTREL_STATE,
                                 {},
                                 { createInterface (ownColour),
                                   { IDs::INSTRUMENT, {}, { createPreset (maker, "Own", 220.0) } } } };
        return context;
    }

    void click (juce::Point<int> place) const    { RealScreen::drag (*window, place, place); }
    juce::Colour getCornerColour() const         { return RealScreen::capture (*window).getPixelAt (5, 5); }

    bool waitUntil (const std::function<bool()>& condition) const
    {
        return runMessagesUntil ([&] { RealScreen::moveMouse (*window, { 5, 5 }); return condition(); });
    }

    void expectLook (juce::Colour colour)
    {
        expect (waitUntil ([&] { return getCornerColour() == colour; }), "not " + colour.toString());
    }

    void openBrowser()
    {
        click (browserButton);
        expect (waitUntil ([&] { return getCornerColour().getBrightness() < 0.2f; }), "no browser");
    }

    void expectPitch (juce::AudioPluginInstance& plugin, double frequency)
    {
        double heard = 0.0;
        waitUntil ([&] { return std::abs ((heard = playMiddleC (plugin)) - frequency) < 10.0; });
        expectWithinAbsoluteError (heard, frequency, 10.0);
    }

    /** In Hz; 0 for silence. */
    static double playMiddleC (juce::AudioPluginInstance& plugin)
    {
        constexpr int blockSize = 512, numBlocks = 40;
        juce::AudioBuffer<float> block (2, blockSize);
        int numPeriods = 0;
        bool isHigh = false;

        for (int i = 0; i < 2 * numBlocks; ++i)
        {
            juce::MidiBuffer midi;

            if (i % numBlocks == 0)
                midi.addEvent (i == 0 ? TestInstrument::on (60) : TestInstrument::off (60), 0);

            block.clear();
            plugin.processBlock (block, midi);

            for (int n = 0; n < blockSize && i < numBlocks; ++n)
                if (std::abs (block.getSample (0, n)) > 0.01f && ! std::exchange (isHigh, block.getSample (0, n) > 0.0f) && isHigh)
                    ++numPeriods;
        }

        return numPeriods * 48000.0 / (blockSize * numBlocks);
    }
};

static AuthorToCustomerTests authorToCustomerTests;

#endif
