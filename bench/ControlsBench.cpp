#include "bench/Bench.h"
#include "controls/RFader.h"
#include "controls/RKnob.h"
#include "controls/RMeter.h"
#include "controls/visualeq/VisualEQComponent.h"
#include "dsp/visualeq/VisualEQProcessor.h"

namespace
{
    /** Time of one repaint, onto a picture that is kept as a window's is. */
    double millisecondsToPaint (juce::Component& component, int calls, const std::function<void (int)>& change)
    {
        juce::Image screen (juce::Image::RGB, component.getWidth(), component.getHeight(), true, juce::SoftwareImageType());
        int call = 0;

        return Benchmark::milliseconds (calls, [&]
        {
            change (call++);
            juce::Graphics g (screen);
            component.paintEntireComponent (g, false);
        });
    }

    juce::Image createStrip (int frameSize)
    {
        juce::Image strip (juce::Image::ARGB, frameSize, frameSize * 64, true);
        juce::Graphics g (strip);
        g.setGradientFill ({ juce::Colours::red, 0.0f, 0.0f, juce::Colours::blue.withAlpha (0.3f), (float) frameSize,
                             (float) strip.getHeight(), false });
        g.fillAll();
        return strip;
    }

    /** The dearest of knob, fader and meter, from artwork of their own size and from far larger one. */
    double paintControls()
    {
        constexpr int calls = 1000;
        auto slowest = 0.0;

        for (auto frameSize : { 64, 256 })
        {
            const auto strip = createStrip (frameSize);
            const auto first = strip.getClippedImage ({ frameSize, frameSize }),
                       second = strip.getClippedImage ({ 0, frameSize, frameSize, frameSize });

            RKnob knob (strip, frameSize, 1.0f);
            RFader fader (first, 1.0f);
            RMeter meter ([] { return -60.0f; }, first, second, -120.0f, 0.0f, false, 1.0f);

            for (auto* control : std::initializer_list<juce::Component*> { &knob, &fader, &meter })
            {
                control->setSize (64, 64);
                auto* slider = dynamic_cast<juce::Slider*> (control);

                slowest = juce::jmax (slowest, millisecondsToPaint (*control, calls, [&] (int call)
                {
                    if (slider != nullptr)
                        slider->setValue (slider->proportionOfLengthToValue ((call % 64) / 63.0), juce::dontSendNotification);
                }));
            }
        }

        return slowest;
    }

    double paintVisualEQ()
    {
        Vantrel::DSP::VisualEQProcessor processor;
        processor.prepare (48000.0, 2048);

        for (int i = 0; i < 6; ++i)
            processor.parametricEQ.addBand ({ true, Vantrel::DSP::bell, 60.0f * std::pow (3.0f, (float) i),
                                              i % 2 == 0 ? 9.0f : -7.0f, 1.2f });

        Vantrel::GUI::VisualEQComponent view;
        Vantrel::GUI::VisualEQOptions options;
        options.showPreEQ = true;
        view.setOptions (options);
        view.setSize (800, 400);
        view.attachTo (&processor);

        juce::Random random (1);
        juce::AudioBuffer<float> noise (2, 2048);

        return millisecondsToPaint (view, 100, [&] (int call)
        {
            if (call % 10 != 0)
                return;

            for (int i = 0; i < noise.getNumSamples(); ++i)
                for (int channel = 0; channel < 2; ++channel)
                    noise.setSample (channel, i, random.nextFloat() - 0.5f);

            processor.processBlock (noise);
        });
    }

    Benchmark controls { "controls/knob", "ms", paintControls };
    Benchmark visualEQ { "controls/visual-eq", "ms", paintVisualEQ };
}
