#pragma once

/** The samples of a layer, a row each. Changes nothing itself: it tells its listener what the user asks for. */
class SampleList final : public juce::Component
{
public:
    struct Listener
    {
        virtual ~Listener() = default;

        /** A click without Ctrl or Cmd. */
        virtual void sampleListSampleSelected (int index, bool isShiftDown) = 0;

        /** A click with Ctrl or Cmd. */
        virtual void sampleListSampleToggled (int index) = 0;

        /** Rows that were touched by a rubber band. */
        virtual void selectSampleMulti (const std::vector<int>& indices) = 0;

        // From a row's menu
        virtual void sampleListSampleMoved (int index, int places) = 0;
        virtual void sampleListVelocitiesMoved (int index, int steps) = 0;
        virtual void previewSample (int index) = 0;
        virtual void sampleListSampleRemoved (int index) = 0;
        virtual void sampleListSettingsCopied (int index) = 0;
        virtual void sampleListSettingsPasted (int index) = 0;
        virtual void locateMissingSamples() = 0;

        /** Asked once, when the row is first seen. */
        virtual bool isSampleMissing (int index) const = 0;

        /** Asked whenever the row is painted: its file is there, but not in memory. */
        virtual bool isSampleLeftOut (int index) const = 0;
    };

    struct SampleInfo
    {
        juce::String name;
        bool selected = false;
        std::optional<bool> missing {};
    };

    static constexpr int headerHeight = 30, rowHeight = 30;

    explicit SampleList (Listener&);

    /** New rows, none of them selected. */
    void loadSampleInfos (const juce::StringArray& sampleNames);
    const std::vector<SampleInfo>& getSampleInfos() const noexcept    { return sampleInfos; }

    /** Indices of no row are ignored. */
    void setSelectedRows (const std::vector<int>& indices);
    void scrollToRow (int index);

    juce::PopupMenu createActionsMenu (int index);

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    /** Paints the rows that are seen, and leaves the mouse to the list. */
    struct SampleContainer final : juce::Component,
                                   juce::TooltipClient
    {
        explicit SampleContainer (SampleList& owner) : list (owner) {}

        void paint (juce::Graphics& g) override                    { list.paintRows (g); }
        void mouseDown (const juce::MouseEvent& event) override    { list.mouseDown (event); }
        void mouseDrag (const juce::MouseEvent& event) override    { list.mouseDrag (event); }
        void mouseUp (const juce::MouseEvent& event) override      { list.mouseUp (event); }
        juce::String getTooltip() override                         { return list.getRowTooltip (getMouseXYRelative().y / rowHeight); }

        SampleList& list;
    };

    struct RubberBand // in the container's coordinates
    {
        juce::Point<int> origin;
        int toggledRow = -1; // by the press that began it
        std::optional<juce::Rectangle<int>> area {};
    };

    bool hasRow (int index) const noexcept    { return juce::isPositiveAndBelow (index, sampleInfos.size()); }
    juce::Range<int> getRowsIn (juce::Rectangle<int> area) const noexcept;
    bool isMissing (int index);
    juce::String getRowTooltip (int index);
    void paintRows (juce::Graphics&);

    Listener& listener;
    std::vector<SampleInfo> sampleInfos;
    int numLoads = 0; // a menu's row means nothing after the next one
    std::optional<RubberBand> band;
    SampleContainer container { *this };
    juce::Viewport viewport;
};
