#pragma once

#include <map>
#include <memory>
#include <vector>

#include "battle/stage/sound/SoundEventData.h"
#include "battle/stage/sound/SoundSystem.h"
#include "engine/log/Log.h"

namespace battle {

// The sounds that a listener hears from one player, or all sounds without a player.
class ISoundEventsCollection {
 public:
  virtual ~ISoundEventsCollection() = default;
  virtual void Add(const SoundEventData& soundEventData) = 0;
  void Clear() { _soundEvents.clear(); }
  const std::vector<SoundEventData>& SoundEvents() const { return _soundEvents; }

 protected:
  std::vector<SoundEventData> _soundEvents;
};

// Keeps only the last sound of each category.
class SoundEventsByCategoryCollection final : public ISoundEventsCollection {
 public:
  void Add(const SoundEventData& soundEventData) override;
};

class SoundEventsListCollection final : public ISoundEventsCollection {
 public:
  void Add(const SoundEventData& soundEventData) override { _soundEvents.push_back(soundEventData); }
};

// Collects the sounds that a listener hears, for example for a screen that shows where sounds come from:
//
//   if (!soundSystem.HasChanges(listener)) return;
//   listener.CleanUpSoundEvents();
//   listener.OwnerPosition = ...;
//   soundSystem.Visit(listener);
class SoundEventsOwner final : public ISoundSystemVisitor {
 public:
  // In decibels. A sensitivity of 2 hears twice as far. Without a sensitivity, distance doesn't matter.
  void InitializeFrom(float minSoundLevelToHearInDb, float sensitivity, engine::Logger logger,
                      std::vector<int32_t> ignoreCategories);
  void SetSensitivity(float minSoundLevelToHearInDb, float sensitivity);

  void CleanUpSoundEvents();
  // By OwnerId.
  const std::map<int32_t, std::unique_ptr<ISoundEventsCollection>>& SoundEvents() const { return _soundEvents; }

  void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                         const SoundOverrideParameters& overrideParameters, const TrackableSoundEventsPlayer* owner,
                         engine::Vec3 position, float volume, float maxDistance) override;

  int32_t OwnerId = 0;  // the listener, who doesn't hear own sounds
  engine::Vec3 OwnerPosition;
  engine::Quat OwnerRotation;  // for code that shows the sounds' directions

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
