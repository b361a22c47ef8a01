#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/sound/SoundEventData.h"
#include "engine/base/OrderedMap.h"

namespace ai {

using battle::SoundEventData;

// Which sounds are on their way to a bot, and which ones it hears already.
class SoundSensor {
 public:
  // Sounds take their time. One that hasn't arrived is kept for the next tick.
  bool IsSoundArrivedEars(const SoundEventData& soundEventData, float distance, float speedOfSound, uint32_t tick,
                          float tickInterval);
  // True when it begins to hear it.
  bool SetSoundIsHearing(core::Handle handle, uint32_t tick);
  // Forgets what it no longer hears, and what is over before it got there.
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
