/*
 * Compares a moving gate in the physics, on the screen and in its effect on bullets and players,
 * between the server's world and those of clients. Enter gives a world a floor and its own gate,
 * PullLever starts a move on the server, and Wait lets the raid and the scene run on together. The
 * tests then read the x of the physics body and of the visible leaf in a world and compare them. A
 * client has to pass through Enter after joining, or it has no gate to compare.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/projectiles/GhostProjectileSystems.h"
#include "battle/rules/projectiles/ProjectileSpawnSystem.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/PhysicsBodyAnimation.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "battletest/RunningRaid.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Connection.h"
#include "engine/scenetest/HeadlessApp.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

// A map's gate, in the worlds of the server and its players.
class MovingObjectTest : public RunningRaidTest {
 protected:
  MovingObjectTest() : RunningRaidTest({.overUdp = true}) { Enter(World()); }

  void Enter(engine::World& world) {
    // A world may have its time already. Replacing it would set that world's clock back.
    if (!world.Single<net::GlobalGameTime>()) world.SetSingle(net::GlobalGameTime());
    world.SetSingle(engine::LagCompensation());
    world.SetSingle(DamageSystemSettings());
    // The box is 1 high and its center is at -0.5, so the top of the floor is at height 0.
    world.Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
    using Converts = ConvertToClientServerEntityExtended;
    engine::SceneObject* gate = Instantiate(
        app.LoadTemplate("Scenes/Depot/SlidingGate"), nullptr, engine::Place::Local, [](engine::SceneObject& object) {
          // Without this the gate would appear in all worlds.
          object.Find<Converts>()->ConversionTarget = Converts::ConversionTargetType::None;
        });
    // Since the gate's own target is None, this request is what brings it into the given world,
    // and into no other.
    engine::Conversion::Ask(*gate, world);
  }
  // Runs 60 rounds for each second, and each moves the raid by one tick and the scene by 1/60 s,
  // so that bodies and visible objects stay in step. 0.5 s makes 30 rounds; a part of a round is
  // dropped.
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      Run(1);
      app.Step(1 / 60.0);
    }
  }
  // Entities differ between worlds, so the gate is looked up in each world anew.
  static Entity GateIn(engine::World& world) {
    return engine::EntityQuery(world.NewQuery().All<SceneObjectAnimationControllerLink>()).First();
  }
  // The place of the gate in the physics.
  static float BodyIn(engine::World& world) {
    // Takes the first body that has the animation component. In the test with the platform two
    // bodies have it, which works because they move along x together. -1 means that there is no
    // such body, and lies outside the gate's way from 0 to 1.45.
    const engine::CollisionWorld& collisions = world.Physics().Collisions();
    for (int i = 0; i < collisions.BodyCount(); ++i)
      if (world.Has<PhysicsBodyAnimation>(collisions.Body(i).entity)) return collisions.Body(i).pose.position.x;
    return -1;
  }
  // Reads the visible object and not the physics. -1 means that the gate has no companion in this
  // world yet.
  static float LeafIn(engine::World& world) {
    const engine::SceneObject* machine = FindCompanion(world, GateIn(world));
    return machine ? machine->FindChild("Leaf")->GetTransform().Position().x : -1;
  }
  // For each place in the gateway, whether a bullet that is fired there now ends at the gate.
  std::vector<bool> AreStopped(engine::World& world, const std::vector<float>& places) {
    // Bullets start at z = -4 and fly along z at a speed of 150, about 15 in the 0.1 s of waiting,
    // which takes them well past the gate. The server fires at its current tick, a client at its
    // predicted one.
    const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
    engine::CommandBuffer& commands = world.Find<BeginProjectileProcessEntityCommandBufferSystem>()->Commands();
    for (const float x : places)
      commands.Add(commands.Create(), ProjectileSpawnRequest{.DataId = 1,
                                                             .OwnerId = players[0]->playerIds[0],
                                                             .Position = {x, 1.5f, -4},
                                                             .Direction = {0, 0, 1},
                                                             .Speed = 150,
                                                             .CollidesWith = 0xFFFFFD95,
                                                             .Tick = world.IsServer() ? time.Tick : time.PredictedTick,
                                                             .Predicted = true});
    Wait(0.1f);
    // Every place counts as stopped until a bullet from there is found still flying without a hit.
    // A bullet that has vanished thus counts as stopped, and so would one that never appeared, so
    // callers should also ask for places where bullets must pass. Bullets are matched by their
    // starting x, so places need clearly different values.
    std::vector<bool> areStopped(places.size(), true);
    Each(engine::EntityQuery(world.NewQuery().All<ProjectileStaticState>()), [&](Entity bullet) {
      if (world.Has<ProjectileHit>(bullet)) return;
      const float x = world.Get<ProjectileStaticState>(bullet)->StartPoint.x;
      for (size_t i = 0; i < places.size(); ++i)
        if (std::abs(x - places[i]) < 0.01f) areStopped[i] = false;
    });
    return areStopped;
  }
  // Acts on the server's world only. Clients have to learn of the move over the network.
  void PullLever(const Player& player) {
    World().Add(GateIn(World()), Interaction{.CharacterEntity = CharacterOf(player),
                                             .PlayerId = player.playerIds[0],
                                             .Tick = World().Single<net::GlobalGameTime>()->Time.Tick});
  }

  engine::HeadlessApp app;
};

TEST_F(MovingObjectTest, GatesMoveAlikeForAllClientsAndLateJoiners) {
  // The gate starts open, so the first pull closes it.
  constexpr float kOpen = 1.45f, kClosed = 0;
  Player& first = Join();
  engine::World& client = first.client.GetWorld();
  client.SetSingle(net::LocalPlayerId{first.playerIds[0]});
  Enter(client);
  Wait(1);
  for (engine::World* world : {&World(), &client}) {
    EXPECT_NEAR(BodyIn(*world), kOpen, 1e-3f);
    EXPECT_NEAR(LeafIn(*world), kOpen, 1e-3f);
  }

  PullLever(first);
  Wait(1);
  // The way of 1.45 takes 1.8 s. After 1 s about 1.45 * (1 - 1 / 1.8) = 0.64 is left, in the
  // middle of the range allowed below.
  const float halfWay = BodyIn(World());
  EXPECT_GT(halfWay, 0.4f);
  EXPECT_LT(halfWay, 1);
  EXPECT_NEAR(LeafIn(World()), halfWay, 0.05f);
  EXPECT_NEAR(BodyIn(client), halfWay, 0.2f) << "the client's time is a little off";
  EXPECT_NEAR(LeafIn(client), BodyIn(client), 0.05f);
  for (engine::World* world : {&World(), &client}) {
    // Shoots 0.2 outside and inside both edges of the leaf. With the leaf at 0.64 the edges are at
    // -0.11 and 1.39, and the bullets start at -0.31, 0.09, 1.19 and 1.59. While they fly the gate
    // moves about 0.08, less than the margin. The leaf is read again for each world, because the
    // first volley takes time.
    const float seen = LeafIn(*world), half = 0.75f;
    EXPECT_EQ(AreStopped(*world, {seen - half - 0.2f, seen - half + 0.2f, seen + half - 0.2f, seen + half + 0.2f}),
              (std::vector{false, true, true, false}))
        << world->Name() << ": bullets hit the gate where it is seen";
  }
  PullLever(first);  // ignored while the gate moves
  Wait(3);

  // Joins when the move is over, so this client must get the closed state without having seen the
  // lever pulled.
  Player& second = Join();
  Enter(second.client.GetWorld());
  Wait(1);
  for (engine::World* world : {&World(), &client, &second.client.GetWorld()}) {
    EXPECT_NEAR(BodyIn(*world), kClosed, 1e-3f);
    EXPECT_NEAR(LeafIn(*world), kClosed, 1e-3f);
    EXPECT_FALSE(world->Has<MotionUpdateEnabled>(GateIn(*world))) << "a gate that stands costs no time";
  }
}

TEST_F(MovingObjectTest, PlatformsCarryPlayers) {
  Player& player = Join();
  engine::World& client = player.client.GetWorld();
  client.SetSingle(net::LocalPlayerId{player.playerIds[0]});
  Enter(client);
  ClientItems items(player, *repositories, clientEvents);
  items.EnterWorld(*scope);
  items.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
  Wait(0.5f);
  const Entity character = CharacterOf(player), copy = player.client.CopyOf(character);
  client.Add(player.client.Connection(), engine::CommandTarget{copy});
  // Empty commands: the player doesn't walk, so any way it makes along x is due to the platform.
  player.client.Command(UserCommands());
  // A platform that moves with the gate.
  for (engine::World* world : {&World(), &client}) {
    // The gate's id is read in the same world that gets the platform. The box below is centered at
    // height 2 and 0.2 thick, so players stand at 2.1.
    const Entity platform =
        world->Create(engine::Position(), engine::Rotation(), engine::WorldMatrix(),
                      PhysicsBodyAnimation{world->Get<SceneObject>(GateIn(*world))->Id, /*AnchorId=*/1});
    PhysicsBodyFactory::CreateKinematicBody(
        platform, *world, engine::Collider::Box({.center = {0, 2, 0}, .size = {2, 0.2f, 2}}, {.belongsTo = 1}));
  }
  Wait(0.2f);
  // Put on the server only, slightly above the platform at the gate's open place, to settle there
  // during the next second.
  World().Get<engine::Position>(character)->value = {1.45f, 3.3f, 0};
  Wait(1);
  const auto placeIn = [&](engine::World& world) {
    return PoseOf(world, &world == &client ? copy : character).position;
  };
  ASSERT_NEAR(placeIn(World()).y, 3.2f, 0.12f);
  const float before = placeIn(World()).x;
  PullLever(player);
  Wait(1);
  // before - 1.45 is how far the player stood from the middle of the platform. The client is
  // compared with its own body, since its time differs a little from the server's.
  EXPECT_NEAR(placeIn(client).x - BodyIn(client), before - 1.45f, 0.1f)
      << "the player's own client moves the player with the platform, too";
  // 3 s after the pull the gate is closed at 0, so the player's x is now just that distance.
  Wait(2);
  for (engine::World* world : {&World(), &client}) {
    EXPECT_NEAR(placeIn(*world).x, before - 1.45f, 0.1f) << world->Name();
    EXPECT_NEAR(placeIn(*world).y, 3.2f, 0.12f);
  }
}

TEST_F(MovingObjectTest, BodiesFollowTheirAnchorAndRestWhenItStands) {
  Wait(0.5f);
  Player& player = Join();
  PullLever(player);
  Wait(1);
  const Entity body = engine::EntityQuery(World().NewQuery().All<PhysicsBodyAnimation>()).First();
  // Closing leads from 1.45 to 0 in 1.8 s, hence a speed of about 0.81 in the negative direction.
  EXPECT_NEAR(World().Get<engine::Velocity>(body)->linear.x, -1.45f / 1.8f, 0.05f);
  Wait(2);
  // Exactly zero, not merely small: a speed left over would go on pushing whatever touches the
  // resting body.
  EXPECT_EQ(World().Get<engine::Velocity>(body)->linear, Vec3());
}

}  // namespace battle
