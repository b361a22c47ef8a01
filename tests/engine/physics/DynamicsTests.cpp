/*
 * Lets bodies fall, rest, ride and hang in the dynamics solver, and checks which stored world the
 * physics history returns for a tick. Stage stands in for the entity world: every tick it puts its
 * actors into the collision world, steps the solver and copies the results back, so the next tick
 * starts from them. The history tests give each stored world a crate at a telling x position and
 * read that position back.
 */
#include <gtest/gtest.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/DynamicsSolver.h"
#include "engine/physics/PhysicsHistory.h"

namespace engine {
namespace {

constexpr float kTick = 1 / 60.0f;

// Simulates bodies without an entity world.
struct Stage {
  struct Actor {
    Collider collider;
    Pose pose;
    Velocity velocity;
    Mass mass;
  };

  std::vector<Actor> moving;
  std::vector<Actor> still;
  std::vector<DynamicsSolver::PlacedJoint> joints;
  CollisionWorld world;
  DynamicsSolver solver;
  std::vector<CollisionEvent> events;

  // Moving bodies are numbered from 0 and still ones from 100, so the tests can name either sort
  // in events and joints as long as there are no more than 100 moving ones.
  static Entity Number(size_t index) {
    Entity entity;
    entity.index = static_cast<uint32_t>(index + 1);
    entity.version = 1;
    return entity;
  }
  size_t AddDynamic(const Collider& collider, const Pose& pose, float mass = 10, const Velocity& velocity = {}) {
    moving.push_back({collider, pose, velocity, Mass::Dynamic(collider.MassProperties(), mass)});
    return moving.size() - 1;
  }
  // Can be called again to go on from where the last call ended. Changes to the joints or the
  // still bodies in between take effect, and the events of all calls add up.
  void Play(int ticks) {
    auto set = std::make_shared<BodySet>();
    set->Begin();
    for (size_t i = 0; i < still.size(); ++i) set->Add(Number(100 + i), still[i].collider, still[i].pose);
    set->Finish();
    world.SetStill(set);
    const std::vector<DynamicsSolver::Handling> handling(moving.size());
    for (int tick = 0; tick < ticks; ++tick) {
      // The moving set is built anew because the solver reports new poses instead of writing them
      // into the actors.
      world.Moving().Begin();
      for (size_t i = 0; i < moving.size(); ++i)
        world.Moving().Add(Number(i), moving[i].collider, moving[i].pose, moving[i].velocity, moving[i].mass);
      world.Moving().Finish();
      solver.Step(world, handling, joints, {0, -9.81f, 0}, 4, kTick);
      // Bodies without an inverse mass, such as platforms, follow their own velocity. They move
      // after the step, so the solver sees them where the tick began.
      for (Actor& actor : moving)
        if (actor.mass.inverseMass == 0) actor.pose = Advance(actor.pose, actor.mass, actor.velocity, kTick);
      for (const auto& moved : solver.Moved()) {
        // The index counts the moving bodies in the order in which they were added, which is the
        // order of the actors.
        moving[static_cast<size_t>(moved.index)].pose = moved.pose;
        moving[static_cast<size_t>(moved.index)].velocity = moved.velocity;
      }
      events.insert(events.end(), solver.Events().begin(), solver.Events().end());
    }
  }
};

// The centre is half a side up, so the pose is at the middle of the bottom face and a crate that
// rests on the floor has y = 0.
Collider Crate() {
  return Collider::Box({.center = {0, 0.3f, 0}, .size = {0.6f, 0.6f, 0.6f}});
}
Collider Floor(PhysicsMaterial material = {}) {
  return Collider::Mesh({{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, {0, 1, 2, 0, 2, 3}, {}, material);
}

}  // namespace

TEST(Bodies, ImpulsesAndTargetsAgreeWithTheMotion) {
  const Collider crate = Crate();
  const Mass mass = Mass::Dynamic(crate.MassProperties(), 10);
  const Pose from{{1, 2, 3}, Quat::Euler(10, 20, 30)};
  const Pose to{{1.5f, 2, 2}, Quat::Euler(40, -20, 0)};
  // The velocity is made for 60 ticks a second, so advancing by 1/60 s must land on the target.
  const Pose reached = Advance(from, mass, VelocityToTarget(mass, from, to, 60), kTick);
  EXPECT_LT(Distance(reached.position, to.position), 1e-4f);
  EXPECT_LT(Angle(reached.rotation, to.rotation), 0.1f);

  Velocity velocity;
  ApplyImpulse(velocity, mass, {}, {0, 0, 20}, {0.3f, 0.3f, 0});
  EXPECT_FLOAT_EQ(velocity.linear.z, 2);
  // The arm of 0.3 m and the impulse of 20 give -6 about y. A cube's inertia is mass times side
  // squared over 6, here 10 * 0.06 = 0.6, which makes -10 rad/s.
  EXPECT_NEAR(velocity.angular.y, -0.3f * 20 / (10 * 0.06f), 1e-3f)
      << "a blow to the right of the centre turns the body to the left";
  // The turn adds 10 * 0.3 = 3 m/s at the struck point to the 2 m/s of the whole body.
  EXPECT_GT(VelocityAt(velocity, mass, {}, {0.3f, 0.3f, 0}).z, 2);
}

TEST(DynamicsSolver, CratesFallAndRestOnMeshes) {
  Stage stage;
  stage.still.push_back({Floor(), {}, {}, {}});
  stage.AddDynamic(Crate(), {{0, 2, 0}, Quat::Euler(0, 30, 0)});
  stage.AddDynamic(Crate(), {{0, 3, 0}, {}});
  // At 100 m/s the sphere covers 1.67 m in a tick, many times its own width. The floor has no
  // thickness, so looking at the ends of ticks alone would miss it.
  stage.AddDynamic(Collider::Sphere({.radius = 0.05f}), {{5, 3, 0}, {}}, 1, {{0, -100, 0}, {}});
  const size_t capsule = stage.AddDynamic(Collider::Capsule({{-0.5f, 0, 0}, {0.5f, 0, 0}, 0.2f}), {{-5, 1, 0}, {}});
  stage.Play(240);
  EXPECT_NEAR(stage.moving[0].pose.position.y, 0, 0.03f);
  // This crate lands on the first one, whose top is 0.6 m above the floor.
  EXPECT_NEAR(stage.moving[1].pose.position.y, 0.6f, 0.05f);
  EXPECT_NEAR(stage.moving[2].pose.position.y, 0.05f, 0.02f) << "a fast sphere doesn't fall through the thin floor";
  EXPECT_NEAR(stage.moving[capsule].pose.position.y, 0.2f, 0.02f);
  EXPECT_LT(Length(stage.moving[0].velocity.linear), 0.05f);
}

TEST(DynamicsSolver, PlatformsCarryAndFiltersSeparate) {
  Stage stage;
  // The platform gets a default mass, so Stage moves it by its velocity. In 120 ticks, or 2 s, it
  // goes 2 m sideways and 1 m up, and the crate on it must do the same.
  stage.moving.push_back({Collider::Box({.size = {4, 1, 4}}), {{0, -0.5f, 0}, {}}, {{1, 0.5f, 0}, {}}, {}});
  stage.AddDynamic(Crate(), {{0, 0.01f, 0}, {}});
  Collider ghost = Crate();
  // The platform gets bits that share nothing with these, while the first crate keeps the default
  // filter. Falling freely for 2 s takes the ghost almost 20 m down.
  ghost.SetFilter({2, 2});
  stage.moving[0].collider.SetFilter({1, 1});
  stage.AddDynamic(ghost, {{1, 0.01f, 1}, {}});
  stage.Play(120);
  EXPECT_NEAR(stage.moving[1].pose.position.x, 2, 0.2f);
  EXPECT_NEAR(stage.moving[1].pose.position.y, 1, 0.05f);
  EXPECT_LT(stage.moving[2].pose.position.y, -10) << "the crate's filter lets it fall through the platform";
}

TEST(DynamicsSolver, MaterialsDecideOnCollisionEvents) {
  for (const auto response : {CollisionResponse::Collide, CollisionResponse::CollideAndRaiseEvents,
                              CollisionResponse::Trigger, CollisionResponse::None}) {
    Stage stage;
    PhysicsMaterial material;
    material.response = response;
    stage.still.push_back({Floor(material), {}, {}, {}});
    stage.AddDynamic(Crate(), {{0, 0.2f, 0}, {}});
    stage.Play(60);
    const bool stops = response == CollisionResponse::Collide || response == CollisionResponse::CollideAndRaiseEvents;
    EXPECT_EQ(stage.moving[0].pose.position.y > -0.1f, stops);
    const bool raises = response == CollisionResponse::CollideAndRaiseEvents || response == CollisionResponse::Trigger;
    ASSERT_EQ(!stage.events.empty(), raises) << static_cast<int>(response);
    // The silent responses leave the list empty, so there is no first event to read.
    if (!raises) continue;
    const CollisionEvent& event = stage.events[0];
    EXPECT_EQ(event.entityA, Stage::Number(0));
    EXPECT_EQ(event.entityB, Stage::Number(100));
    // The normal points from the second body to the first, here from the floor up to the crate.
    EXPECT_GT(event.normal.y, 0.9f);
    // A trigger reports the touch without stopping the crate, so its event carries no impulse.
    EXPECT_EQ(event.impulse > 0, stops);
  }
}

TEST(DynamicsSolver, JointsHoldUntilTheyAreCut) {
  // A lamp hangs 1 m to the right of its pole. When it falls, it turns by a negative angle about z, the x axis of the
  // joint.
  struct Case {
    JointKind kind;
    float minTwist, maxTwist;
    float hangs;  // angle at which the lamp comes to rest, in degrees below the level
  };
  // The lamp falls in the negative direction, so minTwist is what stops it: -20 holds it at 20
  // degrees below the level and -50 at 50. Swapping the limits shows that the sign isn't mixed up.
  // Without a limit in the way, it swings down to 90.
  const Case cases[] = {{JointKind::Fixed, -180, 180, 0},    {JointKind::Ball, -180, 180, 90},
                        {JointKind::Hinge, -180, 180, 90},   {JointKind::Hinge, -20, 50, 20},
                        {JointKind::ConeTwist, -20, 50, 20}, {JointKind::ConeTwist, -50, 20, 50}};
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << "joint kind " << static_cast<int>(c.kind) << " from " << c.minTwist);
    Stage stage;
    stage.still.push_back({Collider::Box({.size = {0.2f, 0.2f, 0.2f}}), {{0, 5, 0}, {}}, {}, {}});
    stage.AddDynamic(Collider::Sphere({.radius = 0.2f}), {{1, 5, 0}, {}});
    const Quat axis = Quat::Euler(0, -90, 0);
    // The lamp's centre is 1 m to the right, so a frame at -1 in its space meets the pole's
    // centre. Both frames turn the same way, which makes the starting pose the one with no twist.
    const Joint joint{.bodyA = Stage::Number(0),
                      .bodyB = Stage::Number(100),
                      .frameA = {{-1, 0, 0}, axis},
                      .frameB = {{0, 0, 0}, axis},
                      .kind = c.kind,
                      .minTwist = c.minTwist,
                      .maxTwist = c.maxTwist,
                      .swingY = 5,
                      .swingZ = 5};
    stage.joints.push_back({Stage::Number(50), joint});
    float lowest = 5;
    for (int i = 0; i < 100; ++i) {
      stage.Play(6);
      lowest = std::min(lowest, stage.moving[0].pose.position.y);
      // The joint's point on the lamp must stay at the pole during the whole swing, so this is
      // checked every 6 ticks.
      ASSERT_NEAR(Distance(TransformPoint(stage.moving[0].pose, {-1, 0, 0}), {0, 5, 0}), 0, 0.1f);
    }
    // With an arm of 1 m, the drop is the sine of the angle: 0.34 m gives about 20 degrees. A
    // joint that stretches a little could drop the lamp by more than 1 m, for which asin would
    // give NAN, hence the cap.
    EXPECT_NEAR(std::asin(std::min(5 - lowest, 1.0f)) * 57.29578f, c.hangs, 10);
    stage.joints.clear();
    stage.Play(120);
    EXPECT_LT(stage.moving[0].pose.position.y, -5);
  }
}

TEST(PhysicsHistory, KeepsTheNewestTicks) {
  CollisionWorld world;
  const auto show = [&](float x) {
    world.Moving().Begin();
    world.Moving().Add({}, Crate(), {{x, 0, 0}, {}});
    world.Moving().Finish();
  };
  PhysicsHistory history(16);
  EXPECT_ANY_THROW(history.At(1));
  history.Store(0, world);
  // Tick 0 counts as no tick, so storing it doesn't make the history ready.
  EXPECT_FALSE(history.IsReady());
  const auto shown = [&](uint32_t tick, uint32_t delay = 0) { return history.At(tick, delay).Body(0).pose.position.x; };

  show(100);
  history.Store(100, world);
  EXPECT_EQ(shown(90), 100) << "the first stored tick fills the whole history";
  show(103);
  history.Store(103, world);
  EXPECT_EQ(shown(100), 100);
  // Ticks 101 and 102 were skipped, so they get the world that was stored after them.
  for (uint32_t tick = 101; tick <= 103; ++tick) EXPECT_EQ(shown(tick), 103);
  EXPECT_EQ(shown(200), 103) << "later ticks get the newest stored world";
  show(0);
  history.Store(103, world);
  history.Store(99, world);
  EXPECT_EQ(shown(103), 103) << "only ticks above the newest are stored";

  show(150);
  history.Store(150, world);
  // The gap from 103 to 150 is longer than the 16 places, so the new world fills every one of
  // them.
  for (uint32_t tick = 135; tick <= 150; ++tick) EXPECT_EQ(shown(tick), 150);
  show(151);
  history.Store(151, world);
  show(166);
  history.Store(152, world);
  // The delay is taken off before the tick is limited to the stored range: 166 - 15 = 151.
  // Limiting to 152 first would lead to 137 and the world of 150.
  EXPECT_EQ(shown(166, 15), 151);
  // A history of 16 ticks has a longest delay of 15, so 20 gives the same tick as above.
  EXPECT_EQ(shown(166, 20), 151) << "a delay above the longest counts as the longest";
  EXPECT_EQ(shown(119), 150) << "ticks before the history get the oldest stored world";

  PhysicsHistory wrapping(16);
  show(1);
  wrapping.Store(UINT32_MAX - 1, world);
  show(2);
  wrapping.Store(2, world);
  // Tick 2 comes four ticks after UINT32_MAX - 1 because the count wraps. A plain comparison of
  // the numbers would take it for an old tick and ignore it.
  EXPECT_EQ(wrapping.LastTick(), 2u);
}

TEST(PhysicsHistory, SizeFollowsTheSettings) {
  // The flag picks the server's setting when true and the client's otherwise. Zero means the full
  // 64 on the server but 1 on the client, and other values are kept within 1 to 64.
  EXPECT_EQ(PhysicsHistory::SizeFor({.server = 0, .client = 16}, true), 64);
  EXPECT_EQ(PhysicsHistory::SizeFor({.server = 16, .client = 0}, false), 1);
  EXPECT_EQ(PhysicsHistory::SizeFor({.server = 70}, true), 64);
  EXPECT_EQ(PhysicsHistory::SizeFor({.client = -3}, false), 1);
  // The constructor doesn't limit its size as SizeFor does, it throws.
  EXPECT_ANY_THROW(PhysicsHistory(65));
}

// A shot is judged by the world that its shooter saw.
TEST(PhysicsHistory, ShotsHitWhereTheTargetWas) {
  CollisionWorld world;
  PhysicsHistory history(16);
  for (uint32_t tick = 1; tick <= 40; ++tick) {
    world.Moving().Begin();
    world.Moving().Add({}, Crate(), {{static_cast<float>(tick) * 0.1f, 0, 0}, {}});
    world.Moving().Finish();
    history.Store(tick, world);
  }
  CollisionHit hit;
  ASSERT_TRUE(history.At(40, 8).CastRay({-10, 0.3f, 0}, {10, 0.3f, 0}, {}, hit));
  // Tick 40 less a delay of 8 is tick 32, when the crate was at 3.2 m with its near face at 2.9 m.
  // The same world object is refilled every tick, so the history must keep the earlier bodies for
  // itself.
  EXPECT_NEAR(hit.position.x, 4 - 0.8f - 0.3f, 1e-4f);
}

}  // namespace engine
