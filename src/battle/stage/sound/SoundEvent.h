#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Ambient sounds stay where they are played, and of many only the nearest are heard: see StaticAmbientSoundProcessor.
enum class SoundEventType : int32_t { Normal = 0, StaticAmbient = 1 };
void Describe(engine::TypeBuilder<SoundEventType>& t);

// A sound as designed: on a prototype, beside the AudioSource that says how it is played.
class SoundEvent final : public engine::Component {
 public:
  ENGINE_TYPE(SoundEvent)

  SoundEventType GetSoundEventType() const { return _soundEventType; }
  bool IsStaticAmbientSoundEvent() const { return _soundEventType == SoundEventType::StaticAmbient; }
  int32_t ActiveSourceLimit() const { return _activeSourceLimit; }  // how many an ambient sound is heard from at once
  int32_t SoundId() const { return _soundId; }                      // by which listeners know it, see SoundSettingsData
  int32_t Category() const { return _category; }                    // by which they sort sounds
  // When a clip ends, another one follows: so many in all, or without end when that is negative.
  bool RandomLoop() const { return _randomLoop; }
  int32_t RepeatCount() const { return _repeatCount; }
  bool HasNextClip(int32_t startedClips) const {
    return _randomLoop && (_repeatCount < 0 || startedClips < _repeatCount);
  }

  // How it is played; as every new AudioSource when there is none beside it.
  const engine::AudioSource& SourceSetup() const;
  float GetBaseVolume() const { return SourceSetup().Volume(); }
  bool Loop() const { return SourceSetup().IsLooping(); }
  float MinDistance() const { return SourceSetup().MinDistance(); }
  float MaxDistance() const { return SourceSetup().MaxDistance(); }
  engine::RollOff RolloffMode() const { return SourceSetup().GetRollOff(); }
  // Everything but the clip.
  void CopyAudioSourceDataTo(engine::AudioSource& destination) const;

  // One of its clips; null without any.
  engine::AssetRef<engine::AudioClip> GetRandomClip() const;
  // To be added to the pitch of one play.
  float GetPitchDeviation() const;

  // How loud its clips are, 0 to 1.
  float ClipRms() const;
  // What a listener at that distance gets of a play that ends at `maxDistance`.
  float CalculateVolumeAtDistance(float sourceVolume, float distance, float maxDistance) const;
  // The same in decibels, -80 for silence.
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
