/*
 * Checks what a client's copy of a character shows while the server's world changes. Each test
 * joins players to a running raid, takes a character from the server's world and finds the
 * client's counterpart with CopyOf. It then changes the server's entity or sends a command, lets
 * frames pass and compares the copy. The copies live in other worlds, so a change shows there
 * after the frames that carry it, not at once.
 */
#include <cmath>

#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/scene/CollisionCategories.h"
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
  // The box is 1 m high and centred at y = -0.5, so its top, on which the characters stand, lies
  // at y = 0.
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
  Run();  // they began in the same place, and leave it
  EXPECT_TRUE(walker.client.GetWorld().Has<engine::Predicted>(own));
  EXPECT_FALSE(watcher.client.GetWorld().Has<engine::Predicted>(seen));
  EXPECT_EQ(watcher.client.GetWorld().Get<net::PlayerId>(seen)->Value, walker.playerIds[0]);
  EXPECT_EQ(watcher.client.GetWorld().Get<CharacterBase>(seen)->ItemId,
            raid->BattleSession().GetCharacterItemId(walker.playerIds[0]));

  // The zone takes the character's position by value, so it stays behind when the character walks
  // off. Its box reaches 1 m each way.
  const engine::Entity zone = World().Create(engine::Position{World().Get<engine::Position>(character)->value});
  TriggerZoneUtils::AddTriggerZone(
      World(), zone,
      {.OverlapBox = {{-1, -1, -1}, {1, 1, 1}},
       .CollisionFilter = {.belongsTo = CollisionCategory::kZones, .collidesWith = CollisionCategory::kCharacters}});
  const auto isInZone = [&] {
    return InsideTriggerZone::IndexOf(*World().Get<engine::DynamicList<InsideTriggerZone>>(zone), character) != -1;
  };
  Run(2);
  EXPECT_TRUE(isInZone());

  const engine::Vec3 start = watcher.client.GetWorld().Get<engine::Position>(seen)->value;
  // Commands go to the entity that the client's connection names as its target, so this comes
  // before the first command.
  walker.client.GetWorld().Add(walker.client.Connection(), engine::CommandTarget{own});
  walker.client.Command(UserCommands{.Velocity = {0, 0, 1}});
  Run(90);
  const engine::Vec3 way = watcher.client.GetWorld().Get<engine::Position>(seen)->value - start;
  // More than 3 m along z also puts the character well outside the zone's 1 m.
  EXPECT_GT(way.z, 3);
  EXPECT_NEAR(way.x, 0, 0.01f);
  EXPECT_FALSE(isInZone());
}

TEST_F(CharacterReplicationTest, CharactersKeepMovingWhenSnapshotsAreLate) {
  const engine::Entity character = CharacterOf(Join());
  Player& watcher = Join();
  const engine::Entity seen = watcher.client.CopyOf(character);
  ASSERT_TRUE(seen);
  World().Remove<MoveResult>(character);  // the test moves the character: 1 m/s faster and 1 m ahead with each tick
  // A tick is four frames of 1/240 s, and the server's values step in the first of them. So
  // moveOn(40) runs 160 frames and adds 40 to both speed and place.
  const auto moveOn = [&](int ticks) {
    for (int i = 0; i < ticks * 4; ++i) {
      if (i % 4 == 0) {
        World().Get<LocomotionState>(character)->CurrentVelocity.z += 1;
        World().Get<engine::Position>(character)->value.z += 1;
      }
      bench->Frame(1 / 240.0);
    }
  };
  const auto speed = [&] { return watcher.client.GetWorld().Get<LocomotionState>(seen)->CurrentVelocity.z; };
  const auto place = [&] { return watcher.client.GetWorld().Get<engine::Position>(seen)->value.z; };
  moveOn(40);
  // The server's speeds are whole numbers, so a copy more than 0.1 from a whole one, such as
  // 38.25, was blended between two snapshots. Quarter-tick frames make such values visible.
  int between = 0;
  for (int i = 0; i < 8; ++i) {
    const float before = speed();
    bench->Frame(1 / 240.0);
    EXPECT_GE(speed(), before);
    between += std::abs(speed() - std::round(speed())) > 0.1f;
  }
  EXPECT_GT(between, 2);

  moveOn(40);
  // These are the last values the server ever has here. Whatever the copy shows beyond them is
  // carried on by the client itself.
  const float newest = World().Get<LocomotionState>(character)->CurrentVelocity.z;
  const float end = World().Get<engine::Position>(character)->value.z;
  World().Remove<engine::InGame>(bench->ConnectionOf(watcher.client));  // the client gets no more snapshots
  for (int i = 0; i < 15; ++i) bench->Frame();
  EXPECT_GT(speed(), newest + 1);
  EXPECT_GT(place(), end + 1);
}

TEST_F(CharacterReplicationTest, HealthOfBodyPartsIsNotRounded) {
  Player& player = Join();
  const engine::Entity character = CharacterOf(player), copy = player.client.CopyOf(character);
  ASSERT_TRUE(copy);
  // 35.125 is exact in binary, so the comparison can be exact too. Rounding to hundredths, for
  // example, would change it.
  World().Get<BodyPartsList>(character)->begin()->State.MaxHealth = 35.125f;
  Run(20);
  EXPECT_EQ(player.client.GetWorld().Get<BodyPartsList>(copy)->begin()->State.MaxHealth, 35.125f);
}

TEST_F(CharacterReplicationTest, CharactersLeaveWithTheirWeapons) {
  Player& player = Join();
  const engine::Entity character = CharacterOf(player), weapon = World().Create();
  // The second slot has no weapon, so the despawn also meets an empty entry.
  World().Add(character, WeaponsList{{.Entity = weapon}, {}});
  const engine::Entity copy = player.client.CopyOf(character);
  ASSERT_TRUE(copy);
  // The request is made twice, so the second one concerns a character that is already on its way
  // out.
  for (int i = 0; i < 2; ++i) World().Create(CharacterDespawnRequest{player.playerIds[0], character});
  Run(20);
  EXPECT_FALSE(World().Exists(character) || World().Exists(weapon));
  EXPECT_FALSE(CharacterOf(player));
  EXPECT_FALSE(player.client.GetWorld().Exists(copy));
}

}  // namespace
}  // namespace battle
