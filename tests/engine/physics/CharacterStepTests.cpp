/*
 * Drives the character's support check and its movement through small worlds and compares the
 * pose, velocity and impulses that come out. A Scene gathers still and moving bodies, Done
 * finishes both sets and hands out the world, and In adds the tick length and the skin width. Move
 * changes the pose and the velocity in place, so the loops carry the pose from tick to tick and
 * set the wanted velocity anew before each call.
 */
#include <random>

#include <gtest/gtest.h>

#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CharacterStep.h"

namespace engine {
namespace {

constexpr float kTick = 1 / 60.0f;
constexpr float kSkin = 0.02f;

// The lower sphere's centre lies 0.3 m up and the radius is 0.3 m, so the pose's position is at
// the feet and the top is at 1.5 + 0.3 = 1.8 m.
Collider Body() {
  return Collider::Capsule({{0, 0.3f, 0}, {0, 1.5f, 0}, 0.3f});
}

Entity Numbered(uint32_t index) {
  Entity entity;
  entity.index = index;
  entity.version = 1;
  return entity;
}

// The constructor opens both body sets, so bodies can be added at once, and they must be added
// before Done closes the sets. Still bodies share one entity and moving bodies another, which is
// enough to tell the two sorts apart in a result.
struct Scene {
  CollisionWorld world;
  std::shared_ptr<BodySet> still = std::make_shared<BodySet>();

  Scene() {
    still->Begin();
    world.Moving().Begin();
  }
  Scene& Still(const Collider& collider, const Pose& pose) {
    still->Add(Numbered(1), collider, pose);
    return *this;
  }
  Scene& Moving(const Collider& collider, const Pose& pose, const Velocity& velocity, const Mass& mass = {}) {
    world.Moving().Add(Numbered(2), collider, pose, velocity, mass);
    return *this;
  }
  // A flat ground of many triangles, 20 m wide.
  Scene& Ground() {
    std::vector<Vec3> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t z = 0; z <= 40; ++z)
      for (uint32_t x = 0; x <= 40; ++x)
        vertices.push_back({static_cast<float>(x) / 2 - 10, 0, static_cast<float>(z) / 2 - 10});
    for (uint32_t z = 0; z < 40; ++z) {
      for (uint32_t x = 0; x < 40; ++x) {
        // Rows hold 41 vertices, so a + 1 is the next vertex along x and a + 41 the next along z.
        // For x = 2 and z = 1, a is 43 and the triangles are 43, 84, 44 and 44, 84, 85. Both wind
        // the same way round.
        const uint32_t a = z * 41 + x;
        for (const uint32_t corner : {a, a + 41, a + 1, a + 1, a + 41, a + 42}) indices.push_back(corner);
      }
    }
    return Still(Collider::Mesh(vertices, indices), {});
  }
  // Returns a reference to the scene's own world, so the scene must outlive whatever uses it.
  const CollisionWorld& Done() {
    still->Finish();
    world.Moving().Finish();
    world.SetStill(still);
    return world;
  }
};

CharacterStep::Input In(const CollisionWorld& world) {
  return {.world = world, .seconds = kTick, .skinWidth = kSkin};
}

}  // namespace

TEST(CharacterStep, GroundSupportsUpToTheSlope) {
  const std::pair<float, GroundSupport> slopes[] = {
      {0, GroundSupport::Supported}, {30, GroundSupport::Supported}, {60, GroundSupport::Sliding}};
  for (const auto& [degrees, expected] : slopes) {
    Scene scene;
    scene.Still(Collider::Box({.size = {20, 2, 20}}), {{}, Quat::Euler(0, 0, degrees)});
    const Quat slope = Quat::Euler(0, 0, degrees);
    // The lower half sphere of the character touches the slope.
    const Vec3 feet = UpOf(slope) * (1 + 0.3f + kSkin) - Vec3::Up() * 0.3f;
    const CharacterSupport support = CharacterStep::CheckSupport(Body(), In(scene.Done()), {feet, {}});
    EXPECT_EQ(support.state, expected) << degrees;
    EXPECT_LT(Distance(support.normal, UpOf(slope)), 1e-3f) << degrees;
  }
  Scene wall;
  // The wall's face is at 0.82 - 0.5 = 0.32 m, exactly one skin from the capsule's side. Contact
  // with something upright must not count as ground.
  wall.Still(Collider::Box({.size = {1, 9, 9}}), {{0.8f + kSkin, 0, 0}, {}});
  EXPECT_EQ(CharacterStep::CheckSupport(Body(), In(wall.Done()), {}).state, GroundSupport::Unsupported);
}

// The character touches the end of a sloping rail from all sides, and passes it in all directions.
TEST(CharacterStep, SlidesPastObstacles) {
  Scene scene;
  scene.Still(Collider::Box({.size = {20, 1, 20}}), {{0, -0.5f, 0}, {}});
  const Quat slope = Quat::Euler(-28, 0, 0);
  // The box's centre lies half its length along its own forward direction, which leaves one end at
  // the height of 0.85 m above the origin.
  scene.Still(Collider::Box({.size = {0.06f, 0.08f, 8}}), {Vec3{0, 0.85f, 0} + ForwardOf(slope) * 4, slope});
  const CollisionWorld& world = scene.Done();
  for (int place = 0; place < 36; ++place) {
    for (int direction = 0; direction < 36; ++direction) {
      // From 0.34 m, the radius leaves 0.04 m to the middle of the rail's end. The rail is 0.03 m
      // wide to either side, so from some places the gap is just 0.01 m, less than the skin.
      const Vec3 feet = ForwardOf(Quat::Euler(0, static_cast<float>(place) * 10, 0)) * -0.34f + Vec3{0, kSkin, 0};
      Pose pose{feet, {}};
      Vec3 velocity = ForwardOf(Quat::Euler(0, static_cast<float>(direction) * 10, 0)) * 2;
      std::vector<CharacterImpulse> impulses;
      CharacterStep::Move(In(world), 80, false, Body(), pose, velocity, impulses);
      // Move has changed the velocity by now, so the bound follows the speed that is left. At the
      // full 2 m/s a tick covers 0.033 m, and at least 0.008 m of it is required.
      EXPECT_GT(Distance(pose.position, feet), Length(velocity) * kTick * 0.3f - 0.002f) << place << ' ' << direction;
    }
  }
}

TEST(CharacterStep, RidesDownOnAPlatform) {
  const Velocity sinking{{0, -2, 0}, {}};
  Pose platform{{0, -0.5f, 0}, {}};
  Pose pose{{0, kSkin, 0}, {}};
  for (int tick = 0; tick < 60; ++tick) {
    // The platform sinks before the check, so the feet are 0.02 + 0.033 = 0.053 m above it. The
    // check must still find support across that gap, and Move then closes it to one skin again.
    platform = Advance(platform, {}, sinking, kTick);
    Scene scene;
    const auto input = In(scene.Moving(Collider::Box({.size = {4, 1, 4}}), platform, sinking).Done());
    const CharacterSupport support = CharacterStep::CheckSupport(Body(), input, pose);
    ASSERT_EQ(support.state, GroundSupport::Supported) << tick;
    EXPECT_EQ(support.velocity, sinking.linear);
    // The character rides because it takes over the velocity of what it stands on.
    Vec3 velocity = support.velocity;
    std::vector<CharacterImpulse> impulses;
    CharacterStep::Move(input, 80, true, Body(), pose, velocity, impulses);
    EXPECT_EQ(velocity, sinking.linear);
    EXPECT_TRUE(impulses.empty()) << "only dynamic bodies are pushed, no platforms";
  }
  EXPECT_NEAR(pose.position.y, -2 + kSkin, 0.001f);
}

TEST(CharacterStep, SlidesAlongAWallAndKeepsTheGap) {
  Scene scene;
  scene.Ground().Still(Collider::Box({.size = {1, 6, 40}}), {{3, 0, 0}, {}});
  const auto input = In(scene.Done());
  Pose pose{{0, kSkin, -9}, {}};
  std::vector<CharacterImpulse> impulses;
  float nearest = 1;
  for (int tick = 0; tick < 200; ++tick) {
    // The speed of 5 m/s is split evenly, 3.5355 m/s towards the wall and the same along it.
    // Sliding must remove the first part and keep the second whole.
    Vec3 velocity = Vec3{1, 0, 1} * (5 / std::sqrt(2.0f));
    CharacterStep::Move(input, 80, true, Body(), pose, velocity, impulses);
    CollisionHit hit;
    // For a distance query, the fraction is a distance in metres. The ground counts here as well
    // as the wall.
    if (input.world.Distance(Body(), pose, 1, hit)) nearest = std::min(nearest, hit.fraction);
    // The wall's face is at 2.5 m, so the character has 2.18 m to go. At 3.5355 m/s that takes
    // about 37 ticks, and after 60 it surely slides.
    if (tick > 60) {
      ASSERT_NEAR(Length(velocity), 3.5355f, 0.01f) << tick;
    }
  }
  EXPECT_GT(nearest, kSkin - 0.0006f);
  EXPECT_NEAR(pose.position.x, 2.5f - 0.3f - kSkin, 0.001f);
  EXPECT_NEAR(pose.position.y, kSkin, 0.001f) << "the seams of the ground don't lift the character";
  EXPECT_NEAR(pose.position.z, -9 + 200 * kTick * 3.5355f, 0.01f);
}

TEST(CharacterStep, CornersAndSteepSlopesStopTheCharacter) {
  Scene corner;
  corner.Still(Collider::Box({.size = {1, 6, 9}}), {{1, 0, 0}, {}})
      .Still(Collider::Box({.size = {9, 6, 1}}), {{0, 0, 1}, {}});
  Pose pose;
  std::vector<CharacterImpulse> impulses;
  Vec3 velocity;
  for (int tick = 0; tick < 30; ++tick) {
    velocity = {4, 0, 3};
    CharacterStep::Move(In(corner.Done()), 80, true, Body(), pose, velocity, impulses);
  }
  EXPECT_LT(Length(velocity), 0.01f);
  // Both faces are 0.5 m from the origin. Less the radius of 0.3 m and the skin, 0.18 m is left on
  // either axis.
  EXPECT_LT(Distance(pose.position, {0.2f - kSkin, 0, 0.2f - kSkin}), 0.002f);

  Scene steep;
  steep.Ground().Still(Collider::Box({.size = {20, 2, 20}}), {{5, 0, 0}, Quat::Euler(0, 0, 60)});
  const auto input = In(steep.Done());
  pose = {{0, kSkin, 0}, {}};
  for (int tick = 0; tick < 120; ++tick) {
    // The wanted velocity is level and points into the slope, so a gain in height could come only
    // from climbing it.
    velocity = {5, 0, 0};
    CharacterStep::Move(input, 80, true, Body(), pose, velocity, impulses);
  }
  EXPECT_NEAR(pose.position.y, kSkin, 0.01f) << "a steep slope stops a character like a wall";
}

TEST(CharacterStep, LeavesOverlapsAndPushesCrates) {
  Scene scene;
  const Collider crate = Collider::Box({.size = {1, 1, 1}});
  const Mass mass = Mass::Dynamic(crate.MassProperties(), 20);
  scene.Moving(crate, {{1, 0.9f, 0}, {}}, {}, mass);
  const auto input = In(scene.Done());
  Pose pose;
  Vec3 velocity{5, 0, 0};
  std::vector<CharacterImpulse> impulses;
  // The crate's face is 0.2 m from the capsule and a tick covers 0.083 m, so the touch comes in
  // the third tick. Stopping at the first impulse keeps the list at one entry, on which the checks
  // below depend.
  for (int tick = 0; tick < 10 && impulses.empty(); ++tick) {
    velocity = {5, 0, 0};
    CharacterStep::Move(input, 80, true, Body(), pose, velocity, impulses);
  }
  ASSERT_EQ(impulses.size(), 1u);
  EXPECT_EQ(impulses[0].entity, Numbered(2));
  // Masses of 80 and 20 kg act together like 16 kg, so taking away 5 m/s needs an impulse of 80.
  // The factor and the tolerance accept 64 to 80.
  EXPECT_NEAR(impulses[0].impulse.x, 5 / (1 / 80.0f + 1 / 20.0f) * 0.9f, 8)
      << "the impulse is smaller where it also turns the crate";

  // A character that overlaps the crate gets out of it step by step, even at rest.
  Pose inside{{0.4f, 0, 0}, {}};
  // The capsule reaches 0.7 m and the crate begins at 0.5 m, an overlap of 0.2 m. With no
  // velocity, the motion can come only from resolving it, and it must not go deeper in any tick.
  float before = inside.position.x;
  for (int tick = 0; tick < 20; ++tick) {
    velocity = {};
    CharacterStep::Move(input, 80, false, Body(), inside, velocity, impulses);
    EXPECT_LE(inside.position.x, before);
    before = inside.position.x;
  }
  EXPECT_NEAR(inside.position.x, 0.2f - kSkin, 0.001f);
  // The list still holds the first impulse, so a size of one means that getting out pushed
  // nothing.
  EXPECT_EQ(impulses.size(), 1u);
}

// A character that runs and falls over rough ground with tilted blocks stays above the ground and keeps the gap.
TEST(CharacterStep, NeverFallsThroughRoughGround) {
  // A fixed seed repeats the same ground and characters, so the character and tick in a failure
  // message can be found again.
  std::mt19937 random(3);
  std::uniform_real_distribution<float> unit(0, 1);
  constexpr uint32_t kSide = 40;
  std::vector<Vec3> vertices;
  std::vector<uint32_t> indices;
  for (uint32_t z = 0; z <= kSide; ++z)
    for (uint32_t x = 0; x <= kSide; ++x)
      vertices.push_back({static_cast<float>(x) * 1.5f, unit(random), static_cast<float>(z) * 1.5f});
  for (uint32_t z = 0; z < kSide; ++z) {
    for (uint32_t x = 0; x < kSide; ++x) {
      const uint32_t a = z * (kSide + 1) + x;
      for (const uint32_t corner : {a, a + kSide + 1, a + 1, a + 1, a + kSide + 1, a + kSide + 2})
        indices.push_back(corner);
    }
  }
  Scene scene;
  scene.Still(Collider::Mesh(vertices, indices), {});
  // The blocks are spread over the same 60 m square as the mesh, with their centres between 0 and
  // 1 m high, so many of them stick out of the ground at odd angles.
  for (int i = 0; i < 60; ++i)
    scene.Still(Collider::Box({.size = {1, 2, 2}}),
                {{60 * unit(random), unit(random), 60 * unit(random)}, Quat::Euler(30 * unit(random), i * 7.0f, 0)});
  const auto input = In(scene.Done());

  std::vector<CharacterImpulse> impulses;
  for (int character = 0; character < 40; ++character) {
    // Starts lie 20 to 40 m along both axes. Running at 5 m/s for 200 ticks covers less than 17 m,
    // so the way ends before the edge of the ground at 0 or 60 m.
    Pose pose{{20 + 20 * unit(random), 4, 20 + 20 * unit(random)}, {}};
    const Vec3 way = Rotate(Quat::Euler(0, 360 * unit(random), 0), {0, 0, 5});
    float fall = 0;
    for (int tick = 0; tick < 200; ++tick) {
      const bool stands = CharacterStep::CheckSupport(Body(), input, pose).state == GroundSupport::Supported;
      // On support, a small downward speed keeps the character pressed to the ground as it runs
      // downhill. Without it, gravity adds up by 0.16 m/s a tick until the next landing.
      fall = stands ? -0.5f : fall - 9.81f * kTick;
      Vec3 velocity = way + Vec3{0, fall, 0};
      CharacterStep::Move(input, 80, true, Body(), pose, velocity, impulses);
      CollisionHit hit;
      if (input.world.Distance(Body(), pose, 0.1f, hit)) {
        ASSERT_GT(hit.fraction, kSkin - 0.0025f) << "character " << character << " at tick " << tick;
      }
      // No vertex of the ground is below 0, so a lower position means that the character went
      // through it.
      ASSERT_GT(pose.position.y, -0.1f) << "character " << character << " at tick " << tick;
    }
  }
}

}  // namespace engine
