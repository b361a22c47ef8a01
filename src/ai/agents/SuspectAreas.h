#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ai/settings/AiSettings.h"
#include "core/time/LifeTime.h"
#include "core/values/Handle.h"
#include "engine/math/Types.h"

// Places where a bot believes that an enemy may be. It goes to look near them, the most dangerous one first.
namespace ai {

struct SuspectAreaSettings {
  ENGINE_RECORD(SuspectAreaSettings)
  float AreaRadius = 0;
  // Between these, around the centre, lie the points that it goes to.
  float MovePointMinRadius = 0;
  float MovePointMaxRadius = 0;
  float ThreatLevel = 0;

  // At that distance from the bot to the source.
  static SuspectAreaSettings From(const AiImpactSourceInvestigationSettingsData& data, float distance);
  static SuspectAreaSettings From(const AiSoundSourceInvestigationSettingsData& data,
                                  const AiSoundSourceSettingsData& filter, float distance);
};

class AbstractSuspectArea {
 public:
  virtual ~AbstractSuspectArea() = 0;

  const core::LifeTime LifeTime;
  const engine::Vec3 Position;  // the centre
  float Distance = 0;           // from the bot when it was made
  bool Enabled = true;          // until it was looked at, or given up

  float AreaRadius() const { return _settings.AreaRadius; }
  float MovePointMinRadius() const { return _settings.MovePointMinRadius; }
  float MovePointMaxRadius() const { return _settings.MovePointMaxRadius; }
  float ThreatLevel() const { return _settings.ThreatLevel; }
  void Disable() { Enabled = false; }

  // At the height of the centre. Both factors are random numbers in [0, 1).
  engine::Vec3 GetPointInArea(float angleFactor, float distanceFactor) const;
  // The threat, which fades until the end of its life.
  float CalculateWeight(uint32_t tick, float tickInterval) const;

 protected:
  AbstractSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position)
      : LifeTime(lifeTime), Position(position), _settings(settings) {}

 private:
  const SuspectAreaSettings _settings;
};

// Of a script.
class CustomSuspectArea final : public AbstractSuspectArea {
 public:
  CustomSuspectArea(const SuspectAreaSettings& settings, core::LifeTime lifeTime, engine::Vec3 position)
      : AbstractSuspectArea(settings, lifeTime, position) {}
};

// Around somebody who hit the bot.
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

// Null when no area is enabled. The list is sorted by what the choice begins with.
namespace AbstractSuspectAreaExtensions {

void SortByDistanceAsc(SuspectAreasList& list);
void SortByTickCreatedAsc(SuspectAreasList& list);
// The heaviest; of equal ones the greater threat, then the later one, then the nearest.
std::shared_ptr<AbstractSuspectArea> FindDangerousArea(SuspectAreasList& list, uint32_t tick, float tickInterval);
// The first that was made.
std::shared_ptr<AbstractSuspectArea> FindLatestArea(SuspectAreasList& list);

}  // namespace AbstractSuspectAreaExtensions
}  // namespace ai
