/*
 * Builds the constant tables that describe a preset's parameters and converts between a control's
 * position, 0 to 1, and the value a project stores. Small helpers make one Entry for each
 * parameter, makeEntries() lists them, and column() splits that list into one table per field, so
 * that a single index reads name, kind, range, choices, default and text function.
 * findCatalogueIndex() turns a link id into that index, and getLinkedProperty() and
 * resolveLegacyLinkID() build on it. With the index, toStoredValue() and toControlValue() pick the
 * conversion by the parameter's kind. The objects at file level are constructed from top to
 * bottom, so each must stay below those it is made from.
 */
#include "model/instrument/Catalogue.h"

#include "model/links/ModuleLink.h"

#include <unordered_map>

using Range = juce::NormalisableRange<float>;
using TextFunction = std::function<juce::String (float)>;

//==============================================================================
static juce::StringArray countingTexts (int first, int last)
{
    // Both ends are included: (0, 12) gives 13 texts. The list is empty when last is below first.
    juce::StringArray texts;

    for (int i = first; i <= last; ++i)
        texts.add (juce::String (i));

    return texts;
}

// A choice is stored as its position in one of these lists, so moving or inserting a text changes
// what saved projects mean. Number of Voices stores its position plus one.
const juce::StringArray synthModeStrs       { "Mono", "Poly", "Mono Legato" };
const juce::StringArray numVoicesStrs       { countingTexts (1, 32) };
const juce::StringArray bendRangeStrs       { countingTexts (0, 12) };
const juce::StringArray lfoTypeStrs         { "Sine", "Saw", "Square", "Triangle", "Random", "Noise", "Sample & Hold", "Sine & Saw" };
const juce::StringArray lfoRoutingStrs      { "None", "Pitch", "Pan", "Filter", "Volume", "PWM", "Osc Mix", "Ring Mod" };
const juce::StringArray filterTypeStrs      { "None", "Low-pass", "High-pass" };
const juce::StringArray filterSlopeStrs     { "12 dB/oct", "24 dB/oct", "36 dB/oct", "48 dB/oct" };
const juce::StringArray filterQStrs         { "0.5", "0.707", "1", "2", "4", "8" };
const juce::StringArray delayDivisionStrs   { "1/1", "1/2", "1/2 D", "1/2 T", "1/4", "1/4 D", "1/4 T", "1/8", "1/8 D", "1/8 T",
                                              "1/16", "1/16 D", "1/16 T", "1/32", "1/32 T" };
const juce::StringArray irStrs              { "Plate", "Room", "Hall", "Church", "Gallery" };
const juce::StringArray arpModeStrs         { "Up", "Down", "Up/Down", "Down/Up", "Random" };
const juce::StringArray arpOctaveStrs       { countingTexts (1, 4) };
// Unlike the other lists, this one belongs to a continuous entry: Arp Gate stores the per cent
// itself, 75.0, and not the position 2 of "75%".
const juce::StringArray arpGateStrs         { "25%", "50%", "75%", "90%", "100%" };
const juce::StringArray arpStepsStrs        { "1", "2", "4", "8", "16", "32", "64", "128" };
const juce::StringArray arpPatternStrs      { "Forward", "Reverse", "Alternate", "Random" };
const juce::StringArray synthWaveformStrs   { "Sine", "Saw", "Square", "Triangle" };
const juce::StringArray synthUnisonStrs     { "1", "2", "3", "4", "8" };
const juce::StringArray fmAlgorithmStrs     { countingTexts (1, 8) };
const juce::StringArray flangerLfoShapeStrs { "Triangle", "Sine", "Saw" };
const juce::StringArray tremoloWaveformStrs { "Sine", "Square", "Saw" };

//==============================================================================
const Range percentageRange       { 0.0f, 100.0f, 0.1f };
const Range doublePercentageRange { 0.0f, 200.0f, 0.1f };
const Range panRange              { -100.0f, 100.0f, 1.0f };
const Range tuneRange             { -48.0f, 48.0f, 1.0f };

// Equal steps of the position multiply the frequency by equal factors: the middle gives 20 *
// 1000^0.5, about 632 Hz. The way back limits the frequency first, because the logarithm of zero
// or of a negative number would be no usable position.
const Range frequencyRangeFloat   { 20.0f, 20000.0f,
                                    [] (float start, float end, float position) { return start * std::pow (end / start, position); },
                                    [] (float start, float end, float hertz)
                                    { return std::log (juce::jlimit (start, end, hertz) / start) / std::log (end / start); } };

static const Range bipolarRange   { -100.0f, 100.0f, 0.1f };
// A skew above 1 gives the upper part of the range more of the control's travel: the middle is
// about -19.6 dB, where an even scale would have -24 dB.
static const Range gainRange      { -60.0f, 12.0f, 0.1f, 1.2f };
static const Range wideGainRange  { -60.0f, 40.0f, 0.1f, 1.2f };
// A skew below 1 gives the short times most of the travel: the middle of the control is 10 *
// 0.5^(1 / 0.4), about 1.77 seconds, and not 5.
static const Range envelopeRange  { 0.0f, 10.0f, 0.0001f, 0.4f };
static const Range unitRange      { 0.0f, 1.0f, 0.01f };
static const Range rateRange      { 0.0f, 20.0f, 0.001f, 0.4f };
// Stops short of 0 and has no skew, so the middle is about 10 Hz; in rateRange it is about 3.5 Hz.
static const Range modulationRateRange { 0.01f, 20.0f, 0.01f };
static const Range qRange         { 0.2f, 20.0f, 0.001f };
static const Range eqGainRange    { -24.0f, 24.0f, 0.1f };
static const Range eqBandGainRange { -24.0f, 12.0f, 0.1f };
static const Range pulseWidthRange = []
{
    // Whole per cent, and so never between 0 and 1, where older projects hold shares
    const auto toPercent = [] (float start, float end, float position)    { return std::round (juce::jmap (position, start, end)); };
    // Needs no rounding: a stored value that is not whole still finds its exact place on the
    // control.
    const auto toPosition = [] (float start, float end, float percent)    { return (percent - start) / (end - start); };

    // NormalisableRange does not apply its interval when it converts a position, so toPercent has
    // to round by itself: 0.503 becomes 50. This constructor takes no interval either; it is set
    // afterwards for code that snaps to it or reads it.
    Range range { 0.0f, 100.0f, toPercent, toPosition };
    range.interval = 1.0f;
    return range;
}();
static const Range degreesRange   { 0.0f, 360.0f, 1.0f };
static const Range thresholdRange { -50.0f, 0.0f, 0.1f };
static const Range ratioRange     { 1.0f, 30.0f, 0.1f };
static const Range attackMsRange  { 0.0f, 200.0f, 0.1f };
static const Range releaseMsRange { 5.0f, 5000.0f, 0.1f };

//==============================================================================
static juce::String formatNumber (float value, int decimals)
{
    // The sign is judged after rounding: -0.04 with one decimal reads "-0.0", has no digit from 1
    // to 9 and loses its minus, while -0.06 stays "-0.1".
    const auto text = juce::String (value, decimals);
    return text.containsAnyOf ("123456789") ? text : text.trimCharactersAtStart ("-"); // no "-0.0"
}

static TextFunction withUnit (const char* unit, int decimals)
{
    // The unit is read as UTF-8 because the degree sign takes two bytes, which the plain
    // juce::String constructor does not accept. The function keeps its own copy of the unit, so it
    // can outlive this call.
    return [unit = juce::String::fromUTF8 (unit), decimals] (float value) { return formatNumber (value, decimals) + unit; };
}

// The entries copy these functions while the program starts, so they must be constructed before
// allEntries. Each expects a value in the parameter's own unit and not a control's position.
static const auto percent = withUnit ("%", 1), decibels = withUnit (" dB", 1), milliseconds = withUnit (" ms", 1),
                  seconds = withUnit (" s", 3), cents = withUnit (" cents", 1), degrees = withUnit ("\xc2\xb0", 0),
                  ratioToOne = withUnit (":1", 1), plainNumber = withUnit ("", 2);

static juce::String hertz (float value)
{
    // The decimals follow the size, to keep small steps visible at slow rates: 0.25 gives "0.250
    // Hz", 5 gives "5.00 Hz", 440 gives "440.0 Hz" and 1500 gives "1.50 kHz".
    if (value >= 1000.0f)
        return formatNumber (value / 1000.0f, 2) + " kHz";

    return formatNumber (value, value < 1.0f ? 3 : value < 10.0f ? 2 : 1) + " Hz"; // an LFO can take minutes
}

static juce::String masterGain (float value)
{
    // -60 is the start of gainRange, so the lowest position of the Gain control reads as minus
    // infinity. If that range gets another start, this limit has to move with it.
    return value <= -60.0f ? juce::String ("-inf dB") : decibels (value);
}

static juce::String onOff (float value)
{
    // The same limit as in toStoredValue() and toControlValue(), so text, stored value and control
    // agree; exactly 0.5 is off.
    return value > 0.5f ? "On" : "Off";
}

//==============================================================================
namespace
{
    // The helpers below and the Arp Gate row fill this by position, so the order of the fields
    // matters. Each field becomes a table of its own through column().
    struct Entry
    {
        // The display name, which also serves as a link id. It has to be unique, since
        // findCatalogueIndex() keeps the first entry it meets under a name.
        juce::String name;
        ParameterKind kind;
        Range range;
        juce::StringArray choices;
        // In the form a project stores: a double, a bool or the number of a choice. It stays void
        // for link targets.
        juce::var standard;
        TextFunction toText;
    };

    Entry continuous (const juce::String& name, const Range& range, double standard, TextFunction toText)
    {
        // The default is given in the parameter's own unit and not as a position, such as 20000.0
        // for a cutoff in hertz. The single empty text stands for "no choices".
        return { name, continuousParameter, range, { "" }, standard, std::move (toText) };
    }

    Entry toggle (const juce::String& name, bool standard)
    {
        return { name, toggleParameter, { 0.0f, 1.0f, 1.0f }, { "" }, standard, onOff };
    }

    /** firstValue is what a project stores for the first text. */
    Entry choice (const juce::String& name, const juce::StringArray& texts, const juce::var& standard, int firstValue = 0)
    {
        // The default is a stored value, so 3 for Arp Steps means the fourth text, "8". The range
        // counts positions from 0, even where firstValue is 1: the voices have positions 0 to 31
        // and stored values 1 to 32. The text function takes firstValue off again, so 32 finds the
        // text at 31, and it limits the result so that an odd stored number still shows the
        // nearest text.
        return { name, choiceParameter, { 0.0f, (float) (texts.size() - 1), 1.0f }, texts, standard,
                 [texts, firstValue] (float value)
                 { return texts[juce::jlimit (0, texts.size() - 1, juce::roundToInt (value) - firstValue)]; } };
    }

    Entry linkTarget (const juce::String& name, ParameterKind kind)
    {
        // The default stays void because there is nothing to store in a preset, and the choices
        // hold one empty text even when the kind is choiceParameter.
        return { name, kind, { 0.0f, 1.0f }, { "" }, {}, plainNumber };
    }

    std::vector<Entry> makeEntries()
    {
        // The order must be that of ParameterNames.h, since property names and the Index enum come
        // from there and are matched to these rows by position alone. Two swapped rows would give
        // each property the other's name, range and default.
        std::vector<Entry> entries
        {
            choice ("Synth Mode", synthModeStrs, 1),
            choice ("Number of Voices", numVoicesStrs, 32, 1),
            continuous ("Glide Time", { 0.0f, 8.0f, 0.0001f, 0.25f }, 0.0, seconds),
            choice ("Pitch Bend Range", bendRangeStrs, 2.0),
            continuous ("Attack", envelopeRange, 0.01, seconds),
            continuous ("Decay", envelopeRange, 0.1, seconds),
            continuous ("Sustain", unitRange, 1.0, plainNumber),
            continuous ("Release", envelopeRange, 0.1, seconds),
            choice ("LFO Type", lfoTypeStrs, 0),
            continuous ("LFO Rate", { 0.001f, 20.0f, 0.001f, 0.4f }, 1.0, hertz),
            continuous ("LFO Depth", percentageRange, 0.0, percent),
            choice ("LFO Routing", lfoRoutingStrs, 0),

            toggle ("Drive On/Off", false),
            continuous ("Drive", { 0.0f, 24.0f, 0.1f }, 0.0, decibels),
            choice ("Filter Type", filterTypeStrs, 0),
            continuous ("Filter Cutoff", frequencyRangeFloat, 20000.0, hertz),
            choice ("Filter Slope", filterSlopeStrs, 0),
            continuous ("Chorus Mix", percentageRange, 0.0, percent),
            continuous ("Chorus Rate", rateRange, 0.25, hertz),
            continuous ("Chorus Depth", percentageRange, 50.0, percent),
            continuous ("Phaser Mix", percentageRange, 0.0, percent),
            continuous ("Phaser Rate", rateRange, 0.25, hertz),
            continuous ("Phaser Depth", percentageRange, 50.0, percent),
            continuous ("Phaser Feedback", bipolarRange, 0.0, percent),
            continuous ("Phaser Center Frequency", frequencyRangeFloat, 1000.0, hertz),
            continuous ("Delay Mix", percentageRange, 0.0, percent),
            continuous ("Delay Time", { 0.0f, 3000.0f, 0.1f }, 500.0, milliseconds),
            continuous ("Delay Feedback", percentageRange, 25.0, percent),
            toggle ("Delay Sync", false),
            choice ("Delay Division", delayDivisionStrs, 4),
            continuous ("Reverb Mix", percentageRange, 0.0, percent),
            continuous ("Reverb Size", percentageRange, 50.0, percent),
            continuous ("Reverb Damping", percentageRange, 20.0, percent),
            choice ("Convolution Reverb IR", irStrs, 0),
            continuous ("Convolution Reverb Mix", percentageRange, 0.0, percent),
            continuous ("EQ Low Fc", { 20.0f, 1000.0f, 0.1f }, 125.0, hertz),
            continuous ("EQ Low Gain", eqBandGainRange, 0.0, decibels),
            continuous ("EQ Low Q", qRange, 0.707, plainNumber),
            continuous ("EQ Mid Fc", { 250.0f, 4000.0f, 0.1f }, 1000.0, hertz),
            continuous ("EQ Mid Gain", eqBandGainRange, 0.0, decibels),
            continuous ("EQ Mid Q", qRange, 0.707, plainNumber),
            continuous ("EQ High Fc", { 2000.0f, 20000.0f, 0.1f }, 8000.0, hertz),
            continuous ("EQ High Gain", eqBandGainRange, 0.0, decibels),
            continuous ("EQ High Q", qRange, 0.707, plainNumber),
            continuous ("Distortion Input Gain", wideGainRange, 0.0, decibels),
            continuous ("Distortion Output Gain", wideGainRange, 0.0, decibels),
            continuous ("Distortion Filter Frequency", { 0.0f, 20000.0f, 0.1f }, 7000.0, hertz),
            continuous ("Distortion Filter Gain", wideGainRange, 0.0, decibels),
            continuous ("Gain", gainRange, 0.0, masterGain),
            toggle ("Limiter On/Off", false),
            continuous ("Compressor Threshold", thresholdRange, -20.0, decibels),
            continuous ("Compressor Ratio", ratioRange, 1.0, ratioToOne),
            continuous ("Compressor Knee", { 0.0f, 1.0f, 0.001f }, 0.6, plainNumber),
            continuous ("Compressor Attack", attackMsRange, 15.0, milliseconds),
            continuous ("Compressor Release", releaseMsRange, 50.0, milliseconds),
            continuous ("Compressor Makeup Gain", { -20.0f, 50.0f, 0.1f }, 0.0, decibels),
            continuous ("Compressor Mix", percentageRange, 0.0, percent),

            choice ("Arp Mode", arpModeStrs, 0),
            continuous ("Arp Speed", rateRange, 1.0, hertz),
            choice ("Arp Octaves", arpOctaveStrs, 0),
            { "Arp Gate", continuousParameter, percentageRange, arpGateStrs, 75.0, percent }, // modules offer it as a choice
            continuous ("Arp Swing", percentageRange, 0.0, percent),
            choice ("Arp Steps", arpStepsStrs, 3),
            choice ("Arp Pattern", arpPatternStrs, 0),

            toggle ("Synth Enabled", false),
            choice ("Synth Waveform", synthWaveformStrs, 0),
            continuous ("Synth Pulse Width", pulseWidthRange, 50.0, percent),
            continuous ("Synth Detune", bipolarRange, 0.0, cents),
            choice ("Synth Unison", synthUnisonStrs, 0),
            continuous ("Synth Spread", percentageRange, 0.0, percent),
            continuous ("Synth Phase", degreesRange, 0.0, degrees),
            continuous ("Synth Pan", bipolarRange, 0.0, plainNumber),

            toggle ("Visual EQ Enabled", true),
            choice ("FM Algorithm", fmAlgorithmStrs, 0),
        };

        const auto add = [&entries] (Entry entry) { entries.push_back (std::move (entry)); };
        // Puts the four operators of one setting next to each other: all four ratios, then all
        // four levels, and so on. The names are "FM Operator 1 Ratio" to "FM Operator 4 Ratio";
        // make also receives the operator's number for defaults that differ.
        const auto addForEachOperator = [&add] (const char* setting, auto&& make)
        {
            for (int i = 1; i <= 4; ++i)
                add (make ("FM Operator " + juce::String (i) + " " + setting, i));
        };

        addForEachOperator ("Ratio", [] (auto name, int)
        {
            return continuous (name, { 0.25f, 16.0f, 0.01f, 0.5f }, 1.0, plainNumber);
        });

        addForEachOperator ("Level", [] (auto name, int i)
        {
            // Operator 1 starts at full level and the other three at 0.
            return continuous (name, percentageRange, i == 1 ? 100.0 : 0.0, percent);
        });

        addForEachOperator ("Detune",      [] (auto name, int)   { return continuous (name, bipolarRange, 0.0, cents); });
        addForEachOperator ("Feedback",    [] (auto name, int)   { return continuous (name, percentageRange, 0.0, percent); });
        addForEachOperator ("Waveform",    [] (auto name, int)   { return choice (name, synthWaveformStrs, 0); });
        addForEachOperator ("Attack",      [] (auto name, int)   { return continuous (name, envelopeRange, 0.01, seconds); });
        addForEachOperator ("Decay",       [] (auto name, int)   { return continuous (name, envelopeRange, 0.1, seconds); });
        addForEachOperator ("Sustain",     [] (auto name, int)   { return continuous (name, unitRange, 1.0, plainNumber); });
        addForEachOperator ("Release",     [] (auto name, int)   { return continuous (name, envelopeRange, 0.1, seconds); });
        addForEachOperator ("Env Enabled", [] (auto name, int)   { return toggle (name, true); });

        add (continuous ("FM Modulation Index", percentageRange, 50.0, percent));
        add (continuous ("FM Mix", percentageRange, 0.0, percent));
        add (toggle ("FM Velocity Sensitivity", false));

        // Four entries in a fixed order, shared by the expander, the noise gate and each band of
        // the multiband compressor. One more line here shifts the entries behind every one of
        // these five uses.
        const auto addDynamics = [&add] (const juce::String& name)
        {
            add (continuous (name + " Threshold", thresholdRange, -20.0, decibels));
            add (continuous (name + " Ratio", ratioRange, 1.0, ratioToOne));
            add (continuous (name + " Attack", attackMsRange, 15.0, milliseconds));
            add (continuous (name + " Release", releaseMsRange, 50.0, milliseconds));
        };

        // Six entries for each of the two: the switch, the four dynamics settings and the mix.
        for (const auto* name : { "Expander", "Noise Gate" })
        {
            add (toggle (name + juce::String (" On/Off"), false));
            addDynamics (name);
            add (continuous (name + juce::String (" Mix"), percentageRange, 0.0, percent));
        }

        add (toggle ("De-Esser On/Off", false));
        add (continuous ("De-Esser Frequency", { 2000.0f, 20000.0f, 0.1f }, 6000.0, hertz));
        add (continuous ("De-Esser Threshold", thresholdRange, -20.0, decibels));
        add (continuous ("De-Esser Mix", percentageRange, 0.0, percent));

        add (toggle ("Multiband Compressor On/Off", false));

        // Four entries for each band, between one switch and one mix for the whole effect: 14 in
        // all.
        for (const auto* band : { "Low", "Mid", "High" })
            addDynamics (juce::String ("Multiband Compressor ") + band);

        add (continuous ("Multiband Compressor Mix", percentageRange, 0.0, percent));

        add (continuous ("Parametric EQ Fc", frequencyRangeFloat, 1000.0, hertz));
        add (continuous ("Parametric EQ Gain", eqGainRange, 0.0, decibels));
        add (continuous ("Parametric EQ Q", qRange, 0.707, plainNumber));

        for (const auto* band : { "Low", "Mid", "High" })
            add (continuous (juce::String ("Graphic EQ ") + band, { -12.0f, 12.0f, 0.1f }, 0.0, decibels));

        add (continuous ("Shelving Filters Low Gain", eqGainRange, 0.0, decibels));
        add (continuous ("Shelving Filters High Gain", eqGainRange, 0.0, decibels));
        // The defaults of these two cutoffs lie at the far ends of the range, 20 Hz for the
        // high-pass and 20 kHz for the low-pass, where they take away the least.
        add (continuous ("High-Pass Filter Cutoff", frequencyRangeFloat, 20.0, hertz));
        add (choice ("High-Pass Filter Slope", filterSlopeStrs, 0));
        add (continuous ("Low-Pass Filter Cutoff", frequencyRangeFloat, 20000.0, hertz));
        add (choice ("Low-Pass Filter Slope", filterSlopeStrs, 0));

        for (const auto* filter : { "Band-Pass", "Notch", "All-Pass" })
        {
            add (continuous (filter + juce::String (" Filter Cutoff"), frequencyRangeFloat, 1000.0, hertz));
            // The 1 is a position in filterQStrs and means a Q of 0.707.
            add (choice (filter + juce::String (" Filter Q"), filterQStrs, 1));
        }

        add (continuous ("Flanger Mix", percentageRange, 0.0, percent));
        add (continuous ("Flanger Rate", modulationRateRange, 0.25, hertz));
        add (continuous ("Flanger Depth", percentageRange, 50.0, percent));
        add (continuous ("Flanger Feedback", bipolarRange, 0.0, percent));
        add (continuous ("Flanger Delay", { 0.1f, 20.0f, 0.01f }, 5.0, milliseconds));
        add (choice ("Flanger LFO Shape", flangerLfoShapeStrs, 0));
        add (continuous ("Flanger Phase", degreesRange, 0.0, degrees));
        add (continuous ("Tremolo Mix", percentageRange, 0.0, percent));
        add (continuous ("Tremolo Rate", modulationRateRange, 4.0, hertz));
        add (continuous ("Tremolo Depth", percentageRange, 50.0, percent));
        add (choice ("Tremolo Waveform", tremoloWaveformStrs, 0));
        add (continuous ("Auto Pan Mix", percentageRange, 0.0, percent));
        add (continuous ("Auto Pan Rate", modulationRateRange, 1.0, hertz));
        add (continuous ("Auto Pan Depth", percentageRange, 50.0, percent));

        // Link targets have to come last: isParameter() tells them from parameters only by their
        // index, 179 to 183.
        add (linkTarget ("Num Params", choiceParameter));
        add (linkTarget ("Preset Select", choiceParameter));
        add (linkTarget ("L Out", continuousParameter));
        add (linkTarget ("R Out", continuousParameter));
        add (linkTarget ("Midi Monitor", continuousParameter));

        // column() copies every entry into arrays of fixed size, so the count has to match
        // exactly. This compares the number only, and only in debug builds; it does not notice
        // entries in the wrong order.
        jassert ((int) entries.size() == numCatalogueEntries);
        return entries;
    }

    const auto allEntries = makeEntries();

    template <typename Type, typename Member>
    CatalogueTable<Type> column (Member member)
    {
        CatalogueTable<Type> table;
        // Copies one field out of every entry, converted to the table's type where the two differ,
        // as from ParameterKind to int.
        std::transform (allEntries.begin(), allEntries.end(), table.begin(), [member] (const Entry& entry) { return entry.*member; });
        return table;
    }
}

//==============================================================================
#define VANTREL_NAME(name) #name,
// Written out by the same macro list as the Index enum, so a property and its index cannot drift
// apart.
const CatalogueTable<juce::Identifier> instIDs { VANTREL_FOR_EACH_PARAMETER (VANTREL_NAME) };
#undef VANTREL_NAME

const CatalogueTable<juce::String> linkIDs { column<juce::String> (&Entry::name) };
const CatalogueTable<int> lTypes { column<int> (&Entry::kind) };
const CatalogueTable<juce::StringArray> lChoices { column<juce::StringArray> (&Entry::choices) };
const CatalogueTable<Range> lParamRanges { column<Range> (&Entry::range) };
const CatalogueTable<juce::var> lParamDefaults { column<juce::var> (&Entry::standard) };
const CatalogueTable<TextFunction> linkValueToTextFunctions { column<TextFunction> (&Entry::toText) };

// The place in this list is the stored number, which differs from today's index: 13 is Filter
// Cutoff here, but 15 in the catalogue. Nothing may be moved or inserted, and each name must be
// spelled as in makeEntries() to be found.
const std::array<juce::String, 36> legacyLinkIDs
{
    "Synth Mode", "Glide Time", "Attack", "Decay", "Sustain", "Release", "LFO Type", "LFO Rate", "LFO Depth", "LFO Routing",
    "Drive On/Off", "Drive", "Filter Type", "Filter Cutoff", "Filter Slope", "Chorus Mix", "Chorus Rate", "Chorus Depth",
    "Phaser Mix", "Phaser Rate", "Phaser Depth", "Phaser Feedback", "Phaser Center Frequency",
    "Delay Mix", "Delay Time", "Delay Feedback", "Reverb Mix", "Reverb Size", "Reverb Damping", "Gain", "Limiter On/Off",
    "", "Preset Select", "L Out", "R Out", "Midi Monitor"
};

//==============================================================================
const std::array<juce::String, numLayerParams> layerParamString
{
    "Key Range", "Gain", "Pan", "Attack Pct", "Decay Pct", "Sustain Pct", "Release Pct", "Pitch Shift"
};

// In the order of layerParamString, from the key range in MIDI notes to the pitch shift.
const std::array<Range, numLayerParams> lLayerParamRanges
{
    Range { 0.0f, 127.0f, 1.0f }, Range { -60.0f, 0.0f, 0.1f, 1.2f }, panRange,
    doublePercentageRange, doublePercentageRange, doublePercentageRange, doublePercentageRange, Range { 0.0f, 1.0f }
};

//==============================================================================
static bool isParameter (int index)
{
    // False for negative numbers too, so the -1 of a failed search can be passed in directly.
    return juce::isPositiveAndBelow (index, numInstParams);
}

int findCatalogueIndex (const juce::String& linkID)
{
    // Filled once, at the first call, and kept from then on. That call must not come before the
    // tables above are constructed, or the map would stay without their names.
    static const auto indices = []
    {
        std::unordered_map<juce::String, int> map;

        // Property names go in first, because emplace() keeps what is already there: where a
        // display name equals a property's name, the property wins.
        for (int i = 0; i < numInstParams; ++i)
            map.emplace (instIDs[(size_t) i].toString(), i);

        for (int i = 0; i < numCatalogueEntries; ++i)
            map.emplace (linkIDs[(size_t) i], i); // never replaces a property's name

        return map;
    }();

    const auto found = indices.find (linkID);
    return found != indices.end() ? found->second : -1;
}

int findParameterIndex (const juce::Identifier& property)
{
    static const auto indices = []
    {
        // Comparing addresses spares hashing the text at each lookup. The keys stay valid because
        // instIDs holds its identifiers until the program ends.
        std::unordered_map<const void*, int> map; // equal identifiers share one text

        for (int i = 0; i < numInstParams; ++i)
            map.emplace (instIDs[(size_t) i].getCharPointer().getAddress(), i);

        return map;
    }();

    const auto found = indices.find (property.getCharPointer().getAddress());
    return found != indices.end() ? found->second : -1;
}

juce::Identifier getLinkedProperty (const juce::String& linkID)
{
    // Link targets beyond the parameters get their property here as well; only ids that are not in
    // the catalogue go on to the checks below.
    if (const auto index = findCatalogueIndex (linkID); index >= 0)
        return instIDs[(size_t) index];

    // The length limit is as large as possible because the text ends at its terminating zero. Ids
    // of module links name no property of a preset, so they give null too.
    if (linkID.isEmpty() || ModuleLink::isModuleLink (linkID)
        || ! juce::CharPointer_ASCII::isValidString (linkID.toRawUTF8(), std::numeric_limits<int>::max()))
        return {};

    return linkID;
}

juce::String resolveLegacyLinkID (const juce::String& linkID)
{
    // Display names and property names leave here unchanged, as does anything with a sign or a
    // space.
    if (linkID.isEmpty() || ! linkID.containsOnly ("0123456789"))
        return linkID;

    const auto number = linkID.getLargeIntValue();

    // Must come before the cast to size_t, which would turn a negative number into a huge index.
    if (number < 0 || number >= (juce::int64) legacyLinkIDs.size())
        return linkID;

    const auto& name = legacyLinkIDs[(size_t) number];
    // Only names of real parameters replace the number. "13" becomes "Filter Cutoff"; "31" has an
    // empty name and "32" means Preset Select, a link target, so both stay as they are.
    return isParameter (findCatalogueIndex (name)) ? name : linkID;
}

//==============================================================================
/** What a project stores for the first text of a choice. The number of voices is stored as a count. */
static int firstStoredChoice (int index)
{
    // Has to agree with the firstValue that makeEntries() gives to Number of Voices, or the text
    // would be one voice away from the stored count.
    return index == Index::numVoices ? 1 : 0;
}

juce::var toStoredValue (int index, float control)
{
    // Has to come before the tables are used: a link target has no default and no real choices.
    if (! isParameter (index))
        return control;

    const auto entry = (size_t) index;

    // Must come before jlimit(), which lets NaN through because every comparison with it is false.
    // Infinity gives the default as well, and not the end of the range.
    if (! std::isfinite (control))
        return lParamDefaults[entry];

    control = juce::jlimit (0.0f, 1.0f, control);

    switch (lTypes[entry])
    {
        case toggleParameter:
            return control > 0.5f;

        case choiceParameter:
        {
            // The nearest text wins. With 32 voice counts, a control at 0.5 gives 15.5, which
            // rounds to 16 and is stored as 17.
            const auto position = (double) control * (lChoices[entry].size() - 1);
            return (int) std::round (position) + firstStoredChoice (index);
        }

        default:
            // A cutoff control at 0.5 stores about 632.5 Hz. The range's interval is not applied
            // here, so the value may lie between two steps.
            return (double) lParamRanges[entry].convertFrom0to1 (control);
    }
}

float toControlValue (int index, const juce::var& stored)
{
    const auto value = (float) stored;

    // Unlike toStoredValue(), this falls back to the lowest position and not to the default.
    if (! std::isfinite (value))
        return 0.0f;

    // Also keeps link targets away from the choice branch, where their single text would make the
    // divisor 0.
    if (! isParameter (index))
        return juce::jlimit (0.0f, 1.0f, value);

    const auto entry = (size_t) index;

    switch (lTypes[entry])
    {
        case toggleParameter:
            return value > 0.5f ? 1.0f : 0.0f;

        case choiceParameter:
        {
            const auto last = (float) (lChoices[entry].size() - 1);
            // Undoes toStoredValue(): 17 voices give 16 / 31, about 0.516, which is stored as 17
            // again. A number outside the list, such as 0 voices, lands at the nearer end.
            return juce::jlimit (0.0f, 1.0f, (value - (float) firstStoredChoice (index)) / last);
        }

        default:
        {
            const auto& range = lParamRanges[entry];
            // A stored value outside the range goes to the nearer end first: a cutoff of 25000 Hz
            // shows as 20000 Hz, position 1. Inside the range the skew applies, so an attack of
            // 0.1 seconds sits at 0.01^0.4, about 0.16.
            return range.convertTo0to1 (juce::jlimit (range.start, range.end, value));
        }
    }
}
