/*
 * Checks which enemy the aim assist picks and how it changes the player's look input. The fixture
 * builds a small world with physics, a player at the origin who faces along z, and characters
 * placed by angle and distance. Find steps the world before it asks the controller for a target,
 * so what was added or destroyed just before counts in the answer. The second test feeds the
 * changed input back into the view angles, so each step starts from the view that the last one
 * left.
 */
#include <gtest/gtest.h>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/control/AimAssist.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/CharacterState.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;

// A player with a camera 1.5 m above the ground and 1.2 m behind the eyes, and other characters around.
class AimAssistTest : public testing::Test {
 protected:
  // This body runs after the member initializers, so assist already exists when the settings are
  // filled in. The tests rely on the controller seeing them at the time of a call.
  AimAssistTest() {
    constants.AimAssistSettings.Settings = {{.SettingType = 1,
                                             .DetectionType = items::AimAssistType::Cone,
                                             .TurnSpeed = 30,
                                             .MaxDistance = 40,
                                             .MinInputValueToStopAimAssist = 0.2f,
                                             .ConeAngle = 10},
                                            {.SettingType = 2,
                                             .DetectionType = items::AimAssistType::Cylinder,
                                             .TurnSpeed = 30,
                                             .MaxDistance = 40,
                                             .CylinderRadius = 1}};
  }
  ~AimAssistTest() override { world.Dispose(); }

  // Adds a character in that direction, in degrees from straight ahead.
  Entity AddOther(float yaw, float distance) {
    const Vec3 position = Rotate(engine::Quat::Euler(0, yaw, 0), {0, 0, distance});
    const Entity other = world.Create(CharacterState(), engine::Position{position}, engine::Rotation());
    const Entity chest = AddHitCollider(
        world, other, engine::Collider::Box({.center = {0, 1.2f, 0}, .size = {0.4f, 0.4f, 0.3f}}, kHitBoxes));
    world.Add(chest, BodyPartLink{0});
    return other;
  }
  Entity Find(int32_t aimAssistType = 1) {
    world.Update(0.1);
    return assist.FindNearestEnemy(self, {{0, 1.5f, 0}, {}}, aimAssistType).Entity;
  }

  static engine::SystemRegistry Systems() {
    engine::SystemRegistry systems;
    systems.Add<engine::FixedStepGroup>();
    engine::RegisterPhysicsSystems(systems);
    return systems;
  }
  engine::World& world = engine::Worlds::Create("Aim", engine::WorldKind::Plain, Systems());
  items::GameplayConstantsData constants;
  AimAssistController assist{constants, world};
  Entity self = world.Create(CharacterState(), engine::Position(), engine::Rotation(),
                             AimingState{.EyePosition = {0, 1.5f, 1.2f}, .BarrelPoint = {0, 1.4f, 1.5f}});
};

TEST_F(AimAssistTest, ChoosesTheVisibleTargetNearestToTheMiddle) {
  EXPECT_FALSE(Find());
  AddOther(15, 10);
  EXPECT_FALSE(Find()) << "the target is too far aside";
  // The eyes are 1.2 m ahead of the camera, so a target at 2 m is only 0.8 m from the eyes and is
  // passed over.
  const Entity near = AddOther(0, 2);
  EXPECT_FALSE(Find()) << "the target is nearer to the player's eyes than the camera";
  world.Destroy(near);
  // Six degrees lie within the ConeAngle of 10, which is therefore counted from the middle to one
  // side. At 20 m they put the target 2.1 m aside, outside the cylinder's radius of 1.
  const Entity right = AddOther(6, 20);
  EXPECT_EQ(Find(), right);
  EXPECT_FALSE(Find(2)) << "the target is 2 m aside";
  EXPECT_FALSE(Find(3)) << "type 3 is unknown";
  const Entity left = AddOther(-3, 15);
  EXPECT_EQ(Find(), left);
  EXPECT_EQ(Find(2), left);
  // The wall covers x from -1 to 0 at z = 10. The line to the left target crosses there at about
  // -0.5, the line to the right one at about 1.05, so one is blocked.
  const Entity wall = world.Create(engine::Position{{-0.5f, 1, 10}}, engine::InPhysics(),
                                   engine::Collider::Box({.size = {1, 4, 0.2f}}, {.belongsTo = 1}));
  EXPECT_EQ(Find(), right) << "a wall hides the left target";
  world.Destroy(wall);
  world.Add(left, IsDeadState());
  EXPECT_EQ(Find(), right);
  world.Get<AimingState>(self)->OffsetPitch = -1;
  EXPECT_FALSE(Find()) << "the player has to control the recoil alone";
}

TEST_F(AimAssistTest, TurnsTheViewOntoTheTargetUnlessThePlayerSteers) {
  AddOther(7, 12);
  world.Update(0.1);
  float yaw = 0, pitch = 0;
  // ApplyAssistInput changes look in place, and the result is added to the view. Pitch counts
  // downwards while look.y counts upwards, hence the minus.
  const auto play = [&](engine::Vec2 look) {
    assist.ApplyAssistInput(look, self, {{0, 1.5f, 0}, engine::Quat::Euler(pitch, yaw, 0)}, 0.02f, 1);
    yaw += look.x;
    pitch -= look.y;
  };
  play({-0.2f, 0.1f});
  EXPECT_FLOAT_EQ(yaw, -0.2f);
  // This input is about 0.18 long, below the limit of 0.2, so the assist takes over. The input
  // before it, at 0.22, passed through unchanged.
  for (int i = 0; i < 40; ++i) play({0.15f, 0.1f});
  EXPECT_NEAR(yaw, 7, 0.7f);
  EXPECT_NEAR(pitch, 1.4f, 0.7f) << "the target's chest is below the player's eyes";
  const float settled = yaw;
  play({0.15f, 0});
  EXPECT_EQ(yaw, settled);
}

}  // namespace
}  // namespace battle
