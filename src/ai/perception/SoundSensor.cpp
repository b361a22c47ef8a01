/*
 * Delays sounds by their travel time and tells a newly heard sound from one that goes on. For each
 * sound, IsSoundArrivedEars comes first, then SetSoundIsHearing if the bot hears it;
 * CleanupHearingState ends the tick.
 */
#include "ai/perception/SoundSensor.h"

namespace ai {

bool SoundSensor::IsSoundArrivedEars(const SoundEventData& soundEventData, float distance, float speedOfSound,
                                     uint32_t tick, float tickInterval) {
  _soundSpawnedTick.Add(soundEventData.Handle, {tick, tick});
  NoticedTicks& noticed = _soundSpawnedTick.At(soundEventData.Handle);
  noticed.Last = tick;
  // At distance 40, speed 320 and ticks of 0.05 s, the way takes 0.125 s: a sound noticed in tick
  // 100 arrives in tick 103.
  const bool isArrived =
      noticed.First<tick&& static_cast<float>(tick - noticed.First) * tickInterval> distance / speedOfSound;
  if (!isArrived) _deferredSoundEvents.push_back(soundEventData);
  return isArrived;
}

bool SoundSensor::SetSoundIsHearing(core::Handle handle, uint32_t tick) {
  const uint32_t* last = _soundHearingTick.Find(handle);
  // A sound last heard in tick 10 goes on in tick 11, but is new in tick 12. This matters after
  // ticks without a cleanup.
  const bool isNew = !last || *last + 1 < tick;
  _soundHearingTick.Set(handle, tick);
  return isNew;
}

void SoundSensor::CleanupHearingState(uint32_t tick) {
  _soundHearingTick.EraseIf([&](const auto& entry) {
    if (entry.second >= tick) return false;
    // The sound must travel again before the bot can hear it anew.
    _soundSpawnedTick.Erase(entry.first);
    return true;
  });
  _soundSpawnedTick.EraseIf([&](const auto& entry) { return entry.second.Last < tick; });
}

}  // namespace ai
