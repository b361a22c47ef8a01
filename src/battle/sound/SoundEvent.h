#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// A sound as designed: on a prototype, beside the AudioSource that says how it is played.
class SoundEvent final : public engine::Component {
 public:
  ENGINE_TYPE(SoundEvent)

  int32_t SoundId() const { return _soundId; }     // by which listeners know it, see SoundSettingsData
  int32_t Category() const { return _category; }   // by which they sort sounds
  const engine::AudioSource& SourceSetup() const;  // throws when there is none
  // How loud its clips are, 0 to 1.
  float ClipRms() const;
  // One of them; null without any.
  engine::AssetRef<engine::AudioClip> GetRandomClip() const;
  // When a clip ends, another one follows: so many in all, or without end when that is negative.
  bool RandomLoop() const { return _randomLoop; }
  int32_t RepeatCount() const { return _repeatCount; }
  // To be added to the pitch of one play.
  float GetPitchDeviation() const;
  // Everything but the clip.
  void CopyAudioSourceDataTo(engine::AudioSource& destination) const;

 private:
  int32_t _soundId = 0;
  int32_t _category = 0;
  std::vector<engine::AssetRef<engine::AudioClip>> _clips;
  bool _randomLoop = false;
  int32_t _repeatCount = -1;
  bool _randomPitchDeviation = false;
  engine::Vec2 _pitchDeviationRange;
};

}  // namespace battle
