/*
 * Checks how the state of a map object passes between a server's world and a joined client's
 * world. Each world gets its own object, paired by a shared unique id; a request is added to one
 * of them, frames run, and the client's object is read. The server has the last word, though the
 * client may show its own change for a while.
 */
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/SceneObjectReplication.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/DynamicList.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;

class SceneObjectReplicationTest : public RunningRaidTest {
 protected:
  // Adds the same lamp of the map to the server's or the client's world.
  static Entity AddLamp(engine::World& world, const core::UniqueId& id) {
    return world.Create(SceneObject{id}, SceneObjectNetworkTag(), InteractiveObject{.CurrentStateId = 1},
                        engine::DynamicList<InteractiveObjectStateList>{{1}, {2}, {3}});
  }
};

TEST_F(SceneObjectReplicationTest, ClientsFollowTheServerUnlessTheyWereQuicker) {
  engine::World& clientWorld = Join().client.GetWorld();
  clientWorld.SetSingle(net::GlobalGameTime());
  const core::UniqueId id = core::UniqueId::New();
  const Entity lamp = AddLamp(World(), id), other = AddLamp(World(), core::UniqueId::New());
  const Entity seen = AddLamp(clientWorld, id);
  const auto set = [](engine::World& world, Entity entity, int32_t stateId) {
    world.Add(entity, InteractiveObjectSetStateRequest{.StateId = stateId});
  };
  const auto seenState = [&] { return clientWorld.Get<InteractiveObject>(seen)->CurrentStateId; };
  set(World(), other, 3);
  // The object that changed has an id the client doesn't know, so the client's lamp must stay at
  // 1.
  Run(30);
  EXPECT_EQ(seenState(), 1);
  set(World(), lamp, 2);
  Run(30);
  EXPECT_EQ(seenState(), 2) << log.Text();

  Run(60);
  set(clientWorld, seen, 3);  // the player has used the lamp, but the server never hears of it
  // After 8 frames the client still shows its own 3; within 80 more the server's 2, which never
  // changed, replaces it.
  Run(8);
  EXPECT_EQ(seenState(), 3);
  Run(80);
  EXPECT_EQ(seenState(), 2);

  // Destroying the server's ghost must also take the link off the client's object.
  World().Destroy(World().Get<SceneObjectGhostLink>(lamp)->GhostEntity);
  Run(30);
  EXPECT_FALSE(clientWorld.Has<SceneObjectGhostLink>(seen));
}

}  // namespace battle
