#include "model/IDs.h"
#include "model/interface/ControlKinds.h"
#include "model/interface/InterfaceTree.h"
#include "services/TreeFiles.h"
#include "tests/support/ScopedHome.h"

namespace
{
    /** "name=value" for each property, in order of names: texts in quotes, paths by their file's name, fractions with a point. */
    juce::String describe (const juce::ValueTree& node)
    {
        juce::StringArray properties;

        for (int i = 0; i < node.getNumProperties(); ++i)
        {
            const auto name = node.getPropertyName (i);
            const auto& value = node[name];
            auto text = value.toString();

            if (value.isString())       text = "'" + (text.containsChar ('/') ? text.fromLastOccurrenceOf ("/", true, false) : text) + "'";
            else if (value.isBool())    text = (bool) value ? "true" : "false";
            else if (value.isDouble())  text = juce::String ((double) value, 2);

            properties.add (name.toString() + "=" + text);
        }

        properties.sort (true);
        return properties.joinIntoString (" ");
    }

    juce::ValueTree createLabel (int index, int compIndex, int x, int y, int canvasWidth, int canvasHeight)
    {
        return createLabelState (index, compIndex, x, y, canvasWidth, canvasHeight, 15.0f, "Label");
    }
}

struct InterfaceTreeTests final : public juce::UnitTest
{
    InterfaceTreeTests() : juce::UnitTest ("Interface tree", "model") {}

    void runTest() override
    {
        testDefaults();
        testPlacement();
        testTabs();
        testDropDownLink();
        testPictures();
        testKinds();
    }

    void testDefaults()
    {
        beginTest ("new controls carry what files, designer and plug-in expect");

        struct Case { juce::ValueTree (*create) (int, int, int, int, int, int); const char *type, *properties; };

        const Case cases[]
        {
            { createKnobState, "KNOB",
              "compIndex=7 frameHeight=256 guiType=1 h=54 imageWidth=256 knobIndex=2 linkID='' opacity=1.00 stripImageName='default_knob' "
              "stripImagePath='/default_knob.png' useLayerLinkID=false w=54 x=10 y=20" },
            { createFaderState, "FADER",
              "compIndex=7 faderImageName='default_vertfader' faderImagePath='/default_vertfader.png' faderIndex=2 guiType=2 h=156 linkID='' "
              "opacity=1.00 useLayerLinkID=false w=28 x=10 y=20" },
            { createButtonState, "BUTTON",
              "buttonIndex=2 compIndex=7 guiType=3 h=44 linkID='' numFrames=0 offButtonH=256 offButtonW=256 offImageName='default_offButton' "
              "offImagePath='/default_offButton.png' onButtonH=256 onButtonW=256 onImageName='default_onButton' onImagePath='/default_onButton.png' "
              "opacity=1.00 panelId='' toggle=true toggleState=false w=44 x=10 y=20" },
            { createLabel, "LABEL",
              "compIndex=7 fontHeight=15.00 guiType=4 h=75 labelIndex=2 labelTypeface='<Sans-Serif>' panelId='' text='Label' textColor='ffffffff' "
              "toggleState=false w=75 x=10 y=20" },
            { createDropDownState, "DROPDOWN",
              "arrowColor='ffffffff' bgColor='ff263238' centeredText=false compIndex=7 dropDownIndex=2 dropDownTypeface='<Sans-Serif>' guiType=5 h=25 "
              "linkID='Preset Select' outlineColor='ff8e989b' popupBackgroundColor='ff151a1d' popupHighlightColor='55ff9500' textColor='ffffffff' w=90 x=10 y=20" },
            { createMeterState, "METER",
              "compIndex=7 guiType=6 h=96 linkID='L Out' maxReading=12.00 meterIndex=2 minReading=-60.00 offImageName='default_offmeter' "
              "offImagePath='/default_offmeter.png' onImageName='default_onmeter' onImagePath='/default_onmeter.png' opacity=1.00 w=24 x=10 y=20" },
            { createVUMeterState, "VUMETER",
              "compIndex=7 frameHeight=256 guiType=7 h=72 imageWidth=256 linkID='L Out' maxReading=12.00 minReading=-60.00 opacity=1.00 "
              "stripImageName='default_vumeter' stripImagePath='/default_vumeter.png' vuMeterIndex=2 w=128 x=10 y=20" },
            { createKeyboardState, "KEYBOARD",
              "blackNoteColor='ff000000' compIndex=7 guiType=8 h=50 keyboardIndex=2 keyDownColor='ffb6b600' keyOverColor='80ffff00' keyRangeEnd=127.00 "
              "keyRangeStart=0.00 keyWidth=0.25 lineColor='66000000' w=316 whiteNoteColor='ffffffff' x=10 y=20" },
            { createDrumPadState, "DRUMPAD",
              "colorizeDrumPad=true compIndex=7 drumImageName='default_drumpad_bw' drumImagePath='/default_drumpad_bw.png' drumIndex=2 "
              "drumPadOffColor='ffff0000' drumPadOnColor='ffffff00' guiType=9 h=102 midiNote=38 opacity=1.00 toggleState=false w=102 x=10 y=20" },
            { createMidiMeterState, "MIDIMETER",
              "compIndex=7 guiType=10 h=44 midiMeterIndex=2 numFrames=0 offImageName='default_offButton' offImagePath='/default_offButton.png' "
              "onImageName='default_onButton' onImagePath='/default_onButton.png' opacity=1.00 toggleState=false w=44 x=10 y=20" },
            { createVendorButtonState, "VENDORBUTTON",
              "borderColor='ffffffff' buttonOffColor='ff263238' buttonOnColor='ff181f22' compIndex=7 guiType=11 h=25 textOffColor='ffffffff' "
              "textOnColor='ffffffff' toggleState=false vendorButtonIndex=2 vendorName='' vendorUrl='' w=90 x=10 y=20" },
            { createSpectrumAnalyzerState, "ANALYZER",
              "analyzerIndex=2 bgColor='ff263238' compIndex=7 freqColor='ffffffff' guiType=12 h=200 w=400 x=10 y=20" },
            { createTabbedContainerState, "TABBEDCONTAINER",
              "activeTabIndex=0 compIndex=7 guiType=13 h=600 opacity=1.00 tabbedContainerIndex=2 w=1000 x=10 y=20" },
            { createVisualEQState, "VisualEQ",
              "animationSpeed=1.00 compIndex=7 displayMode=0 enableAnimations=true enabled=true enableGlow=true enableGradient=true glowIntensity=0.60 "
              "gradientOpacity=0.30 guiType=14 h=200 showPostEQ=true showPreEQ=false showSpectrogram=false showSpectrum=true spectrogramOpacity=0.30 "
              "spectrumOpacity=0.50 useOpenGL=true visualEQIndex=2 w=400 x=10 y=20" },
            { createExpansionBrowserState, "ASSETBROWSER",
              "browserIndex=2 browserMode='expansion' compIndex=7 guiType=15 h=300 linkID='' opacity=1.00 panelId='' w=400 x=10 y=20" },
            { createStaticImageState, "STATICIMAGE",
              "compIndex=7 h=600 hue=50.00 hueSaturationOn=false lightness=0.00 panelId='' saturation=50.00 staticImageIndex=2 "
              "staticImageName='default_static' staticImagePath='/default_static.png' toggleState=false w=1000 x=10 y=20" },
        };

        for (const auto& c : cases)
        {
            const auto node = c.create (2, 7, 10, 20, 1000, 600);
            expectEquals (node.getType().toString(), juce::String (c.type));
            expectEquals (describe (node), juce::String (c.properties));
            expectEquals (node.getChildWithName (IDs::LAYERLINKIDS).getNumChildren(), node.hasProperty (IDs::useLayerLinkID) ? 1 : 0);
        }

        const auto gui = createGUIState(), blank = createBlankGUIState();
        expectEquals ((int) gui[IDs::guiH], 492);
        expectEquals ((int) blank[IDs::guiH], 600);
        expect (blank.getChildWithName (IDs::LAYERS).isValid());
        expectEquals (describe (gui).replace ("guiH=492", "guiH=600"), describe (blank));
    }

    void testPlacement()
    {
        beginTest ("a new control starts inside the canvas");

        struct Case { const char* what; int x, y, canvasWidth, canvasHeight; juce::Rectangle<int> expected; };

        for (const auto& c : { Case { "beyond the right and bottom edge", 5000, 5000, 1000, 492, { 946, 438, 54, 54 } },
                               Case { "before the left and top edge", -10, -1, 1000, 492, { 0, 0, 54, 54 } },
                               Case { "canvas smaller than the control", 80, 30, 40, 20, { 50, 30, 40, 20 } } })
        {
            const auto knob = createKnobState (0, 0, c.x, c.y, c.canvasWidth, c.canvasHeight);
            expect (juce::Rectangle<int> (knob[IDs::x], knob[IDs::y], knob[IDs::w], knob[IDs::h]) == c.expected, c.what);
        }

        expectEquals ((int) createKeyboardState (0, 0, 0, 0, 1000, 30)[IDs::h], 50);
        expectEquals ((int) createStaticImageState (0, 0, -70, 0, -5, 9000)[IDs::x], -70);
        expectEquals ((int) createStaticImageState (0, 0, -70, 0, -5, 9000)[IDs::w], -5);
    }

    void testTabs()
    {
        beginTest ("a tabbed container comes with three pages of their own ids");

        const auto tabs = createTabbedContainerState (4, 0, 0, 0, 400, 300).getChildWithName (IDs::TABS);
        expectEquals (tabs.getNumChildren(), 3);
        expectEquals (describe (tabs.getChild (2)), juce::String ("tabColor='ff455a64' tabId='container_4_tab_2' tabName='Page 3'"));
    }

    void testDropDownLink()
    {
        beginTest ("the link id null leaves a drop-down without one, an empty one stays");

        for (const auto* linkID : { "null", "", "Filter Type" })
        {
            const auto node = createCustomDropDownState (0, 0, 0, 0, 90, 25, "ff000001", "ff000002", "ff000003",
                                                         "ff000004", linkID, "Arial", true);
            expect (node.hasProperty (IDs::linkID) == (juce::String (linkID) != "null"), linkID);
            expectEquals (node[IDs::popupBackgroundColor].toString(), juce::String ("ff000002"));
            expectEquals (node[IDs::popupHighlightColor].toString(), juce::String ("ff000003"));
        }
    }

    void testPictures()
    {
        beginTest ("a picture of any name is found again after saving, under the name that its control holds");

        const ScopedHome home;

        for (const auto* fileName : { "Knob 1 (big).png", "808.png", "\xc3\xa4 b;c.png", "plain.jpg" })
        {
            const auto file = home.createFile (juce::CharPointer_UTF8 (fileName));
            juce::Image picture (juce::Image::RGB, 3, 2, true);
            juce::MemoryOutputStream data;
            juce::PNGImageFormat().writeImageToStream (picture, data);
            file.replaceWithData (data.getData(), data.getDataSize());

            auto gui = createBlankGUIState();
            auto images = gui.getOrCreateChildWithName (IDs::IMAGES, nullptr);
            gui.appendChild (createStaticImageState (file, 0, 0, 0, 0, 10, 10), nullptr);
            addImageFileToImagesState (images, file, 1.0f);

            const auto project = home.folder.getChildFile ("project.xml");
            expect (saveValueTree (gui, project));

            const auto loaded = loadValueTree (project);
            const auto control = loaded.getChildWithName (IDs::STATICIMAGE);
            const auto entry = loaded.getChildWithName (IDs::IMAGES).getChildWithName (control[IDs::staticImageName].toString());
            expectEquals (getImageFromString (entry[IDs::imageData]).getWidth(), 3, file.getFileName());
            expectEquals (control[IDs::staticImagePath].toString(), file.getFullPathName());
        }

        juce::ValueTree images (IDs::IMAGES);
        addImageFileToImagesState (images, home.createFile ("text.png", "no picture"), 0.5f);
        expectEquals (describe (images.getChild (0)), juce::String ("imageData='' imageScale=0.50"));
    }

    void testKinds()
    {
        beginTest ("control kinds are found by all forms of their node type, other nodes are none");

        struct Case { const char* nodeType; const char* index; };

        for (const auto& c : { Case { "KNOB", "knobIndex" }, Case { "Led", "ledIndex" }, Case { "PANELCONTAINER", "index" },
                               Case { "TabbedContainer", "tabbedContainerIndex" }, Case { "VisualEQ", "visualEQIndex" } })
        {
            const auto* kind = findControlKind (juce::Identifier (c.nodeType));
            expect (kind != nullptr && kind->indexProperty == juce::Identifier (c.index), c.nodeType);
        }

        for (const auto* other : { "LAYERS", "IMAGES", "FONT", "IMPORTEDFONT", "TABS" })
            expect (findControlKind (juce::Identifier (other)) == nullptr, other);

        for (int i = 0; i < (int) getControlKinds().size(); ++i)
            expect (getControlKind ((ControlType) i).type == (ControlType) i);
    }
};

static InterfaceTreeTests interfaceTreeTests;
