/*
 * Loads the packaged character and checks that its skeleton, animator controller, weapon grip and
 * hit boxes fit together. Some tests set animator parameters directly and evaluate the animator by
 * hand, which gives exact times; others step the whole app or run single systems, so that the
 * values take the way from the entity's components to the animator. Bones, layers, states and
 * parameters are found by name, so renaming one in the assets without the code breaks these tests.
 * The memory test compares frames with one figure to frames with many.
 */
#include "battle/raid/Register.h"
#include "battle/rules/animation/CharacterAnimation.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/animation/AnimationSystems.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "engine/anim/Animator.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/Camera.h"
#include "engine/render/NullRenderer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/Allocations.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/Register.h"

// Tests the packaged figure as servers have it: without a picture, but with bones that carry hit boxes.
namespace battle {

using namespace engine;

struct HumanoidTest : testing::Test {
  // The registry is shared by the whole process and filled again for each test, so registering a
  // type twice must do no harm. It has to happen before a test loads its first template.
  HumanoidTest() {
    RegisterBridgeTypes(TypeRegistry::Shared());
    RegisterTypes(TypeRegistry::Shared());
  }
  HeadlessApp app;
};

TEST_F(HumanoidTest, RunsReloadsAndReaches) {
  SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  Animator& animator = *figure.Find<Animator>();
  const auto at = [&](std::string_view name) { return figure.FindChild(name)->Position(); };

  animator.SetFloat(AnimHash("VerticalVelocity"), 1);
  // Evaluating no time at all applies the new parameter at the start of the cycle, where the left
  // foot is in front. Half a cycle later the right foot must be there instead.
  animator.Evaluate(0);
  EXPECT_GT(at("Foot_L").z - at("Foot_R").z, 0.5f);
  animator.Evaluate(0.35f);  // half of the running cycle
  EXPECT_GT(at("Foot_R").z - at("Foot_L").z, 0.5f);

  animator.SetFloat(AnimHash("VerticalVelocity"), 0);
  animator.SetBool(AnimHash("IsArmed"), true);
  animator.SetInt(AnimHash("WeaponHandleType"), 1);
  animator.SetTrigger(AnimHash("Reload"));
  animator.Evaluate(0.5f);
  const int arms = animator.LayerIndex("Arms");
  // A duration of 0 means that no transition is running, so the current state below is really the
  // reload and not the pose it came from.
  EXPECT_EQ(animator.TransitionDuration(arms), 0);
  EXPECT_EQ(animator.CurrentState(arms).tag, AnimHash("Busy"));
  EXPECT_GT(at("HitBox_Hand_R").z, 0.2f);
  // By now the reload is over and the layer has gone back to the pose for the rifle without
  // another trigger.
  animator.Evaluate(3);
  EXPECT_EQ(animator.CurrentState(arms).path, AnimHash("Arms.Rifle"));

  // The left hand holds the weapon in every direction, except while the character reloads.
  SceneObject& rifle = *Instantiate(app.LoadTemplate("Items/PatrolRifle"));
  auto& weapons = *figure.Find<WeaponAttachController>();
  weapons.AddWeapon(rifle, 2, true);
  weapons.SetWeaponActive(rifle, true, false, false);
  animator.SetInt(AnimHash("WeaponHandleType"), 1);
  animator.SetFloat(AnimHash("Aiming Angle"), 35);
  app.Step(1);
  app.Step(1);
  // The figure aims 35 degrees up, yet the hand must stay on the grip. One second into the reload
  // it has to be clearly away from it, or the hand would be held back while it changes the
  // magazine.
  EXPECT_LT(Distance(at("Hand_L"), at("Grip_L")), 0.001f);
  animator.SetTrigger(AnimHash("Reload"));
  app.Step(0.5);
  app.Step(0.5);
  EXPECT_GT(Distance(at("Hand_L"), at("Grip_L")), 0.1f);
}

TEST_F(HumanoidTest, NeedsNoMemoryFromFrameToFrame) {
  NullRenderer renderer(true);
  // The renderer still takes part in each frame, but it keeps no record whose memory would be
  // counted too.
  renderer.SetRecording(false);
  auto& camera = CreateObject("Camera");
  camera.AddComponent<Camera>();
  camera.GetTransform().SetPosition({0, 1, -10});
  const auto addFigure = [&] {
    SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
    Instantiate(app.LoadTemplate("Characters/Clothes/ChestRig"))
        ->Find<BaseAttachment>()
        ->Attach(*figure.Find<EquipmentVisualController>());
    SceneObject& rifle = *Instantiate(app.LoadTemplate("Items/PatrolRifle"));
    figure.Find<WeaponAttachController>()->AddWeapon(rifle, 2, true);
    figure.Find<WeaponAttachController>()->SetWeaponActive(rifle, true, false, false);
  };
  // The warm-up comes before each count, since new figures make the buffers grow again.
  const auto countForFrames = [&] {
    for (int i = 0; i < 5; ++i) app.Step();  // buffers grow in the first frames
    const size_t before = AllocationCount();
    for (int i = 0; i < 10; ++i) app.Step();
    return AllocationCount() - before;
  };
  addFigure();
  const size_t forOne = countForFrames();
  for (int i = 0; i < 20; ++i) addFigure();
  // A frame may allocate a fixed amount, but it must not depend on the number of figures: 21 of
  // them have to need exactly as much as one.
  EXPECT_EQ(countForFrames(), forOne);
}

TEST_F(HumanoidTest, AnimatorFollowsTheCharactersState) {
  for (const auto registerTypes : {core::RegisterTypes, items::RegisterTypes, meta::RegisterTypes})
    registerTypes(TypeRegistry::Shared());
  const ProgramRepositories repositories;
  ScopeBuilder builder;
  builder.Instance(*repositories.GetRepository<ICharacterAnimationSettingsDataRepository>());
  const auto scope = builder.Build();
  // The registry is empty, so nothing runs by itself: the test calls the two systems by hand. The
  // writer must go first, as the copier passes on to the animator what the writer has left on the
  // entity.
  World& world = Worlds::Create("Raid", WorldKind::Plain, SystemRegistry());
  auto& writer = world.Add(std::make_unique<CharacterAnimationUpdateSystem>());
  auto& copier = world.Add(std::make_unique<CopyAnimatorPropertiesSystem>());
  // Comes after both systems were added, so that they get the settings from the scope.
  world.Inject(*scope);

  SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  Animator& animator = *figure.Find<Animator>();
  const Entity character = world.Create(IsCharacterTag(), LocomotionState(), LadderLocomotionData(), CharacterState(),
                                        CharacterSettings(), AimingState(), Position(), Rotation());
  Utils::LinkAnimatorToEntity(animator, character, world);
  AimingState& aiming = *world.Get<AimingState>(character);
  // Angles are measured from this point, at a height of 1 above the character's feet.
  aiming.AimReferencePointLocal = {{0, 1, 0}, Quat()};
  const auto angleTo = [&](Vec3 target) {
    aiming.AimPoint = target;
    for (int i = 0; i < 60; ++i) {  // the arms need a moment
      writer.Update();
      copier.Update();
    }
    return animator.GetFloat(AnimHash("Aiming Angle"));
  };
  aiming.BarrelPoint = {0, 1, 0.5f};
  EXPECT_NEAR(angleTo({0, 1, 20}), 0, 0.1f);
  // The target is 5 higher and 20 ahead, and atan(5 / 20) is 14.04 degrees. The 3 to the side is
  // left out: with it the distance would be 20.22 and the angle 13.89.
  EXPECT_NEAR(angleTo({3, 6, 20}), 14.04f, 0.1f);
  // The target at 0.4 lies behind the end of the barrel at 0.5. With 10 added straight ahead it is
  // 10.4 away and 1 lower, and atan(1 / 10.4) gives the 5.49 degrees downwards; the direct line
  // would point down at 68.
  EXPECT_NEAR(angleTo({0, 0, 0.4f}), -5.49f, 0.1f)
      << "a target beside the weapon: the arms aim at a point 10 m past it";

  world.Get<LocomotionState>(character)->Pose = LocomotionPose::Crouch;
  world.Add(character, AnimatorExclude());
  // While the entity is excluded, the crouch stays in its components and the animator keeps its
  // old value. The next round after the exclusion ends brings it over.
  writer.Update();
  copier.Update();
  EXPECT_FALSE(animator.GetBool(AnimHash("IsCrouching")));
  world.Remove<AnimatorExclude>(character);
  writer.Update();
  copier.Update();
  EXPECT_TRUE(animator.GetBool(AnimHash("IsCrouching")));
  world.Dispose();
}

TEST_F(HumanoidTest, HasAMovementForEachAction) {
  // Each row gives the parameters that choose between states sharing a trigger. For example, shot
  // type 3 leads to a swing with Random at 70 and to a stab if Random keeps its default.
  const struct {
    const char* trigger;
    std::vector<std::pair<const char*, int>> types;
    const char* flag;  // or null
    const char* state;
  } cases[] = {
      {"TakeEquipment", {{"WeaponTakeType", 2}}, "IsArmed", "Arms.Take"},
      {"RemoveEquipment", {{"WeaponRemoveType", 1}}, nullptr, "Arms.Remove"},
      {"Shot", {{"WeaponShotType", 3}, {"Random", 70}}, "IsArmed", "Arms.Swing"},
      {"Shot", {{"WeaponShotType", 3}}, "IsArmed", "Arms.Stab"},
      {"Shot", {{"WeaponShotType", 5}}, "IsArmed", "Arms.Throw"},
      {"Charge", {{"WeaponReloadType", 1}}, "IsArmed", "Arms.Charge"},
      {"InteractionStart", {{"InteractionType", 3}, {"InteractionParam1", 4}}, "IsInteracting", "Base.Kneel"},
      {"InteractionStart", {{"InteractionType", 3}, {"InteractionParam1", 1}}, "IsInteracting", "Arms.RepairArm"},
      {"InteractionStart", {{"InteractionType", 1}}, "IsInteracting", "Arms.Search"},
      {"DeathTrigger", {{"ImpactSide", 3}}, "Death", "Base.Die"},
      {"DeathTrigger", {{"DeathType", 2}}, "Death", "Base.DieInBlast"},
      {"LadderEnd", {{"LadderZone", 1}}, "IsOnLadder", "Base.LadderEnd"},
      {"Damage", {{"DamageSide", 4}}, nullptr, "Hits.Flinch"}};
  for (const auto& c : cases) {
    // A new figure for each row, so that no parameter or flag of the row before can lead to the
    // expected state.
    SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
    Animator& animator = *figure.Find<Animator>();
    for (const auto& [name, value] : c.types) animator.SetInt(AnimHash(name), value);
    if (c.flag) animator.SetBool(AnimHash(c.flag), true);
    animator.SetTrigger(AnimHash(c.trigger));
    // Late enough for the transition into the state to be over, and early enough for the movement
    // to be still running.
    animator.Evaluate(0.32f);
    const std::string_view state = c.state;
    // The part before the dot is the name of the layer: "Arms.Swing" is looked up in "Arms", while
    // the hash of the state covers the whole path.
    const int layer = animator.LayerIndex(state.substr(0, state.find('.')));
    EXPECT_EQ(animator.CurrentState(layer).path, AnimHash(state)) << state;
  }

  // The layers that only the simulation raises.
  const auto id = core::UniqueId::Parse("b4149a55-0e3a-4349-9486-2fc327726860").value();
  for (const auto registerTypes : {core::RegisterTypes, items::RegisterTypes, meta::RegisterTypes})
    registerTypes(TypeRegistry::Shared());
  const ProgramRepositories repositories;
  const items::Item& human = repositories.GetRepository<items::IItemTemplatesRepository>()->GetData(id);
  const items::CharacterSettingsData& settings = human.GetComponent<items::CharacterComponent>()->SettingsData();
  const Animator& animator = *app.LoadTemplate("Characters/Humanoid").Root().Find<Animator>();
  // The item data stores the layers as plain numbers, so adding or moving a layer in the
  // controller without changing the data would raise the wrong one.
  EXPECT_EQ(settings.ArmShakingAnimatorLayerIndex, animator.LayerIndex("ShakingArms"));
  EXPECT_EQ(settings.LegsJammingAnimatorLayerIndex, animator.LayerIndex("JammedLegs"));
}

TEST_F(HumanoidTest, HasEveryBoneOfItsClips) {
  const SceneObject& figure = app.LoadTemplate("Characters/Humanoid").Root();
  const AssetRef<AnimatorController>& controller = figure.Find<Animator>()->Controller();
  ASSERT_TRUE(controller);
  for (const auto& layer : controller->Layers()) {
    for (const auto& state : layer.states) {
      for (const auto& part : state.clips) {
        ASSERT_TRUE(part.clip) << state.name;
        // Tracks find their bones by name, so a clip made for a different skeleton shows up here
        // with its own name and the missing bone.
        for (const PoseTrack& track : part.clip->Poses())
          EXPECT_TRUE(figure.FindChild(track.target)) << part.clip->Name() << ' ' << track.target;
      }
    }
  }
}

TEST_F(HumanoidTest, HitBoxesFollowTheFigure) {
  SystemRegistry systems;
  systems.Add<FixedStepGroup>();
  RegisterPhysicsSystems(systems);
  RegisterBridgeSystems(systems);
  World& world = Worlds::Create("Shots", WorldKind::Plain, systems);
  SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  Animator& animator = *figure.Find<Animator>();
  const Entity character = world.Create(Position{}, Rotation());
  AddHitColliders(world, character, figure);
  // The parts that a shot from the front meets at this height.
  const auto partsAt = [&](float height) {
    // The order matters: the animator moves the bones, the update then carries them over to the
    // hit boxes and the collision world, and only after that can the ray meet the new pose.
    animator.Evaluate(1);
    world.Update(0.1);
    std::vector<HitColliderQuery::HitResult> hits;
    HitColliderQuery::QueryAll(world, world.Physics().Collisions(), {}, {0, height, 3}, {0, height, -3}, {}, hits);
    std::vector<int32_t> parts;
    for (const auto& hit : hits) {
      // The hit names the whole character as its entity and the single box separately, and the box
      // is the one that carries the body part.
      EXPECT_EQ(hit.Entity, character);
      parts.push_back(world.Get<BodyPartLink>(hit.HitColliderEntity)->Id);
    }
    return parts;
  };
  EXPECT_EQ(partsAt(1.68f), std::vector<int32_t>({5}));
  EXPECT_EQ(partsAt(1.3f), std::vector<int32_t>({0}));
  animator.SetBool(AnimHash("IsCrouching"), true);
  // The result is dropped on purpose: this call only gives the figure another second to go down
  // before the height of the standing head is tested.
  partsAt(0);
  EXPECT_TRUE(partsAt(1.68f).empty());
  world.Dispose();
}

}  // namespace battle
