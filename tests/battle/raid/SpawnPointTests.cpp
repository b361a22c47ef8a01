/*
 * Lets players join one after another and tells from the x coordinate of each new character which
 * spawn point it got, which works because the points lie on a line with distinct x values.
 */
#include <set>

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"

namespace battle {

namespace {

class SpawnPointTest : public RunningRaidTest {
 protected:
  engine::Entity AddPoint(float x, SpawnPoint point = {}) {
    return World().Create(engine::Position{{x, 0, 0}}, engine::Rotation{engine::Quat::Euler(0, 90, 0)}, point);
  }
  float PlaceOfNextPlayer() { return World().Get<engine::Position>(CharacterOf(Join()))->value.x; }
};

}  // namespace

TEST_F(SpawnPointTest, PlayersSpawnAtFreePointsFarFromCharacters) {
  AddPoint(0, {.MinLevelRequirements = 30});
  for (const float x : {100, 200, 300, 330}) AddPoint(x);
  World().Create(CharacterBase(), engine::Position{{305, 2, 0}});  // a bot near the third point
  World().Create(CharacterBase(), engine::Position{{230, 9, 0}});  // a bot far above the second point
  // Dead characters don't count: the point at 100 is still among the first two choices.
  World().Create(CharacterBase(), engine::Position{{100, 0, 0}}, IsDeadState());
  // The set leaves open which of the two equally good points comes first.
  std::set<float> places;
  for (int i = 0; i < 2; ++i) places.insert(PlaceOfNextPlayer());
  EXPECT_EQ(places, (std::set<float>{100, 200}));
  EXPECT_EQ(PlaceOfNextPlayer(), 330) << "the last point is 25 m from the bot, the third only 5 m";
  EXPECT_EQ(PlaceOfNextPlayer(), 300);
  // By now a player has joined at each of the other four points.
  EXPECT_NE(PlaceOfNextPlayer(), 0) << "the first point needs a higher level";
}

}  // namespace battle
