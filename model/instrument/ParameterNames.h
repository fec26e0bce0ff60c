#pragma once

/** The parameters of a preset, in the order of the catalogue; a project stores them under these names.
    One list for the identifiers (IDs.h) and the indices (Catalogue.h). */
#define VANTREL_FOR_EACH_PARAMETER(X)                                                                                 \
    /* Voices, envelope and LFO */                                                                                    \
    X (synthMode) X (numVoices) X (glideTime) X (pitchBendRange) X (attack) X (decay) X (sustain) X (release)         \
    X (lfoType) X (lfoRate) X (lfoDepth) X (lfoRouting)                                                               \
    /* Effects */                                                                                                     \
    X (driveOnOff) X (drive) X (filterType) X (filterCutoff) X (filterSlope) X (chorusMix) X (chorusRate)             \
    X (chorusDepth) X (phaserMix) X (phaserRate) X (phaserDepth) X (phaserFeedback) X (phaserCenterFreq) X (delayMix) \
    X (delayTimeMSec) X (delayFeedbackPct) X (delaySync) X (delayDivision) X (reverbMix) X (reverbSize)               \
    X (reverbDamping) X (convReverbIR) X (convReverbMix) X (eqLowFc) X (eqLowGain) X (eqLowQ) X (eqMidFc)             \
    X (eqMidGain) X (eqMidQ) X (eqHighFc) X (eqHighGain) X (eqHighQ) X (distInputGain) X (distOutputGain)             \
    X (distFilterFrequency) X (distFilterGain) X (gain) X (limiterOnOff) X (compressorThreshold) X (compressorRatio)  \
    X (compressorKnee) X (compressorAttack) X (compressorRelease) X (compressorMakeup) X (compressorMix)              \
    /* Arpeggiator */                                                                                                 \
    X (arpMode) X (arpSpeed) X (arpOctaves) X (arpGate) X (arpSwing) X (arpSteps) X (arpPattern)                      \
    /* Synthesiser */                                                                                                 \
    X (synthEnabled) X (synthWaveform) X (synthPulseWidth) X (synthDetune) X (synthUnison) X (synthSpread)            \
    X (synthPhase) X (synthPan)                                                                                       \
    /* Visual EQ */                                                                                                   \
    X (visualEQEnabled)                                                                                               \
    /* FM */                                                                                                          \
    X (fmAlgorithm) X (fmOperator1Ratio) X (fmOperator2Ratio) X (fmOperator3Ratio) X (fmOperator4Ratio)               \
    X (fmOperator1Level) X (fmOperator2Level) X (fmOperator3Level) X (fmOperator4Level) X (fmOperator1Detune)         \
    X (fmOperator2Detune) X (fmOperator3Detune) X (fmOperator4Detune) X (fmOperator1Feedback) X (fmOperator2Feedback) \
    X (fmOperator3Feedback) X (fmOperator4Feedback) X (fmOperator1Waveform) X (fmOperator2Waveform)                   \
    X (fmOperator3Waveform) X (fmOperator4Waveform) X (fmOperator1Attack) X (fmOperator2Attack) X (fmOperator3Attack) \
    X (fmOperator4Attack) X (fmOperator1Decay) X (fmOperator2Decay) X (fmOperator3Decay) X (fmOperator4Decay)         \
    X (fmOperator1Sustain) X (fmOperator2Sustain) X (fmOperator3Sustain) X (fmOperator4Sustain)                       \
    X (fmOperator1Release) X (fmOperator2Release) X (fmOperator3Release) X (fmOperator4Release)                       \
    X (fmOperator1EnvEnabled) X (fmOperator2EnvEnabled) X (fmOperator3EnvEnabled) X (fmOperator4EnvEnabled)           \
    X (fmModIndex) X (fmMix) X (fmVelocitySensitivity)                                                                \
    /* Dynamics */                                                                                                    \
    X (expanderOnOff) X (expanderThreshold) X (expanderRatio) X (expanderAttack) X (expanderRelease) X (expanderMix)  \
    X (noiseGateOnOff) X (noiseGateThreshold) X (noiseGateRatio) X (noiseGateAttack) X (noiseGateRelease)             \
    X (noiseGateMix) X (deEsserOnOff) X (deEsserFrequency) X (deEsserThreshold) X (deEsserMix)                        \
    X (multibandCompressorOnOff) X (multibandCompressorLowThreshold) X (multibandCompressorLowRatio)                  \
    X (multibandCompressorLowAttack) X (multibandCompressorLowRelease) X (multibandCompressorMidThreshold)            \
    X (multibandCompressorMidRatio) X (multibandCompressorMidAttack) X (multibandCompressorMidRelease)                \
    X (multibandCompressorHighThreshold) X (multibandCompressorHighRatio) X (multibandCompressorHighAttack)           \
    X (multibandCompressorHighRelease) X (multibandCompressorMix)                                                     \
    /* Equalisers and single filters */                                                                               \
    X (parametricEQFc) X (parametricEQGain) X (parametricEQQ) X (graphicEQLow) X (graphicEQMid) X (graphicEQHigh)     \
    X (shelvingFiltersLowGain) X (shelvingFiltersHighGain) X (highPassFilterCutoff) X (highPassFilterSlope)           \
    X (lowPassFilterCutoff) X (lowPassFilterSlope) X (bandPassFilterCutoff) X (bandPassFilterQ) X (notchFilterCutoff) \
    X (notchFilterQ) X (allPassFilterCutoff) X (allPassFilterQ)                                                       \
    /* Modulation effects */                                                                                          \
    X (flangerMix) X (flangerRate) X (flangerDepth) X (flangerFeedback) X (flangerDelay) X (flangerLfoShape)          \
    X (flangerPhase) X (tremoloMix) X (tremoloRate) X (tremoloDepth) X (tremoloWaveform) X (autoPanMix)               \
    X (autoPanRate) X (autoPanDepth)                                                                                  \
    /* Link targets that are no parameters */                                                                         \
    X (numParams) X (presetSelect) X (lOut) X (rOut) X (midiMonitor)
