#pragma once

#include <cstdint>
#include <vector>

#include "ai/navigation/AreaUtils.h"
#include "ai/perception/SoundSensor.h"
#include "battle/stage/sound/SoundSystem.h"
#include "engine/audio/AudioSource.h"

namespace ai {

// A sound that is playing now.
struct AiSoundSourceData {
  int32_t OwnerId = 0;  // the player who makes the sound; 0: none
  int32_t SoundId = 0;
  core::Handle Handle;
  int32_t Category = 0;
  float ClipRms = 0;
  engine::Vec3 Position;
  float Volume = 0;
  float MinDistance = 0;
  float MaxDistance = 0;
  engine::RollOff RolloffMode = engine::RollOff::Logarithmic;
  battle::SoundOverrideParameters OverrideParameters;
};

// The list of all playing sounds, shared by all bots.
class AiSoundEventsOwner final : public battle::ISoundSystemVisitor {
 public:
  const std::vector<AiSoundSourceData>& GetSoundSources() const { return _soundSources; }
  void CleanUpSoundEvents() { _soundSources.clear(); }
  void VisitPlayingEvent(core::Handle soundHandle, const battle::SoundEvent& soundEvent,
                         const battle::SoundOverrideParameters& overrideParameters,
                         const battle::TrackableSoundEventsPlayer* owner, engine::Vec3 position, float volume,
                         float maxDistance) override;

 private:
  std::vector<AiSoundSourceData> _soundSources;
};

// The older way of hearing: without delay, a bot hears all sounds that are loud enough, anew in each tick.
struct GatherSoundsEvents {
  const AreaBoxesList* AreaBoxes = nullptr;  // the area that the bot guards; null: none
  engine::Vec3 AreaExtends;
  int32_t ListenerId = 0;  // ignores the listener's own sounds
  engine::Vec3 ListenerPosition;
  float MinSoundLevel = 0;  // decibels
  // At 2 the bot hears sounds from twice the distance.
  float InsideSensitivity = 0;
  float OutsideSensitivity = 0;

  // Appends the sounds that the bot hears.
  void Execute(const std::vector<AiSoundSourceData>& sources, std::vector<SoundEventData>& soundEvents) const;

 private:
  float CalculatePowerLevelAtDistance(const AiSoundSourceData& source, float distance) const;
};

}  // namespace ai
