#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/PhysicsBodyAnimation.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "battletest/RunningRaid.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/scenetest/HeadlessApp.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

// The gate of a map stands in the worlds of the server and its players.
class MovingObjectTest : public RunningRaidTest {
 protected:
  MovingObjectTest() : RunningRaidTest({.overUdp = true}) { Enter(World()); }

  void Enter(engine::World& world) {
    if (!world.Single<net::GlobalGameTime>()) world.SetSingle(net::GlobalGameTime());
    world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
    using Converts = ConvertToClientServerEntityExtended;
    engine::SceneObject* gate = Instantiate(
        app.LoadTemplate("Scenes/Depot/SlidingGate"), nullptr, engine::Place::Local, [](engine::SceneObject& object) {
          object.Find<Converts>()->ConversionTarget = Converts::ConversionTargetType::None;  // else for all worlds
        });
    engine::Conversion::Ask(*gate, world);
  }
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      Run(1);
      app.Step(1 / 60.0);
    }
  }
  static Entity GateIn(engine::World& world) {
    return engine::EntityQuery(world.NewQuery().All<SceneObjectAnimationControllerLink>()).First();
  }
  static float BodyIn(engine::World& world) {
    const Entity body = engine::EntityQuery(world.NewQuery().All<PhysicsBodyAnimation>()).First();
    return PoseOf(world, body).position.x;
  }
  static float LeafIn(engine::World& world) {
    const engine::SceneObject* machine = FindCompanion(world, GateIn(world));
    return machine ? machine->FindChild("Leaf")->GetTransform().Position().x : -1;
  }
  void PullLever(const Player& player) {
    World().Add(GateIn(World()), Interaction{.CharacterEntity = CharacterOf(player),
                                             .PlayerId = player.playerIds[0],
                                             .Tick = World().Single<net::GlobalGameTime>()->Time.Tick});
  }

  engine::HeadlessApp app;
};

TEST_F(MovingObjectTest, GatesMoveAlikeForEverybodyAlsoForThoseWhoComeLater) {
  constexpr float kOpen = 1.45f, kClosed = 0;
  Player& first = Join();
  engine::World& client = first.client.GetWorld();
  Enter(client);
  Wait(1);
  for (engine::World* world : {&World(), &client}) {
    EXPECT_NEAR(BodyIn(*world), kOpen, 1e-3f);
    EXPECT_NEAR(LeafIn(*world), kOpen, 1e-3f);
  }

  PullLever(first);
  Wait(1);
  const float halfWay = BodyIn(World());
  EXPECT_GT(halfWay, 0.4f);
  EXPECT_LT(halfWay, 1);
  EXPECT_NEAR(LeafIn(World()), halfWay, 0.05f) << "shots hit it where it is seen";
  EXPECT_NEAR(BodyIn(client), halfWay, 0.2f) << "the client's time is a little off";
  EXPECT_NEAR(LeafIn(client), BodyIn(client), 0.05f);
  PullLever(first);  // while it moves: ignored
  Wait(3);

  Player& second = Join();
  Enter(second.client.GetWorld());
  Wait(1);
  for (engine::World* world : {&World(), &client, &second.client.GetWorld()}) {
    EXPECT_NEAR(BodyIn(*world), kClosed, 1e-3f);
    EXPECT_NEAR(LeafIn(*world), kClosed, 1e-3f);
    EXPECT_FALSE(world->Has<MotionUpdateEnabled>(GateIn(*world))) << "costs nothing while it stands";
  }
}

TEST_F(MovingObjectTest, BodiesFollowTheirAnchorAndRestWhenItStands) {
  Wait(0.5f);
  Player& player = Join();
  PullLever(player);
  Wait(1);
  const Entity body = engine::EntityQuery(World().NewQuery().All<PhysicsBodyAnimation>()).First();
  EXPECT_NEAR(World().Get<engine::Velocity>(body)->linear.x, -1.45f / 1.8f, 0.05f);
  Wait(2);
  EXPECT_EQ(World().Get<engine::Velocity>(body)->linear, Vec3());
}

}  // namespace battle
