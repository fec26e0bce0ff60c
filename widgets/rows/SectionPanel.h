#pragma once

/** A property panel whose sections open and close at a click anywhere on their title. The framework's take it only at the
    left end, where the application's look draws no arrow. */
class SectionPanel final : public juce::PropertyPanel
{
public:
    explicit SectionPanel (const juce::String& name = {}) : PropertyPanel (name)    { addMouseListener (&titleClicks, true); }
    ~SectionPanel() override                                                        { removeMouseListener (&titleClicks); }

private:
    struct TitleClicks final : public juce::MouseListener
    {
        explicit TitleClicks (SectionPanel& owner) : panel (owner) {}

        void mouseUp (const juce::MouseEvent& event) override
        {
            auto& clicked = *event.originalComponent;
            const auto arrowWidth = clicked.getLookAndFeel().getPropertyPanelSectionHeaderHeight (clicked.getName());
            const auto isSection = clicked.getParentComponent() == panel.getViewport().getViewedComponent();

            if (isSection && event.getMouseDownX() >= arrowWidth && event.getNumberOfClicks() != 2)
                clicked.mouseDoubleClick (event); // the section's own way to open and close
        }

        SectionPanel& panel;
    };

    TitleClicks titleClicks { *this };
};
