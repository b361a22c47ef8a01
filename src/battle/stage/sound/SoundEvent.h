#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Ambient sounds don't move, and only the nearest of many are audible: see StaticAmbientSoundProcessor.
enum class SoundEventType : int32_t { Normal = 0, StaticAmbient = 1 };
void Describe(engine::TypeBuilder<SoundEventType>& t);

// Describes a sound. Belongs to a prototype, beside the AudioSource with the settings for playing it.
class SoundEvent final : public engine::Component {
 public:
  ENGINE_TYPE(SoundEvent)

  SoundEventType GetSoundEventType() const { return _soundEventType; }
  bool IsStaticAmbientSoundEvent() const { return _soundEventType == SoundEventType::StaticAmbient; }
  int32_t ActiveSourceLimit() const { return _activeSourceLimit; }  // how many ambient sources play at once
  int32_t SoundId() const { return _soundId; }                      // see SoundSettingsData
  int32_t Category() const { return _category; }                    // by which listeners group sounds
  // With RandomLoop, another clip follows at a clip's end: RepeatCount clips in all, or without end if negative.
  bool RandomLoop() const { return _randomLoop; }
  int32_t RepeatCount() const { return _repeatCount; }
  bool HasNextClip(int32_t startedClips) const {
    return _randomLoop && (_repeatCount < 0 || startedClips < _repeatCount);
  }

  // The settings for playing the sound; those of a new AudioSource when there is none beside the event.
  const engine::AudioSource& SourceSetup() const;
  float GetBaseVolume() const { return SourceSetup().Volume(); }
  bool Loop() const { return SourceSetup().IsLooping(); }
  float MinDistance() const { return SourceSetup().MinDistance(); }
  float MaxDistance() const { return SourceSetup().MaxDistance(); }
  engine::RollOff RolloffMode() const { return SourceSetup().GetRollOff(); }
  // Copies all settings except for the clip.
  void CopyAudioSourceDataTo(engine::AudioSource& destination) const;

  // One of the event's clips; null without any.
  engine::AssetRef<engine::AudioClip> GetRandomClip() const;
  // A random value to add to the pitch, for each time that the sound is played.
  float GetPitchDeviation() const;

  // The loudness of the event's clips, 0 to 1.
  float ClipRms() const;
  // The volume for a listener at that distance, if the sound is inaudible from `maxDistance` on.
  float CalculateVolumeAtDistance(float sourceVolume, float distance, float maxDistance) const;
  // The result of CalculateVolumeAtDistance in decibels, -80 for silence.
  float CalculatePowerLevelAtDistance(float sourceVolume, float distance, float maxDistance) const;

 private:
  SoundEventType _soundEventType = SoundEventType::Normal;
  int32_t _soundId = 0;
  int32_t _activeSourceLimit = 1;
  int32_t _category = 0;
  std::vector<engine::AssetRef<engine::AudioClip>> _clips;
  bool _randomLoop = false;
  int32_t _repeatCount = -1;
  bool _randomPitchDeviation = false;
  engine::Vec2 _pitchDeviationRange;
};

}  // namespace battle
