#pragma once

#include <map>
#include <memory>
#include <vector>

#include "battle/stage/sound/SoundEventData.h"
#include "battle/stage/sound/SoundSystem.h"
#include "engine/log/Log.h"

namespace battle {

// What is heard of one player, or of all that nobody makes.
class ISoundEventsCollection {
 public:
  virtual ~ISoundEventsCollection() = default;
  virtual void Add(const SoundEventData& soundEventData) = 0;
  void Clear() { _soundEvents.clear(); }
  const std::vector<SoundEventData>& SoundEvents() const { return _soundEvents; }

 protected:
  std::vector<SoundEventData> _soundEvents;
};

// One sound of each category, the last one.
class SoundEventsByCategoryCollection final : public ISoundEventsCollection {
 public:
  void Add(const SoundEventData& soundEventData) override;
};

class SoundEventsListCollection final : public ISoundEventsCollection {
 public:
  void Add(const SoundEventData& soundEventData) override { _soundEvents.push_back(soundEventData); }
};

// One who listens, such as a player whose screen shows where sounds come from:
//
//   if (!soundSystem.HasChanges(listener)) return;
//   listener.CleanUpSoundEvents();
//   listener.OwnerPosition = ...;
//   soundSystem.Visit(listener);
class SoundEventsOwner final : public ISoundSystemVisitor {
 public:
  // Decibels. A sensitivity of 2 hears twice as far; without any, all is heard as if it were here.
  void InitializeFrom(float minSoundLevelToHearInDb, float sensitivity, engine::Logger logger,
                      std::vector<int32_t> ignoreCategories);
  void SetSensitivity(float minSoundLevelToHearInDb, float sensitivity);

  void CleanUpSoundEvents();
  // By OwnerId.
  const std::map<int32_t, std::unique_ptr<ISoundEventsCollection>>& SoundEvents() const { return _soundEvents; }

  void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                         const SoundOverrideParameters& overrideParameters, const TrackableSoundEventsPlayer* owner,
                         engine::Vec3 position, float volume, float maxDistance) override;

  int32_t OwnerId = 0;  // who doesn't hear itself
  engine::Vec3 OwnerPosition;
  engine::Quat OwnerRotation;  // for those who show what is heard

 private:
  bool IsTrackableCategory(int32_t category) const;
  ISoundEventsCollection& GetCollection(int32_t ownerId);

  std::map<int32_t, std::unique_ptr<ISoundEventsCollection>> _soundEvents;
  engine::Logger _logger = engine::Logger::Get("SoundEventsOwner");
  std::vector<int32_t> _ignoreCategories;
  float _minSoundLevelToHearInDb = 0;
  float _distanceMultiplier = 0;
};

}  // namespace battle
