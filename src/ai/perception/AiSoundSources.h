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
  int32_t OwnerId = 0;  // the player who makes it; 0: nobody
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

// All of them, for all bots together.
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

// The older way to hear: a bot hears at once, and in each tick anew, what is loud enough.
struct GatherSoundsEvents {
  const AreaBoxesList* AreaBoxes = nullptr;  // that it guards; null: none
  engine::Vec3 AreaExtends;
  int32_t ListenerId = 0;  // doesn't hear itself
  engine::Vec3 ListenerPosition;
  float MinSoundLevel = 0;  // decibels
  // 2 hears twice as far.
  float InsideSensitivity = 0;
  float OutsideSensitivity = 0;

  // Appends what it hears.
  void Execute(const std::vector<AiSoundSourceData>& sources, std::vector<SoundEventData>& soundEvents) const;

 private:
  float CalculatePowerLevelAtDistance(const AiSoundSourceData& source, float distance) const;
};

}  // namespace ai
