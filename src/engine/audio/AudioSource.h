#pragma once

#include <cstdint>

#include "engine/anim/Curve.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

namespace engine {

// How a sound gets quieter with the distance: as in the open, in a straight line, or by its own curve.
enum class RollOff : int32_t { Logarithmic, Linear, Custom };
void Describe(TypeBuilder<RollOff>& t);

// What can change with the distance. Curves run from 0 at the minimum distance to 1 at the maximum; one without keys
// counts as none.
enum class SourceCurve : uint8_t { RollOff, SpatialBlend, ReverbMix, Spread };

// The part of a sound's amplitude that arrives from that distance: 1 up to `min`, then min / distance, the straight
// line that is 0 at `max`, or the curve. The logarithmic one has no end of its own.
float DistanceGain(RollOff mode, float min, float max, const Curve& curve, float distance);

// Plays a clip from where its object is. It keeps time by itself, in real seconds, also on a server and when too many
// others are louder: what it plays ends when it would end if it were heard. Disabling it stops it.
class AudioSource final : public Component {
 public:
  ENGINE_TYPE(AudioSource)

  // From the start, or from where Time was set to before. A delayed source is playing from the call on.
  void Play() { PlayDelayed(0); }
  void PlayDelayed(float seconds);
  void Stop();
  bool IsPlaying() const;

  // Where in the clip it is or will begin, seconds.
  float Time() const;
  void SetTime(float seconds);

  // Stops what is playing.
  void SetClip(AssetRef<AudioClip> clip);
  const AssetRef<AudioClip>& Clip() const { return _clip; }

  float Volume() const { return _volume; }
  void SetVolume(float volume) { _volume = volume; }
  float Pitch() const { return _pitch; }  // 2 plays twice as fast and an octave higher
  void SetPitch(float pitch);
  bool IsLooping() const { return _loop; }
  void SetLooping(bool loops);
  bool IsMuted() const { return _mute; }
  void SetMuted(bool muted) { _mute = muted; }
  // 0 is the most important, 255 the least: who is heard when there are too many.
  int Priority() const { return _priority; }
  void SetPriority(int priority) { _priority = priority; }
  // -1 left to 1 right, as far as it doesn't come from its place.
  float Pan() const { return _pan; }
  void SetPan(float pan) { _pan = pan; }
  // 0 is heard everywhere alike, 1 comes from its place and gets quieter with the distance.
  float SpatialBlend() const { return _spatialBlend; }
  void SetSpatialBlend(float blend) { _spatialBlend = blend; }
  float MinDistance() const { return _minDistance; }  // metres
  void SetMinDistance(float distance) { _minDistance = distance; }
  float MaxDistance() const { return _maxDistance; }
  void SetMaxDistance(float distance) { _maxDistance = distance; }
  RollOff GetRollOff() const { return _rollOff; }
  void SetRollOff(RollOff mode) { _rollOff = mode; }
  float ReverbMix() const { return _reverbMix; }
  void SetReverbMix(float mix) { _reverbMix = mix; }
  float Spread() const { return _spread; }  // degrees: 0 comes from a point, 360 from all around
  void SetSpread(float degrees) { _spread = degrees; }
  const Curve& GetCurve(SourceCurve kind) const { return this->*kCurves[static_cast<size_t>(kind)]; }
  void SetCurve(SourceCurve kind, Curve curve) { this->*kCurves[static_cast<size_t>(kind)] = std::move(curve); }
  // How much its movement changes the pitch: 0 not at all, 1 as in air.
  float Doppler() const { return _doppler; }
  void SetDoppler(float level) { _doppler = level; }
  // Which effects pass it by. The sound back end has none so far.
  bool BypassesEffects() const { return _bypassEffects; }
  void SetBypassEffects(bool bypass) { _bypassEffects = bypass; }
  bool BypassesListenerEffects() const { return _bypassListenerEffects; }
  void SetBypassListenerEffects(bool bypass) { _bypassListenerEffects = bypass; }
  bool BypassesReverbZones() const { return _bypassReverbZones; }
  void SetBypassReverbZones(bool bypass) { _bypassReverbZones = bypass; }
  // None plays at full volume.
  const AssetRef<AudioMixerGroup>& Group() const { return _group; }
  void SetGroup(AssetRef<AudioMixerGroup> group) { _group = std::move(group); }

  // What a listener at that distance gets of the clip's amplitude, the mixer's volumes left out.
  float GainAt(float distance) const;

  void OnDisable() override { Stop(); }

 private:
  friend class AudioHost;

  // All that were started and not stopped since, those that have come to their end included.
  static std::vector<AudioSource*>& Started();

  double EndsAt() const;
  float Speed() const;
  // Has the time count from now on: something is about to change that it depends on.
  void KeepTime();
  void Forget();
  float CurveAt(SourceCurve kind, float distance, float otherwise) const;
  // By the distance alone; 0 beyond the maximum.
  float SpatialGain(float distance) const;
  // With the volume, and as far as the sound depends on the distance.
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

  uint64_t _play = 0;  // the number of what is playing, 0 for nothing
  double _since = 0;   // when the clip was or will be at _time
  float _time = 0;
  float _heardAt = -1;  // the distance in the last frame in which it was heard

  // By SourceCurve.
  static constexpr Curve AudioSource::*kCurves[] = {&AudioSource::_rollOffCurve, &AudioSource::_spatialBlendCurve,
                                                    &AudioSource::_reverbMixCurve, &AudioSource::_spreadCurve};
};

}  // namespace engine
