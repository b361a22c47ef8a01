#pragma once

#include <cstdint>

#include "engine/anim/Curve.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

namespace engine {

// How a sound's volume decreases with the distance: naturally, linearly, or by its own curve.
enum class RollOff : int32_t { Logarithmic, Linear, Custom };
void Describe(TypeBuilder<RollOff>& t);

// Values that depend on the distance. Their curves go from 0 at the minimum distance to 1 at the maximum; a curve
// without keys is ignored.
enum class SourceCurve : uint8_t { RollOff, SpatialBlend, ReverbMix, Spread };

// The factor for a sound's amplitude at that distance: 1 up to `min`; then min / distance, a linear decrease to 0 at
// `max`, or the curve. In the logarithmic mode, the sound never ends completely.
float DistanceGain(RollOff mode, float min, float max, const Curve& curve, float distance);

// Plays a clip at the position of its object. Its time runs in real seconds, even without a sound device or while too
// many other sounds are louder: the clip always ends at the same time. Disabling the source stops it.
class AudioSource final : public Component {
 public:
  ENGINE_TYPE(AudioSource)

  // Plays from the start, or from the time set before. A delayed source already counts as playing.
  void Play() { PlayDelayed(0); }
  void PlayDelayed(float seconds);
  void Stop();
  bool IsPlaying() const;

  // The current or next position in the clip, in seconds.
  float Time() const;
  void SetTime(float seconds);

  // Also stops the current clip.
  void SetClip(AssetRef<AudioClip> clip);
  const AssetRef<AudioClip>& Clip() const { return _clip; }

  float Volume() const { return _volume; }
  void SetVolume(float volume) { _volume = volume; }
  float Pitch() const { return _pitch; }  // 2 plays at double speed, an octave higher
  void SetPitch(float pitch);
  bool IsLooping() const { return _loop; }
  void SetLooping(bool loops);
  bool IsMuted() const { return _mute; }
  void SetMuted(bool muted) { _mute = muted; }
  // 0 is the highest priority, 255 the lowest: decides which sounds are heard when there are too many.
  int Priority() const { return _priority; }
  void SetPriority(int priority) { _priority = priority; }
  // From -1 (left) to 1 (right), for the part of the sound that isn't spatial.
  float Pan() const { return _pan; }
  void SetPan(float pan) { _pan = pan; }
  // 0: heard everywhere with the same volume; 1: comes from its position, and gets quieter with the distance.
  float SpatialBlend() const { return _spatialBlend; }
  void SetSpatialBlend(float blend) { _spatialBlend = blend; }
  float MinDistance() const { return _minDistance; }  // in metres
  void SetMinDistance(float distance) { _minDistance = distance; }
  float MaxDistance() const { return _maxDistance; }
  void SetMaxDistance(float distance) { _maxDistance = distance; }
  RollOff GetRollOff() const { return _rollOff; }
  void SetRollOff(RollOff mode) { _rollOff = mode; }
  float ReverbMix() const { return _reverbMix; }
  void SetReverbMix(float mix) { _reverbMix = mix; }
  float Spread() const { return _spread; }  // in degrees: 0 for a point source, 360 for sound from all directions
  void SetSpread(float degrees) { _spread = degrees; }
  const Curve& GetCurve(SourceCurve kind) const { return this->*kCurves[static_cast<size_t>(kind)]; }
  void SetCurve(SourceCurve kind, Curve curve) { this->*kCurves[static_cast<size_t>(kind)] = std::move(curve); }
  // The strength of the Doppler effect: 0 for none, 1 for a realistic one.
  float Doppler() const { return _doppler; }
  void SetDoppler(float level) { _doppler = level; }
  // Effects that don't apply to the source. The sound device has no effects yet.
  bool BypassesEffects() const { return _bypassEffects; }
  void SetBypassEffects(bool bypass) { _bypassEffects = bypass; }
  bool BypassesListenerEffects() const { return _bypassListenerEffects; }
  void SetBypassListenerEffects(bool bypass) { _bypassListenerEffects = bypass; }
  bool BypassesReverbZones() const { return _bypassReverbZones; }
  void SetBypassReverbZones(bool bypass) { _bypassReverbZones = bypass; }
  // Without a group, the source plays at full volume.
  const AssetRef<AudioMixerGroup>& Group() const { return _group; }
  void SetGroup(AssetRef<AudioMixerGroup> group) { _group = std::move(group); }

  // The factor for the clip's amplitude at that distance, without the volumes of the mixer.
  float GainAt(float distance) const;

  void OnDisable() override { Stop(); }

 private:
  friend class AudioHost;

  // All sources that were started and not stopped, including those whose clips have ended.
  static std::vector<AudioSource*>& Started();

  double EndsAt() const;
  float Speed() const;
  // Stores the current time. Call it before a change of values that affect the time.
  void KeepTime();
  void Forget();
  float CurveAt(SourceCurve kind, float distance, float otherwise) const;
  // The factor for the distance alone; 0 beyond the maximum distance.
  float SpatialGain(float distance) const;
  // The factor with the volume and the spatial blend.
  float Mix(float distance, float spatialGain) const;

  AssetRef<AudioClip> _clip;
  float _volume = 1;
  float _pitch = 1;
  bool _loop = false;
  bool _mute = false;
  int _priority = 128;
  float _pan = 0;
  float _spatialBlend = 0;
  float _minDistance = 1;
  float _maxDistance = 500;
  RollOff _rollOff = RollOff::Logarithmic;
  Curve _rollOffCurve;
  Curve _spatialBlendCurve;
  Curve _reverbMixCurve;
  Curve _spreadCurve;
  float _reverbMix = 1;
  float _spread = 0;
  float _doppler = 1;
  bool _bypassEffects = false;
  bool _bypassListenerEffects = false;
  bool _bypassReverbZones = false;
  AssetRef<AudioMixerGroup> _group;

  uint64_t _play = 0;  // the number of the current playback; 0: none
  double _since = 0;   // the time at which the clip was or will be at _time
  float _time = 0;
  float _heardAt = -1;  // the distance in the last frame in which the source was heard

  // The index is a SourceCurve.
  static constexpr Curve AudioSource::*kCurves[] = {&AudioSource::_rollOffCurve, &AudioSource::_spatialBlendCurve,
                                                    &AudioSource::_reverbMixCurve, &AudioSource::_spreadCurve};
};

}  // namespace engine
