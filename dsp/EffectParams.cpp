#include "dsp/EffectParams.h"

EffectParams::EffectParams (const PresetValues& values) noexcept
    : driveOn (values.getDriveOnOff()),
      drive (values.getDrive()),
      filter (values.getFilterParameters()),
      chorus (values.getChorusParameters()),
      phaser (values.getPhaserParameters()),
      delay (values.getDelayParameters()),
      reverb (values.getReverbParameters()),
      convReverb (values.getConvReverbParameters()),
      equalizer (values.getEqualizerParameters()),
      distortion (values.getDistortionParameters()),
      gain (values.getGain()),
      limiterOn (values.getLimiterOnOff()),
      compressor (values.getCompressorParameters()),
      flanger (values.getFlangerParameters()),
      tremolo (values.getTremoloParameters()),
      autoPan (values.getAutoPanParameters())
{
}
