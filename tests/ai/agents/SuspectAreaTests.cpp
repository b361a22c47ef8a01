/*
 * Checks how suspect areas are weighed, searched and sized. The weight of an area is its threat
 * level scaled by the life it has left, and the search prefers a high weight, then a late start,
 * then a short distance. Other tests cover the points an area offers and the radii derived from
 * the distance to an impact.
 */
#include <gtest/gtest.h>

#include "ai/agents/SuspectAreas.h"

namespace ai {

using namespace AbstractSuspectAreaExtensions;

// Builds an area around {1, 2, 3} whose points lie 2 to 6 m from the centre. The distance is set
// by hand, so the tests decide how ties end.
static std::shared_ptr<AbstractSuspectArea> Area(float threat, uint32_t tick, float distance, float duration = 20) {
  const SuspectAreaSettings settings{.MovePointMinRadius = 2, .MovePointMaxRadius = 6, .ThreatLevel = threat};
  auto area = std::make_shared<CustomSuspectArea>(settings, core::LifeTime{tick, duration}, engine::Vec3{1, 2, 3});
  area->Distance = distance;
  return area;
}

TEST(SuspectArea, FadesWithItsLife) {
  const auto area = Area(10, 100, 0);
  EXPECT_FLOAT_EQ(area->CalculateWeight(100, 0.1f), 10);
  // 100 ticks of 0.1 s use up 10 of the 20 seconds, so half of the threat is left. After 30
  // seconds the weight stays at 0 and doesn't turn negative.
  EXPECT_FLOAT_EQ(area->CalculateWeight(200, 0.1f), 5);
  EXPECT_FLOAT_EQ(area->CalculateWeight(400, 0.1f), 0);
  // A duration of 0 must give 0 and not the NaN of a division by zero.
  EXPECT_EQ(Area(10, 100, 0, 0)->CalculateWeight(100, 0.1f), 0);
}

TEST(SuspectArea, OffersPointsInARing) {
  // The first argument is a share of a full turn, the second a share of the way from the inner to
  // the outer radius. Zeros give 2 m along x: 1 + 2 = 3.
  const engine::Vec3 near = Area(1, 0, 0)->GetPointInArea(0, 0);
  EXPECT_NEAR(near.x, 3, 1e-5f);
  EXPECT_NEAR(near.z, 3, 1e-5f);
  // A quarter turn at the outer radius leads 6 m along z: 3 + 6 = 9. The height of the centre is
  // kept.
  const engine::Vec3 far = Area(1, 0, 0)->GetPointInArea(0.25f, 1);
  EXPECT_NEAR(far.x, 1, 1e-5f);
  EXPECT_EQ(far.y, 2);
  EXPECT_NEAR(far.z, 9, 1e-5f);
}

TEST(SuspectArea, IsChosenByDangerThenAgeThenDistance) {
  // The disabled area has the highest threat and the shortest distance, so it would win if the
  // search didn't skip it.
  const auto weak = Area(5, 100, 1), near = Area(9, 100, 2), far = Area(9, 100, 3), disabled = Area(99, 100, 0);
  disabled->Disable();
  SuspectAreasList list{far, disabled, near, weak};
  EXPECT_EQ(FindDangerousArea(list, 100, 0.1f), near);
  EXPECT_EQ(list.front(), disabled);  // the search sorts the list by distance

  // At tick 140 the area near has lived 4 of its 20 seconds and weighs 9 * 0.8 = 7.2, less than
  // the fresh 9 of later.
  const auto later = Area(9, 140, 8), atItsEnd = Area(9, 100, 1, 0);
  list = {atItsEnd, near, later};
  EXPECT_EQ(FindDangerousArea(list, 140, 0.1f), later);
  // With equal weights the later start decides, even though this area is the farthest away.
  EXPECT_EQ(FindDangerousArea(list, 900, 0.1f), later);  // all areas weigh 0 by now
  EXPECT_EQ(FindLatestArea(list), atItsEnd);
  list = {disabled};
  EXPECT_EQ(FindDangerousArea(list, 100, 0.1f), nullptr);
  EXPECT_EQ(FindLatestArea(list), nullptr);
}

TEST(SuspectArea, GrowsWithTheDistanceToItsSource) {
  AiImpactSourceInvestigationSettingsData data;
  data.ImpactSourceSettings.DistanceRange = {10, 30};
  data.SourceAreaRadiusRange = {1, 5};
  data.MovePointMaxRange = {2, 4};
  // A distance of 5 is clamped to the range's start. 20 is halfway between 10 and 30 and gives the
  // middle of 1 and 5, and 99 is clamped to the end.
  EXPECT_FLOAT_EQ(SuspectAreaSettings::From(data, 5).AreaRadius, 1);
  EXPECT_FLOAT_EQ(SuspectAreaSettings::From(data, 20).AreaRadius, 3);
  EXPECT_FLOAT_EQ(SuspectAreaSettings::From(data, 99).MovePointMaxRadius, 4);
}

}  // namespace ai
