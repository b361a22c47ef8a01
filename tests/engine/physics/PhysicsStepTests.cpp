/*
 * Runs the physics systems in a real world and checks what a step leaves behind. The fixture
 * creates a world for a test and disposes of it afterwards; Solid and Crate fill it, and Frames
 * advances it by one tick per pass. The tests then read either the entities' components or the
 * collision world of world.Physics(). By default the collision world shows the state at the
 * beginning of the last step, so it lags one step behind the components, and several expected
 * numbers depend on that.
 */
#include <gtest/gtest.h>

#include "engine/entity/AtRest.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CharacterStep.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/physics/RateManager.h"

namespace engine {
namespace {

constexpr double kTick = 1 / 60.0;

class PhysicsStepTest : public testing::Test {
 protected:
  PhysicsStepTest() : world(Worlds::Create("Physics", WorldKind::Plain, Systems())) {}
  ~PhysicsStepTest() override { world.Dispose(); }

  // The registry is a function-local static, built on first use, so the fixtures share one
  // instance that outlives their worlds.
  static const SystemRegistry& Systems() {
    static const SystemRegistry systems = [] {
      SystemRegistry registry;
      registry.Add<FixedStepGroup>();
      RegisterPhysicsSystems(registry);
      return registry;
    }();
    return systems;
  }

  Entity Solid(const Collider& collider, Vec3 position) {
    return world.Create(Position{position}, Rotation(), Collider(collider), InPhysics());
  }
  // The box is centred half a unit above the entity, so the entity's position marks its underside:
  // a crate lying on a Slab at y = 0 settles at y = 0. It needs the Velocity as well as the Mass,
  // because a body without velocity is static.
  Entity Crate(Vec3 position, float mass) {
    const Collider box = Collider::Box({.center = {0, 0.5f, 0}});
    const Entity crate = Solid(box, position);
    world.Add(crate, Mass::Dynamic(box.MassProperties(), mass));
    world.Add(crate, Velocity());
    return crate;
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) world.Update(kTick);
  }
  Vec3 PositionOf(Entity entity) { return world.Get<Position>(entity)->value; }

  World& world;
};

// The centre lies 0.5 below the entity and the height is 1, so the entity's y is the height of the
// upper face.
Collider Slab() {
  return Collider::Box({.center = {0, -0.5f, 0}, .size = {20, 1, 20}});
}

}  // namespace

TEST_F(PhysicsStepTest, EachKindOfBodyMovesInItsWay) {
  Solid(Slab(), {});
  const Entity falling = Crate({0, 2, 0}, 5);
  const Entity withoutVelocity = Crate({3, 2, 0}, 5);
  world.Remove<Velocity>(withoutVelocity);
  const Entity platform = Solid(Slab(), {50, 0, 0});
  // A velocity without a mass makes a body that moves at a constant speed and ignores gravity. At
  // x = 50 it is clear of the first slab, which ends at x = 10.
  world.Add(platform, Velocity{{0, -2, 0}, {}});
  const Entity outside = Crate({6, 2, 0}, 5);
  world.Remove<InPhysics>(outside);

  Frames(1);
  EXPECT_NEAR(PositionOf(platform).y, -1 / 30.0f, 1e-5f);
  // The moving two are the falling crate and the platform. The slab and the crate without velocity
  // make four; the crate without InPhysics is not counted.
  EXPECT_EQ(world.Physics().Collisions().MovingCount(), 2);
  EXPECT_EQ(world.Physics().Collisions().BodyCount(), 4);
  Frames(120);
  EXPECT_NEAR(PositionOf(falling).y, 0, 0.02f);
  EXPECT_EQ(PositionOf(withoutVelocity).y, 2) << "a body without velocity is static, even if it has a mass";
  EXPECT_EQ(PositionOf(outside).y, 2);
  EXPECT_EQ(world.Get<Velocity>(platform)->linear, Vec3(0, -2, 0));

  world.Add(outside, InPhysics());
  Frames(120);
  EXPECT_NEAR(PositionOf(outside).y, 0, 0.02f);
}

TEST_F(PhysicsStepTest, TheWorldStaysAsBuiltUntilTheNextBuild) {
  const Entity still = Solid(Slab(), {});
  for (int i = 0; i < 50; ++i)  // slabs at many angles, because rotations are rounded when bodies are built
    world.Get<Rotation>(Solid(Slab(), {0, -50, 0}))->value = Normalize(Quat{0, 0.1f * static_cast<float>(i), 0, 1});
  const Entity crate = Crate({0, 2, 0}, 5);
  world.Get<Velocity>(crate)->linear = {6, 0, 0};
  Frames(1);
  const Physics& physics = world.Physics();
  // Moving bodies come before static ones: body 0 is the crate, and body 1 is the first slab.
  const auto shown = [&] { return physics.Collisions().Body(0).pose.position.x; };
  EXPECT_EQ(shown(), 0) << "the collision world shows the crate at the beginning of the step";
  const BodySet* built = &physics.Collisions().Still();
  Frames(1);
  // The crate itself is near x = 0.2 after two steps, but the second step began at 6 / 60 = 0.1.
  EXPECT_NEAR(shown(), 0.1f, 0.001f);
  EXPECT_EQ(&physics.Collisions().Still(), built) << "unchanged static bodies are not built again";
  world.Get<Position>(still)->value.y = -1;
  Frames(1);
  EXPECT_EQ(physics.Collisions().Body(1).pose.position.y, -1) << "a moved static body is built again";

  world.SetSingle(PhysicsStepSettings{.refreshAfterStep = true});
  Frames(1);
  EXPECT_EQ(shown(), PositionOf(crate).x);

  // No frame runs after this. The ray would cross the slab, whose top is now at y = -1, so a miss
  // shows that the collision world is empty at once.
  world.Find<FixedStepGroup>()->SetEnabled(false);
  CollisionHit hit;
  EXPECT_FALSE(physics.Collisions().CastRay({5, 5, 5}, {5, -5, 5}, {}, hit))
      << "without physics steps the collision world is empty";
}

TEST_F(PhysicsStepTest, BodiesAtRestStayInTheWayUntilTheyAreWoken) {
  const Entity box = Solid(Collider::Box({}), {0, 0, 0}), moving = Solid(Collider::Box({}), {5, 0, 0});
  world.Add(moving, Velocity{{1, 0, 0}});
  Solid(Slab(), {0, -20, 0});
  // Two frames let earlier changes reach the collision world before the ray goes straight down
  // from y = 5 to y = -5. The slab at y = -20 is beyond its reach.
  const auto isHit = [&](float x) {
    Frames(2);
    CollisionHit hit;
    return world.Physics().Collisions().CastRay({x, 5, 0}, {x, -5, 0}, {}, hit);
  };
  EXPECT_TRUE(isHit(0) && isHit(5));
  for (const Entity body : {box, moving}) world.Add(body, AtRest());
  EXPECT_TRUE(isHit(0));
  const float place = PositionOf(moving).x;
  Frames(60);
  // The body still has its velocity of 1 per second, so without AtRest it would have moved by a
  // whole unit in 60 frames.
  EXPECT_EQ(PositionOf(moving).x, place);
  EXPECT_TRUE(isHit(place));

  world.Remove<AtRest>(box);
  world.Get<Position>(box)->value = {0, 0, 9};
  EXPECT_FALSE(isHit(0));
  world.Destroy(moving);
  EXPECT_FALSE(isHit(place));
}

TEST_F(PhysicsStepTest, ParentsPlaceTheirChildren) {
  const Entity parent = world.Create(Position{{10, 0, 0}}, Rotation(), WorldMatrix());
  const Entity child = Crate({0, 1, 0}, 5);
  world.Add(child, Parent{parent});
  world.Add(child, WorldMatrix());
  // Column 3 is the translation. The test writes the sum of both positions itself; the body takes
  // its pose from this matrix and not from the local Position.
  world.Get<WorldMatrix>(child)->value.columns[3] = {10, 1, 0, 1};
  Frames(3);
  EXPECT_EQ(world.Physics().Collisions().Body(0).pose.position, Vec3(10, 1, 0));
  EXPECT_EQ(PositionOf(child), Vec3(0, 1, 0));
}

TEST_F(PhysicsStepTest, CuttingAJointLetsGo) {
  const Entity beam = Solid(Slab(), {0, 9, 0});
  const Entity lamp = Crate({0, 4, 0}, 5);
  // The two anchors meet at the start: 4 + 1 = 5 on top of the lamp and 9 - 4 = 5 below the beam.
  // So the joint has nothing to correct, and the lamp should hang still at y = 4.
  const Entity joint = world.Create(
      Joint{
          .bodyA = lamp, .bodyB = beam, .frameA = {{0, 1, 0}, {}}, .frameB = {{0, -4, 0}, {}}, .kind = JointKind::Ball},
      InPhysics());
  Frames(120);
  EXPECT_NEAR(PositionOf(lamp).y, 4, 0.05f);
  world.Destroy(joint);
  Frames(60);
  EXPECT_LT(PositionOf(lamp).y, 1);
}

TEST_F(PhysicsStepTest, ThePastExistsWithItsSettings) {
  const Entity crate = Crate({0, 2, 0}, 5);
  world.Get<Velocity>(crate)->linear = {6, 0, 0};
  Physics& physics = world.Physics();
  Frames(1);
  physics.Store(1);
  EXPECT_FALSE(physics.History().IsReady());
  world.SetSingle(LagCompensation{.client = 8});
  for (uint32_t tick = 2; tick < 12; ++tick) {
    physics.Store(tick);
    Frames(1);
  }
  EXPECT_EQ(physics.History().Size(), 8);
  // Ticks 11 and 6 are five steps apart, and the crate moves 6 / 60 = 0.1 in a step, which makes
  // 0.5.
  const auto x = [&](uint32_t delay) { return physics.History().At(11, delay).Body(0).pose.position.x; };
  EXPECT_NEAR(x(0) - x(5), 0.5f, 0.01f);
}

TEST_F(PhysicsStepTest, StepsAreFixedWhateverTheFrames) {
  class Counter final : public System {
   public:
    std::vector<WorldTime> times;

   private:
    void OnUpdate() override { times.push_back(GetWorld().Time()); }
  };
  Counter& counter = world.Add(std::make_unique<Counter>());
  // The world owns the counter, but its place in the group decides that it runs once per fixed
  // step and not once per frame.
  world.Find<FixedStepGroup>()->Append(counter);
  for (int i = 0; i < 144; ++i) world.Update(1 / 144.0);
  EXPECT_NEAR(static_cast<double>(counter.times.size()), 60, 1);
  counter.times.clear();
  world.Update(0.05);
  ASSERT_EQ(counter.times.size(), 3u);
  // The three steps of this single update each get their own time, so the first and the third are
  // two ticks apart.
  EXPECT_NEAR(counter.times[2].elapsed - counter.times[0].elapsed, 2 * kTick, 1e-6);
  EXPECT_FLOAT_EQ(counter.times[0].delta, 1 / 60.0f);
}

}  // namespace engine
