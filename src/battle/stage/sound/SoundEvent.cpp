/*
 * Supplies the settings, clips and loudness of a sound to the sound systems and to listeners.
 * Playback settings come from the AudioSource beside the event, while clips and random pitch come
 * from the event's own fields. Loudness is worked out in steps: the volume at a distance,
 * multiplied by the level of the clips, then converted to decibels.
 */
#include "battle/stage/sound/SoundEvent.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void Describe(engine::TypeBuilder<SoundEventType>& t) {
  t.Value("Normal", SoundEventType::Normal).Value("StaticAmbient", SoundEventType::StaticAmbient);
}

void SoundEvent::Describe(engine::TypeBuilder<SoundEvent>& t) {
  t.Base<engine::Component>();
  t.Field("_soundEventType", &SoundEvent::_soundEventType);
  t.Field("_soundId", &SoundEvent::_soundId);
  t.Field("_activeSourceLimit", &SoundEvent::_activeSourceLimit);
  t.Field("_category", &SoundEvent::_category);
  t.Field("_clips", &SoundEvent::_clips);
  t.Field("_randomLoop", &SoundEvent::_randomLoop);
  t.Field("_repeatCount", &SoundEvent::_repeatCount);
  t.Field("_randomPitchDeviation", &SoundEvent::_randomPitchDeviation);
  t.Field("_pitchDeviationRange", &SoundEvent::_pitchDeviationRange);
}

const engine::AudioSource& SoundEvent::SourceSetup() const {
  // Shared by the events without an AudioSource, and const so that none can change it for the
  // others.
  static const engine::AudioSource kNew;
  const auto* source = Find<engine::AudioSource>();
  return source ? *source : kNew;
}

// Takes the root of the mean square, so loud clips weigh more: levels 0.6 and 0.8 give the root of
// 0.5, about 0.71. Null clips don't lower the mean, and without clips the result is 0.
float SoundEvent::ClipRms() const {
  float sum = 0;
  int count = 0;
  for (const auto& clip : _clips) {
    if (!clip) continue;
    sum += clip->MeanLevel() * clip->MeanLevel();
    ++count;
  }
  return count ? std::sqrt(sum / static_cast<float>(count)) : 0;
}

float SoundEvent::CalculateVolumeAtDistance(float sourceVolume, float distance, float maxDistance) const {
  // This limit may differ from the setup's maximum, for example after an override. It just cuts
  // the sound off beyond that distance; the gain below still follows the setup's own distances.
  if (distance > maxDistance) return 0;
  const engine::AudioSource& setup = SourceSetup();
  const float gain = engine::DistanceGain(setup.GetRollOff(), setup.MinDistance(), setup.MaxDistance(),
                                          setup.GetCurve(engine::SourceCurve::RollOff), distance);
  // Removes negative values; the upper bound is the largest float, so volumes above 1 pass.
  return std::clamp(gain * sourceVolume, 0.0f, std::numeric_limits<float>::max());
}

float SoundEvent::CalculatePowerLevelAtDistance(float sourceVolume, float distance, float maxDistance) const {
  constexpr float kMinSoundPowerLevel = -80;  // decibels
  const float volume = CalculateVolumeAtDistance(sourceVolume, distance, maxDistance);
  // Keeps zero out of the logarithm.
  if (volume <= 0) return kMinSoundPowerLevel;
  // A volume of 0.5 with a clip level of 0.2 gives 0.1, which is -10 decibels. A clip level of 0
  // gives minus infinity, which is raised to -80.
  return std::max(10 * std::log10(volume * ClipRms()), kMinSoundPowerLevel);
}

engine::AssetRef<engine::AudioClip> SoundEvent::GetRandomClip() const {
  if (_clips.empty()) return {};
  // Relies on Int leaving out its upper bound: with three clips the index is 0 to 2. The chosen
  // entry may itself be null.
  return _clips[static_cast<size_t>(engine::PresentationRandom::Int(0, static_cast<int32_t>(_clips.size())))];
}

float SoundEvent::GetPitchDeviation() const {
  // Zero is neutral because the deviation is added to the pitch.
  return _randomPitchDeviation ? engine::PresentationRandom::Float(_pitchDeviationRange.x, _pitchDeviationRange.y) : 0;
}

// Destinations are reused for different events, so a setting left out here would keep its value
// from the previous sound. A new setting of AudioSource has to be added to this list.
void SoundEvent::CopyAudioSourceDataTo(engine::AudioSource& destination) const {
  const engine::AudioSource& setup = SourceSetup();
  destination.SetGroup(setup.Group());
  destination.SetMuted(setup.IsMuted());
  destination.SetBypassEffects(setup.BypassesEffects());
  destination.SetBypassListenerEffects(setup.BypassesListenerEffects());
  destination.SetBypassReverbZones(setup.BypassesReverbZones());
  destination.SetLooping(setup.IsLooping());
  destination.SetPriority(setup.Priority());
  destination.SetVolume(setup.Volume());
  destination.SetPitch(setup.Pitch());
  destination.SetPan(setup.Pan());
  destination.SetSpatialBlend(setup.SpatialBlend());
  destination.SetReverbMix(setup.ReverbMix());
  destination.SetDoppler(setup.Doppler());
  destination.SetSpread(setup.Spread());
  destination.SetRollOff(setup.GetRollOff());
  destination.SetMinDistance(setup.MinDistance());
  destination.SetMaxDistance(setup.MaxDistance());
  using enum engine::SourceCurve;
  // Each curve is stored apart from the plain value of the same name, so both have to be copied.
  for (const engine::SourceCurve kind : {SpatialBlend, Spread, RollOff, ReverbMix})
    destination.SetCurve(kind, setup.GetCurve(kind));
}

}  // namespace battle
