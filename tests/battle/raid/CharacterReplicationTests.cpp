#include "battle/raid/RaidSession.h"
#include "battle/rules/character/CharacterRequests.h"
#include "battle/rules/character/CharacterState.h"
#include "battle/rules/input/UserCommands.h"
#include "battle/rules/weapons/WeaponState.h"
#include "battle/rules/zones/TriggerZone.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Replicas.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

class CharacterReplicationTest : public RunningRaidTest {
 protected:
  void AddFloor(engine::World& world) {
    world.Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
  }
};

TEST_F(CharacterReplicationTest, PlayersSeeEachOtherWalk) {
  World().SetSingle(engine::LagCompensation());
  AddFloor(World());
  Player& walker = Join();
  Player& watcher = Join();
  for (const Player* player : {&walker, &watcher}) AddFloor(player->client.GetWorld());
  const engine::Entity character = CharacterOf(walker);
  const engine::Entity own = walker.client.CopyOf(character), seen = watcher.client.CopyOf(character);
  ASSERT_TRUE(own && seen);
  EXPECT_TRUE(walker.client.GetWorld().Has<engine::Predicted>(own));
  EXPECT_FALSE(watcher.client.GetWorld().Has<engine::Predicted>(seen));
  EXPECT_EQ(watcher.client.GetWorld().Get<net::PlayerId>(seen)->Value, walker.playerIds[0]);
  EXPECT_EQ(watcher.client.GetWorld().Get<CharacterBase>(seen)->ItemId,
            raid->BattleSession().GetCharacterItemId(walker.playerIds[0]));

  const engine::Entity zone = World().Create(engine::Position{World().Get<engine::Position>(character)->value});
  TriggerZoneUtils::AddTriggerZone(
      World(), zone,
      {.OverlapBox = {{-1, -1, -1}, {1, 1, 1}},
       .CollisionFilter = {.belongsTo = kZoneCategory, .collidesWith = kCharacterCategory}});
  const auto isInZone = [&] {
    return InsideTriggerZone::IndexOf(*World().Get<engine::DynamicList<InsideTriggerZone>>(zone), character) != -1;
  };
  Run(2);
  EXPECT_TRUE(isInZone());

  const engine::Vec3 start = watcher.client.GetWorld().Get<engine::Position>(seen)->value;
  walker.client.GetWorld().Add(walker.client.Connection(), engine::CommandTarget{own});
  walker.client.Command(UserCommands{.Velocity = {0, 0, 1}});
  Run(90);
  const engine::Vec3 way = watcher.client.GetWorld().Get<engine::Position>(seen)->value - start;
  EXPECT_GT(way.z, 3);
  EXPECT_NEAR(way.x, 0, 0.01f);
  EXPECT_FALSE(isInZone());
}

TEST_F(CharacterReplicationTest, CharactersLeaveWithTheirWeapons) {
  Player& player = Join();
  const engine::Entity character = CharacterOf(player), weapon = World().Create();
  World().Add(character, WeaponsList{{.Entity = weapon}, {}});
  const engine::Entity copy = player.client.CopyOf(character);
  ASSERT_TRUE(copy);
  for (int i = 0; i < 2; ++i) World().Create(CharacterDespawnRequest{player.playerIds[0], character});
  Run(20);
  EXPECT_FALSE(World().Exists(character) || World().Exists(weapon));
  EXPECT_FALSE(CharacterOf(player));
  EXPECT_FALSE(player.client.GetWorld().Exists(copy));
}

}  // namespace
}  // namespace battle
