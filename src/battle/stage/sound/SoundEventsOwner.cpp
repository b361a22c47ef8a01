/*
 * Filters the playing sounds reported by a sound system down to those that the listener can hear,
 * and groups them by the player who makes them. VisitPlayingEvent drops ignored categories and the
 * listener's own sounds, then compares the power level at the scaled distance with the threshold.
 * Results pile up over visits until they are cleaned up.
 */
#include "battle/stage/sound/SoundEventsOwner.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"

namespace battle {

void SoundEventsByCategoryCollection::Add(const SoundEventData& soundEventData) {
  const auto same = std::ranges::find(_soundEvents, soundEventData.Category, &SoundEventData::Category);
  if (same == _soundEvents.end()) {
    _soundEvents.push_back(soundEventData);
  } else {
    *same = soundEventData;
  }
}

void SoundEventsOwner::InitializeFrom(float minSoundLevelToHearInDb, float sensitivity, engine::Logger logger,
                                      std::vector<int32_t> ignoreCategories) {
  SetSensitivity(minSoundLevelToHearInDb, sensitivity);
  _logger = logger;
  _ignoreCategories = std::move(ignoreCategories);
}

void SoundEventsOwner::SetSensitivity(float minSoundLevelToHearInDb, float sensitivity) {
  _minSoundLevelToHearInDb = minSoundLevelToHearInDb;
  // A sensitivity of 2 gives 0.5, so a sound 40 metres away counts as 20. Zero or less gives 0,
  // which puts every sound at distance 0.
  _distanceMultiplier = sensitivity > 0 ? 1 / sensitivity : 0;
}

void SoundEventsOwner::CleanUpSoundEvents() {
  // The collections themselves stay in the map, so readers can meet owners with no sounds.
  for (const auto& [ownerId, collection] : _soundEvents) collection->Clear();
}

void SoundEventsOwner::VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                                         const SoundOverrideParameters&, const TrackableSoundEventsPlayer* owner,
                                         engine::Vec3 position, float volume, float maxDistance) {
  if (!IsTrackableCategory(soundEvent.Category()) || (owner && owner->OwnerId == OwnerId)) return;
  const float distance = engine::Distance(OwnerPosition, position) * _distanceMultiplier;
  float level = soundEvent.CalculatePowerLevelAtDistance(volume, distance, maxDistance);
  // NaN compares false here, so it gets past this line to the check below.
  if (level < _minSoundLevelToHearInDb) return;
  if (std::isnan(level)) {
    _logger.Error("Sound power level is NaN. {SoundEventName} {CachedOwnerPosition} {Position} {Distance}",
                  soundEvent.Object().Name(), OwnerPosition, position, distance);
    level = 0;
  }
  const int32_t ownerId = owner ? owner->OwnerId : 0;
  GetCollection(ownerId).Add({.OwnerId = ownerId,
                              .Handle = soundHandle,
                              .Category = soundEvent.Category(),
                              .Position = position,
                              .PowerLevel = level});
}

bool SoundEventsOwner::IsTrackableCategory(int32_t category) const {
  return std::ranges::find(_ignoreCategories, category) == _ignoreCategories.end();
}

ISoundEventsCollection& SoundEventsOwner::GetCollection(int32_t ownerId) {
  // A new owner gets a null pointer here, filled below. Sounds under id 0 are all kept, while
  // those of another id replace each other by category.
  std::unique_ptr<ISoundEventsCollection>& collection = _soundEvents[ownerId];
  if (!collection && ownerId == 0) collection = std::make_unique<SoundEventsListCollection>();
  if (!collection) collection = std::make_unique<SoundEventsByCategoryCollection>();
  return *collection;
}

}  // namespace battle
