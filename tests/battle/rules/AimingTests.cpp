/*
 * Checks the chain from a table of weapon hold points, through the calculated muzzle, sight and
 * aim points, to the cameras and visible arms that have to agree with them. The first tests use
 * plain data with heights and distances that can be worked out by hand, and one compares the
 * packaged table with the animated figure. The camera tests share a fixture whose world has no
 * registered systems, so a test updates each system itself, in the order it needs. The last test
 * checks which parts of a figure are shown in each control mode.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/CharacterCameraSyncSystem.h"
#include "battle/rules/character/CharacterFirstPersonVisual.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/character/CharacterWeaponAttachPoints.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CameraControls.h"
#include "battle/stage/camera/CharacterCameraController.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "engine/anim/Animator.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/Register.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

using engine::Vec3;

namespace {

// Compares within 1 mm, because the rotations leave rounding errors. A failure prints the point
// that was calculated.
void ExpectNear(Vec3 point, Vec3 expected, const char* what) {
  EXPECT_LT(engine::Distance(point, expected), 0.001f) << what << ": " << point.ToString();
}

// Rifles (type 1) rise by 1 m while the aim goes from 0 to 60 degrees down, and by another metre when the figure runs.
CharacterWeaponAttachPointsBlobAsset MakeTable() {
  CharacterWeaponAttachPointsAsset asset;
  // The reference stays valid during the push_back below, since the default entry is a member of
  // the asset and not an element of the list.
  auto& rifle = asset.DefaultWeaponAnimatedAttachPoint;
  rifle.HandleType = 1;
  rifle.StandWalking.Points = {{0, {0, 1, 0}}, {60, {0, 2, 0}}};
  rifle.StandRunning.Points = {{0, {0, 2, 0}}, {60, {0, 3, 0}}};
  // A single sample can't tell how the hold changes with pitch. The lookup reports this through
  // RequireManualPitchRotation, and the caller has to turn the point itself.
  rifle.StandAiming.Points = {{0, {0, 1.5f, 0.5f}}};
  rifle.FirstPersonAimDownSight.Points = {{0, {0, 1.5f, 0.3f}}};
  asset.WeaponAnimatedAttachPoints.push_back({.HandleType = 2});
  asset.WeaponAnimatedAttachPoints.back().StandWalking.Points = {{0, {0, 7, 0}}};
  asset.WeaponAnimatedAttachPoints.back().StandRunning.Points = {{0, {0, 8, 0}}};
  return CharacterWeaponAttachPointsBlobAsset(asset);
}

}  // namespace

TEST(WeaponAttachPoints, FollowPoseSpeedAndPitch) {
  const CharacterWeaponAttachPointsBlobAsset table = MakeTable();
  using enum ControlModeType;
  // Half way down at half speed, the walking samples give 1.5 and the running samples 2.5, so the
  // blend is 2. Pitches outside the samples take the nearest one: -40 gives the running height at
  // 0, and 80 the walking height at 60. Handle 77 isn't in the list and falls back to the default
  // entry. For handle 2 the running sample, 8, is expected even at speed 0, and a pose without
  // samples gives a zero point.
  const struct {
    const char* what;
    int32_t handle;
    ControlModeType mode;
    float speed, pitch, height;
    bool needsPitch;
  } cases[] = {{"stands", 1, ThirdPerson, 0, 0, 1, false},
               {"half way down, at half speed", 1, ThirdPerson, 0.5f, 30, 2, false},
               {"above the first sample", 1, Sprint, 1, -40, 2, false},
               {"below the last sample", 1, ThirdPerson, 0, 80, 2, false},
               {"aims with a single sample", 1, ThirdPersonAimDownSight, 1, 30, 1.5f, true},
               {"an unknown weapon", 77, ThirdPerson, 0, 0, 1, false},
               {"a weapon with single samples", 2, ThirdPerson, 0, 0, 8, true},
               {"a pose without samples", 2, AimDownSight, 0, 0, 0, true}};
  for (const auto& c : cases) {
    const auto point = table.GetWeaponAttachPoint(c.handle, LocomotionPose::Stand, c.mode, c.speed, c.pitch);
    EXPECT_FLOAT_EQ(point.Pose.position.y, c.height) << c.what;
    EXPECT_EQ(point.RequireManualPitchRotation, c.needsPitch) << c.what;
  }
}

TEST(AimingGeometry, TheMuzzleIsWhereTheWeaponIsHeld) {
  const CharacterWeaponAttachPointsBlobAsset table = MakeTable();
  CharacterSettings settings;
  settings.Value.StandPose.EyeHeight = 1.6f;
  settings.Value.CrouchPose.EyeHeight = 1;
  // The weapon's points are relative to the hand, with z along the barrel. Yaw 90 turns z into
  // world x, so a forward offset shows up in the x of the expected points.
  AimingSituation situation{
      .Settings = settings,
      .AttachPoints = &table,
      .ControlMode = ControlModeType::ThirdPerson,
      .Position = {10, 0, 0},
      .Weapon = {.HandleAnimationType = 1, .BarrelShootPoint = {0, 0.1f, 0.6f}, .SightPoint = {0, 0.2f, -0.1f}}};
  AimingState state{.Yaw = 90, .Pitch = 30};
  using namespace CharacterAimingStateUtils;
  // Pitch 30 is half way between the samples, so the hand is at 1.5. The table has already
  // accounted for the pitch, so the barrel offset is turned by yaw alone: 0.6 forward and 0.1 up
  // give {10.6, 1.6, 0}. The spawn point keeps that height but drops the 0.6 forward.
  CalculateAimingState(state, situation);
  ExpectNear(state.HandlePoint, {10, 1.5f, 0}, "the table knows the pitch");
  ExpectNear(state.BarrelPoint, {10.6f, 1.6f, 0}, "in front of the figure, which looks to the right");
  ExpectNear(state.ProjectileSpawnPoint, {10, 1.6f, 0}, "not in front of the hand");

  situation.ControlMode = ControlModeType::ThirdPersonAimDownSight;
  // The aiming pose has one sample, 0.1 below the eyes and 0.5 ahead of them. Looking straight
  // down turns ahead into down and below into behind, so the hand ends at 1.6 - 0.5 = 1.1 high and
  // 0.1 behind the figure.
  state.Pitch = 90;
  CalculateAimingState(state, situation);
  ExpectNear(state.HandlePoint, {9.9f, 1.1f, 0}, "turned about the eyes");

  // The camera is at the sight, and looks along the weapon. Crouching keeps the weapon as near to the eyes.
  situation.ControlMode = ControlModeType::AimDownSight;
  // The table's point is for a standing figure with eyes at 1.6. Crouching lowers the eyes by 0.6,
  // and the hand goes with them from 1.5 to 0.9. The sight is 0.2 above and 0.1 behind the hand,
  // and the aim point lies 50 m ahead of the sight.
  situation.Pose = LocomotionPose::Crouch;
  state.Pitch = 0;
  CalculateAimingState(state, situation);
  ExpectNear(state.HandlePoint, {10.3f, 0.9f, 0}, "hand");
  ExpectNear(state.CameraPoint, {10.2f, 1.1f, 0}, "sight");
  ExpectNear(state.AimPoint, {60.2f, 1.1f, 0}, "aim");

  // The offset is set after situation was built and still has to reach the calculation, since the
  // 0.1 in the expected 10.1 comes from it.
  settings.Value.CrouchPose.FirstPersonCameraOffset = {.Height = 1, .Right = 0, .Forward = 0.1f};
  situation.ControlMode = ControlModeType::FirstPerson;
  state.ViewPitch = 80;
  CalculateAimingState(state, situation);
  ExpectNear(state.CameraPoint, {10.1f, 1, 0}, "eyes");
  // In first person the calculation limits the view pitch and writes it back into the state, so 80
  // comes out as 64.
  EXPECT_EQ(state.ViewPitch, 64);
}

// The packaged figure, holding a rifle.
TEST(WeaponAttachPoints, AreWhereTheFigureHoldsItsWeapon) {
  engine::HeadlessApp app;
  // The types have to be registered before the template is loaded, because its components are
  // created from their type names.
  engine::RegisterRenderTypes(engine::TypeRegistry::Shared());
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  RegisterRulesTypes(engine::TypeRegistry::Shared());
  const engine::SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  const CharacterWeaponAttachPointsBlobAsset table(
      *figure.Find<CharacterVisualRepresentation>()->WeaponAttachPointsAsset());
  auto& hands = *figure.Find<WeaponAttachController>();
  engine::SceneObject& rifle = engine::CreateObject("Rifle");
  hands.AddWeapon(rifle, 0, true);
  hands.SetWeaponActive(rifle, true, false, false);
  auto& animator = *figure.Find<engine::Animator>();
  animator.SetBool(engine::AnimHash("IsArmed"), true);
  animator.SetInt(engine::AnimHash("WeaponHandleType"), 1);
  for (const LocomotionPose pose : {LocomotionPose::Stand, LocomotionPose::Crouch}) {
    for (const float pitch : {-45, 0, 20}) {
      animator.SetBool(engine::AnimHash("IsCrouching"), pose == LocomotionPose::Crouch);
      // The animator counts the angle upwards and the table counts pitch downwards, so the sign
      // changes.
      animator.SetFloat(engine::AnimHash("Aiming Angle"), -pitch);
      // Three seconds of animation in small steps let the blends into the new pose and angle
      // settle before the hand is measured.
      for (int i = 0; i < 60; ++i) animator.Evaluate(0.05f);
      const auto held = table.GetWeaponAttachPoint(1, pose, ControlModeType::ThirdPerson, 0, pitch);
      // The rifle's world position is compared with a point relative to the figure, which works
      // only while the figure stands unturned at the origin.
      EXPECT_LT(engine::Distance(rifle.Position(), held.Pose.position), 0.05f)
          << "run build/dev/sample_holds after changes of how the figure holds weapons; pitch " << pitch;
    }
  }
}

TEST(SightCamera, Magnifies) {
  using Camera = AimDownSightCameraSystem;
  // The zoom divides the tangent of the half angle, not the angle: tan 30 degrees / 4 is 0.144,
  // which is the tangent of 8.21 degrees, and twice that is 16.43. A magnification of 0 leaves the
  // field of view as it is.
  EXPECT_NEAR(Camera::CalculateZoomedFov(60, 4), 16.43f, 0.01f);
  EXPECT_FLOAT_EQ(Camera::CalculateZoomedFov(60, 0), 60);
}

// A player with a rifle, and the cameras that follow the player.
class AimingCameraTest : public testing::Test {
 protected:
  AimingCameraTest() {
    engine::RegisterRenderTypes(engine::TypeRegistry::Shared());
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    constants.data.CameraSettings = {.ThirdPersonAimDownSightStartFov = 50, .ThirdPersonAimDownSightEndFov = 30};
    engine::ScopeBuilder services;
    services.Instance(constants).As<items::IGameplayConstantsDataRepository>();
    scope = services.Build();
    // The system reads the camera settings through the repository interface, so it must be
    // injected before its first update.
    cameras.Inject(*scope);
    world.Add(character, CharacterState());
    world.Add(character, AimingState{.Yaw = 90, .ViewYaw = 90});
    world.Get<CharacterSettings>(character)->Value.StandPose.EyeHeight = 1.6f;
  }
  ~AimingCameraTest() override { world.Dispose(); }

  engine::Entity AddCamera() {
    auto& camera = engine::CreateObject("Camera").AddComponent<engine::VirtualCamera>();
    return world.Create(CameraTarget{character}, CameraEnabled(), VirtualCameraLink{&camera}, CameraTransform());
  }
  float FieldOfView(engine::Entity camera) {
    return world.Get<VirtualCameraLink>(camera)->VirtualCamera->GetLens().fieldOfView;
  }

  // Stands in for the repository. It is declared before scope, so it is destroyed after the scope
  // that refers to it.
  struct Constants final : items::IGameplayConstantsDataRepository {
    items::GameplayConstantsData data;
    const items::GameplayConstantsData& GetData() const override { return data; }
  } constants;
  engine::HeadlessApp app;
  std::unique_ptr<engine::Scope> scope;
  engine::World& world = engine::Worlds::Create("Cameras", engine::WorldKind::Client, engine::SystemRegistry());
  CharacterCameraSyncSystem& cameras = world.GetOrCreate<CharacterCameraSyncSystem>();
  // The weapon must be declared before character, whose initializer stores this entity in its
  // WeaponLink.
  const engine::Entity weapon = world.Create(WeaponAimingSettings(), WeaponTypeInfo());
  const engine::Entity character = world.Create(engine::Position{{10, 0, 0}}, engine::Rotation(), LocomotionState(),
                                                CharacterSettings(), CharacterBase(), WeaponLink{weapon});
};

TEST_F(AimingCameraTest, TheControlModeChoosesTheCamera) {
  const CharacterCameraCollection rig{AddCamera(), AddCamera(), AddCamera(), AddCamera()};
  world.Create(rig, CameraTarget{character});
  using enum ControlModeType;
  // The shoulder camera's field of view runs from 50 to 30 as the magnification grows: 1.5 gives
  // the middle, 40, while 4 gets the end value and 0 the start value. It is set even while the
  // crouching camera is the one that is on, and is back at 50 in the other modes. The cases share
  // one world, so each update must also switch off the camera of the case before.
  const struct {
    ControlModeType mode;
    LocomotionPose pose;
    float magnification;
    const char* on;  // cameras that are on: shoulder, crouching, sight, eyes
    float fov;
  } cases[] = {{ThirdPersonAimDownSight, LocomotionPose::Stand, 4, "#...", 30},
               {ThirdPersonAimDownSight, LocomotionPose::Crouch, 1.5f, ".#..", 40},
               {ThirdPersonAimDownSight, LocomotionPose::Stand, 0, "#...", 50},
               {AimDownSight, LocomotionPose::Crouch, 4, "..#.", 50},
               {FirstPerson, LocomotionPose::Stand, 1, "...#", 50},
               {Sprint, LocomotionPose::Stand, 1, "....", 50}};
  for (const auto& c : cases) {
    world.Get<CharacterState>(character)->ControlModeType = c.mode;
    world.Get<LocomotionState>(character)->Pose = c.pose;
    world.Get<WeaponAimingSettings>(weapon)->Magnification = c.magnification;
    cameras.Update();
    std::string on;
    for (const engine::Entity camera : {rig.ThirdPersonAimDownSightCamera, rig.ThirdPersonCrouchAimDownSightCamera,
                                        rig.AimDownSightCamera, rig.FirstPersonCamera})
      on += world.Get<CameraEnabled>(camera)->Value ? '#' : '.';
    EXPECT_EQ(on, c.on);
    EXPECT_FLOAT_EQ(FieldOfView(rig.ThirdPersonAimDownSightCamera), c.fov);
  }
}

TEST_F(AimingCameraTest, TheSightIsWhereShotsCount) {
  app.Assets().AddFile("Arms", R"({"format": 1, "objects": [{"name": "Arms", "components": [
      {"type": "CharacterFirstPersonVisualRepresentation", "_cameraTransform": {"ref": "eyes"},
        "_armsTransform": {"ref": "arms"}, "_weaponTransform": {"ref": "weapon"}, "_armsCameraFollowStrength": 1}],
      "children": [{"id": "eyes", "name": "Eyes"},
        {"id": "arms", "name": "Hands", "children": [{"id": "weapon", "name": "Weapon"}]}]}]})");
  engine::SceneObject& arms = *Instantiate(app.LoadTemplate("Arms"));
  AddFirstPersonVisual(world, character, "Arms");
  const engine::Entity visual = world.Get<CharacterBase>(character)->FirstPersonVisual;
  // The two links copy in opposite directions: the visual's entity moves the arms, while the
  // rifle's scene object moves the weapon entity.
  LinkCompanion(visual, arms, TransformationCopyType::EntityToSceneObject, world);
  LinkCompanion(weapon, engine::CreateObject("Rifle"), TransformationCopyType::SceneObjectToEntity, world);
  const engine::Entity camera = AddCamera();
  world.Add(camera, AimDownSightCamera());
  world.Add(camera, AimDownSightCameraState());
  *world.Get<WeaponAimingSettings>(weapon) = {.Magnification = 4, .SightPoint = {0, 0.15f, -0.1f}};
  world.Get<CharacterState>(character)->ControlModeType = ControlModeType::AimDownSight;
  AimingState& aiming = *world.Get<AimingState>(character);
  aiming.Pitch = aiming.ViewPitch = 20;
  // No system in this world calculates the aiming state, so it is done once here, after mode,
  // pitch and weapon are set. The expected values below come from the same state.
  CharacterAimingStateUtils::CalculateAimingState(aiming, AimingSituation::Of(world, character));

  auto& animation = world.GetOrCreate<CharacterFirstPersonAnimationUpdateSystem>();
  auto& sight = world.GetOrCreate<AimDownSightCameraSystem>();
  // One second of frames lets the arms and the camera settle. The arms are animated first, then
  // the camera is chosen, and the sight camera is placed last.
  for (int i = 0; i < 60; ++i) {
    world.Update(1 / 60.0);
    animation.Update();
    cameras.Update();
    sight.Update();
  }
  EXPECT_FALSE(arms.IsActiveSelf()) << "the arms are hidden until the player looks through the figure's eyes";
  const CameraTransform& seen = *world.Get<CameraTransform>(camera);
  ExpectNear(seen.Translation, aiming.CameraPoint, "the eye");
  ExpectNear(engine::ForwardOf(seen.Rotation), engine::Normalize(aiming.AimPoint - aiming.CameraPoint), "its look");
  ExpectNear(arms.FindChild("Hands")->GetTransform().Forward(), aiming.GetLookDirection(), "the arms");
  // A character who can't fire gets no zoom: the magnification becomes 1 although the weapon still
  // says 4.
  world.Get<CharacterState>(character)->FireBlocked = true;
  cameras.Update();
  EXPECT_EQ(world.Get<AimDownSightCamera>(camera)->Magnification, 1);
  // The visual is an entity of its own, and the animation system removes it in the next update
  // once its character is gone. The reference aiming must not be used from here on.
  world.Destroy(character);
  animation.Update();
  EXPECT_FALSE(world.Exists(visual));
}

TEST_F(AimingCameraTest, FigureHidesPartsInFirstPerson) {
  app.Assets().AddFile("Figure", R"({"format": 1, "objects": [{"name": "Figure", "components": [
      {"type": "CharacterVisualRepresentation",
        "_thirdPersonModeVisual": {"VisibleObjects": [{"ref": "head"}, {"ref": "body"}]},
        "_firstPersonModeVisual": {"VisibleObjects": [{"ref": "body"}]}}],
      "children": [{"id": "head", "name": "Head"}, {"id": "body", "name": "Body"}]}]})");
  app.Assets().AddFile("Hat", R"({"format": 1, "objects": [{"name": "Hat", "components": [
      {"type": "BodyPartVisualModeRepresentation", "_thirdPersonModeVisual": {"VisibleObjects": [{"ref": "feather"}]}}],
      "children": [{"id": "feather", "name": "Feather"}]}]})");
  const engine::SceneObject& figure = *Instantiate(app.LoadTemplate("Figure"));
  auto& representation = *figure.Find<CharacterVisualRepresentation>();
  // The hat joins the figure after the figure was created, so a change of mode has to reach parts
  // that are attached later.
  engine::SceneObject& hat = *Instantiate(app.LoadTemplate("Hat"), figure.FindChild("Head"));
  // Reads each object's own switch, not whether its parents are active, so the feather counts
  // separately from the head that carries it.
  const auto seen = [&] {
    std::string names;
    for (const char* name : {"Head", "Body", "Feather"})
      if (figure.FindChild(name)->IsActiveSelf()) names += name[0];
    return names;
  };
  representation.SetControlMode(ControlModeType::FirstPerson);
  EXPECT_EQ(seen(), "B");
  representation.SetControlMode(ControlModeType::Sprint);
  EXPECT_EQ(seen(), "HBF");
  // Neither the figure nor the hat lists objects for this mode, so everything that another mode's
  // list names is hidden.
  representation.SetControlMode(ControlModeType::AimDownSight);
  EXPECT_EQ(seen(), "");
  // The figure must cope with a part that was destroyed since the last change of mode. Nothing is
  // compared afterwards; the call just has to get through.
  engine::DestroyNow(&hat);
  representation.SetControlMode(ControlModeType::ThirdPerson);
}

}  // namespace battle
