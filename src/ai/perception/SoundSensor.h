#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/sound/SoundEventData.h"
#include "engine/base/OrderedMap.h"

namespace ai {

using battle::SoundEventData;

// Stores which sounds are on their way to a bot, and which ones the bot already hears.
class SoundSensor {
 public:
  // Whether the sound has reached the bot at the speed of sound. Otherwise, stores it for the next tick.
  bool IsSoundArrivedEars(const SoundEventData& soundEventData, float distance, float speedOfSound, uint32_t tick,
                          float tickInterval);
  // True when the bot begins to hear the sound.
  bool SetSoundIsHearing(core::Handle handle, uint32_t tick);
  // Removes sounds that the bot no longer hears, and those that have ended before their arrival.
  void CleanupHearingState(uint32_t tick);

  std::vector<SoundEventData>& DeferredSoundEvents() { return _deferredSoundEvents; }

 private:
  struct NoticedTicks {
    uint32_t First = 0;
    uint32_t Last = 0;
  };

  engine::OrderedMap<core::Handle, NoticedTicks> _soundSpawnedTick;
  engine::OrderedMap<core::Handle, uint32_t> _soundHearingTick;
  std::vector<SoundEventData> _deferredSoundEvents;
};

}  // namespace ai
