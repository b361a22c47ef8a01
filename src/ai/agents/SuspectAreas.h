#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ai/settings/AiSettings.h"
#include "core/time/LifeTime.h"
#include "core/values/Handle.h"
#include "engine/math/Types.h"

// Places where a bot suspects an enemy. The bot investigates them, the most dangerous one first.
namespace ai {

struct SuspectAreaSettings {
  ENGINE_RECORD(SuspectAreaSettings)
  float AreaRadius = 0;
  // The bot walks to points between these two distances from the centre.
  float MovePointMinRadius = 0;
  float MovePointMaxRadius = 0;
  float ThreatLevel = 0;

  // The settings for a source at that distance from the bot.
  static SuspectAreaSettings From(const AiImpactSourceInvestigationSettingsData& data, float distance);
  static SuspectAreaSettings From(const AiSoundSourceInvestigationSettingsData& data,
                                  const AiSoundSourceSettingsData& filter, float distance);
};

class AbstractSuspectArea {
 public:
  virtual ~AbstractSuspectArea() = 0;

  const core::LifeTime LifeTime;
  const engine::Vec3 Position;  // the centre
  float Distance = 0;           // distance to the bot when the area was made
  bool Enabled = true;          // false when the bot has investigated the area, or given it up

  float AreaRadius() const { return _settings.AreaRadius; }
  float MovePointMinRadius() const { return _settings.MovePointMinRadius; }
  float MovePointMaxRadius() const { return _settings.MovePointMaxRadius; }
  float ThreatLevel() const { return _settings.ThreatLevel; }
  void Disable() { Enabled = false; }

  // A point at the height of the centre. Both factors are random numbers in [0, 1).
  engine::Vec3 GetPointInArea(float angleFactor, float distanceFactor) const;
  // The threat level, which decreases until the end of the area's lifetime.
  float CalculateWeight(uint32_t tick, float tickInterval) const;

 protected:
  AbstractSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position)
      : LifeTime(lifeTime), Position(position), _settings(settings) {}

 private:
  const SuspectAreaSettings _settings;
};

// An area that a script has made.
class CustomSuspectArea final : public AbstractSuspectArea {
 public:
  CustomSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position)
      : AbstractSuspectArea(settings, lifeTime, position) {}
};

// An area around a character who has hit the bot.
class ImpactSuspectArea final : public AbstractSuspectArea {
 public:
  ImpactSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position)
      : AbstractSuspectArea(settings, lifeTime, position) {}
};

class SoundSuspectArea final : public AbstractSuspectArea {
 public:
  SoundSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position,
                   core::Handle soundSourcesHandle)
      : AbstractSuspectArea(settings, lifeTime, position), SoundSourcesHandle(soundSourcesHandle) {}

  const core::Handle SoundSourcesHandle;
};

using SuspectAreasList = std::vector<std::shared_ptr<AbstractSuspectArea>>;

// Functions that choose an area and sort the list for that. They return null when no area is enabled.
namespace AbstractSuspectAreaExtensions {

void SortByDistanceAsc(SuspectAreasList& list);
void SortByTickCreatedAsc(SuspectAreasList& list);
// The area with the largest weight; then by the greater threat, the later time, and the shorter distance.
std::shared_ptr<AbstractSuspectArea> FindDangerousArea(SuspectAreasList& list, uint32_t tick, float tickInterval);
// The area that was made first.
std::shared_ptr<AbstractSuspectArea> FindLatestArea(SuspectAreasList& list);

}  // namespace AbstractSuspectAreaExtensions
}  // namespace ai
