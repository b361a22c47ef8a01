/*
 * Turns a sound or an impact into a place to investigate, and picks which place matters most. The
 * From functions scale the radii by the distance of the source; an area keeps those settings for
 * good, while its weight fades with age. Both Find functions reorder the caller's list before they
 * choose, so positions in that list don't survive a call.
 */
#include "ai/agents/SuspectAreas.h"

#include <algorithm>
#include <numbers>

#include "engine/base/DetMath.h"
#include "engine/base/Numeric.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

namespace {

// One multiplier drives all three radii, so they change together with distance; the threat level
// is copied as it is.
template <class Data>
SuspectAreaSettings Sized(const Data& data, const core::MinMaxRange& distanceRange, float distance) {
  const float multiplier = distanceRange.GetMultiplier(distance);
  return {.AreaRadius = data.SourceAreaRadiusRange.Lerp01(multiplier),
          .MovePointMinRadius = data.MovePointMinRange.Lerp01(multiplier),
          .MovePointMaxRadius = data.MovePointMaxRange.Lerp01(multiplier),
          .ThreatLevel = data.ThreatLevel};
}

}  // namespace

void SuspectAreaSettings::Describe(engine::TypeBuilder<SuspectAreaSettings>& t) {
  t.Field("AreaRadius", &SuspectAreaSettings::AreaRadius);
  t.Field("MovePointMinRadius", &SuspectAreaSettings::MovePointMinRadius);
  t.Field("MovePointMaxRadius", &SuspectAreaSettings::MovePointMaxRadius);
  t.Field("ThreatLevel", &SuspectAreaSettings::ThreatLevel);
}

SuspectAreaSettings SuspectAreaSettings::From(const AiImpactSourceInvestigationSettingsData& data, float distance) {
  return Sized(data, data.ImpactSourceSettings.DistanceRange, distance);
}

SuspectAreaSettings SuspectAreaSettings::From(const AiSoundSourceInvestigationSettingsData& data,
                                              const AiSoundSourceSettingsData& filter, float distance) {
  return Sized(data, filter.DistanceRange, distance);
}

AbstractSuspectArea::~AbstractSuspectArea() = default;

engine::Vec3 AbstractSuspectArea::GetPointInArea(float angleFactor, float distanceFactor) const {
  // An angle factor of 0.25 is a quarter turn, so with radii 2 and 6 and a distance factor of 0.5
  // the point lies 4 units from the centre along Z.
  const float angle = angleFactor * 2 * std::numbers::pi_v<float>;
  const float radius = engine::Lerp(_settings.MovePointMinRadius, _settings.MovePointMaxRadius, distanceFactor);
  return Position + engine::Vec3{engine::det::Cos(angle) * radius, 0, engine::det::Sin(angle) * radius};
}

float AbstractSuspectArea::CalculateWeight(uint32_t tick, float tickInterval) const {
  // A lifetime without length weighs nothing, and must not reach the division below.
  if (LifeTime.Duration <= 0) return 0;
  const float age = static_cast<float>(tick - LifeTime.TickStarted) * tickInterval;
  // With a threat level of 10 and a duration of 20, an area that is 100 ticks old at 0.05 per tick
  // has age 5 and weighs 7.5. The cap at 1 stops the weight at zero once the lifetime is over.
  return _settings.ThreatLevel * (1 - engine::MinFirst(age / LifeTime.Duration, 1));
}

namespace AbstractSuspectAreaExtensions {

void SortByDistanceAsc(SuspectAreasList& list) {
  std::ranges::stable_sort(list, {}, [](const auto& area) { return area->Distance; });
}

void SortByTickCreatedAsc(SuspectAreasList& list) {
  std::ranges::stable_sort(list, {}, [](const auto& area) { return area->LifeTime.TickStarted; });
}

std::shared_ptr<AbstractSuspectArea> FindDangerousArea(SuspectAreasList& list, uint32_t tick, float tickInterval) {
  // The comparison below is strict, so of equal areas the first one stays chosen. This sort makes
  // that the nearest.
  SortByDistanceAsc(list);
  const auto rank = [&](const AbstractSuspectArea& area) {
    // Tuples compare from left to right. Expired areas weigh 0 but remain candidates, so between
    // two of them the threat level decides.
    return std::tuple(area.CalculateWeight(tick, tickInterval), area.ThreatLevel(), area.LifeTime.TickStarted);
  };
  std::shared_ptr<AbstractSuspectArea> choice;
  for (const auto& area : list)
    if (area->Enabled && (!choice || rank(*area) > rank(*choice))) choice = area;
  return choice;
}

std::shared_ptr<AbstractSuspectArea> FindLatestArea(SuspectAreasList& list) {
  SortByTickCreatedAsc(list);
  // The list now runs from oldest to newest, so the search stops at the oldest area that is still
  // enabled.
  const auto found = std::ranges::find_if(list, [](const auto& area) { return area->Enabled; });
  return found == list.end() ? nullptr : *found;
}

}  // namespace AbstractSuspectAreaExtensions
}  // namespace ai
