/*
 * Tests which objects are shown, hidden or animated as they move away from the camera, and which
 * areas are shown as the player moves. A culling group sorts spheres into distance bands and
 * reports changes to lod groups, whose conditions then switch renderers, scene objects and
 * animators. Areas take another path: the volumes around the target decide which of them are
 * active. Tests that use the manager load the group data and make their objects first, then start
 * it, and tick it before each step that is to bring new reports.
 */
#include "battle/rules/Register.h"
#include "battle/rules/character/CharacterPresentationUpdateSystem.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/culling/AreaVisibility.h"
#include "battle/stage/culling/AreaVisibilityManager.h"
#include "battle/stage/culling/CullingCondition.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/anim/Register.h"
#include "engine/entity/Worlds.h"
#include "engine/render/Camera.h"
#include "engine/render/Register.h"
#include "engine/render/Renderers.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "net/time/GameTime.h"

namespace battle {
namespace {

// Holds a headless app with a main camera at its default place, so the z of an object is also its
// distance from the camera. The types are registered before a test builds objects from JSON,
// because the templates name their components by type.
class CullingTest : public testing::Test {
 protected:
  CullingTest() {
    engine::TypeRegistry& types = engine::TypeRegistry::Shared();
    engine::RegisterAnimationTypes(types);
    engine::RegisterRenderTypes(types);
    RegisterRulesTypes(types);
    RegisterRulesConfigVars(vars);
    camera.SetTag("MainCamera");
    camera.AddComponent<engine::Camera>();
    repository.InitializeFrom(serializer);
  }
  // Wraps the given component list in a template with one object, which has a single child that
  // the components can refer to as "part". The list goes into the JSON as it is, so it must be
  // joined by commas and have no trailing one.
  engine::SceneObject& Make(std::string components) {
    app.Assets().AddFile("Thing", R"({"format": 1, "objects": [{"name": "Thing", "components": [)" + components +
                                      R"(], "children": [{"id": "part", "name": "Part"}]}]})");
    return *engine::Instantiate(app.LoadTemplate("Thing"));
  }
  // The order matters: the manager ticks with the new position, and the step that follows delivers
  // the change to the object.
  void MoveAndStep(engine::SceneObject& object, float z) {
    object.GetTransform().SetPosition({0, 0, z});
    manager.Tick();
    app.Step();
  }

  engine::HeadlessApp app;
  engine::LogCapture log;
  core::ConfigVarManager vars;
  core::JsonAbstractionSerializer serializer{core::TypeResolver(engine::TypeRegistry::Shared()),
                                             core::JsonAbstractionSerializer::Form::DesignData};
  ScriptableCullingGroupDataRepository repository;
  // Keeps to the repository above it, which must therefore be declared first. The repository is
  // filled later, by the tests that need groups.
  ScriptableCullingManager manager{repository};
  engine::SceneObject& camera = engine::CreateObject("Camera");
};

}  // namespace

TEST(CullingCondition, CombinesVisibilityAndDistance) {
  using enum CullingCondition::LogicalOperator;
  // A condition that checks nothing passes for everything. With CheckVisibility alone the wanted
  // value is false, so it passes for what is unseen.
  const CullingCondition always, unseen{.CheckVisibility = true};
  // Both want a visible object in the bands 0 to 1. The right end is included: band 1 counts as
  // near and band 2 as far.
  const CullingCondition seenAndNear{true, true, true, And, 0, 1}, seenOrNear{true, true, true, Or, 0, 1};
  const auto check = [](const CullingCondition& condition) {
    std::string passed;
    // Visibility is the outer loop, so the first two signs are for seen objects and the last two
    // for unseen ones.
    for (const bool isVisible : {true, false})
      for (const int band : {1, 2}) passed += condition.Check({0, isVisible, band}) ? '+' : '-';
    return passed;  // seen near, seen far, unseen near, unseen far
  };
  EXPECT_EQ(check(always), "++++");
  EXPECT_EQ(check(unseen), "--++");
  EXPECT_EQ(check(seenAndNear), "+---");
  EXPECT_EQ(check(seenOrNear), "+++-");
}

TEST_F(CullingTest, ReportsGoToTheirSpheres) {
  // Room for four spheres and a single distance of 10, which gives band 0 up to 10 and band 1
  // beyond it.
  ScriptableCullingGroup group(1, 4, {10}, true);
  group.SetTargetCamera(camera.Find<engine::Camera>());
  std::string reports;
  std::vector<std::unique_ptr<ScriptableLodGroup>> spheres;
  for (const char name : {'a', 'b', 'c', 'd', 'e'}) {
    spheres.push_back(std::make_unique<ScriptableLodGroup>());
    spheres.back()->OnCullingStateChanged = [&reports, name](const auto& event) {
      // Adds the name and the band as one digit, so "d1" means that sphere d is now in band 1.
      reports += {name, static_cast<char>('0' + event.distanceBand)};
    };
    group.AddLodGroup(*spheres.back());
  }
  // The fifth sphere finds the group full. It is refused with one error and gets no reports until
  // it is added again.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "maximum number of objects"), 1);
  app.Step();
  EXPECT_EQ(std::exchange(reports, {}), "a0b0c0d0");
  // Sphere b is destroyed while it is still in the group. The move of d to 20 must then be
  // reported to d itself, although a sphere before it has gone, and the spheres that stay where
  // they are must be silent.
  spheres[1].reset();
  spheres[3]->Position = {0, 0, 20};
  group.Tick();
  app.Step();
  EXPECT_EQ(std::exchange(reports, {}), "d1");
  // The end of b has left a free place, so e is accepted this time and gets its first report.
  group.AddLodGroup(*spheres[4]);
  app.Step();
  EXPECT_EQ(reports, "e0");
}

TEST_F(CullingTest, RenderersFollowTheirConditions) {
  ASSERT_TRUE(repository.Load(R"([{"Id": 3, "MaxObjectsCount": 8, "IsDynamic": true, "Distances": [10, 20]}])", {}));
  // The sphere lies 2 ahead of the object, so the last distance of 20 is reached at z = 18. At 19
  // the sphere is at 21, in band 2, which is above RightDistance 1. At 9 it is at 11, in band 1,
  // and the mesh and the part are shown again.
  engine::SceneObject& thing = Make(R"(
      {"type": "ScriptableLodGroupBehaviour", "_groupId": 3, "_boundingSphereOffset": [0, 0, 2]},
      {"id": "mesh", "type": "MeshRenderer"},
      {"type": "RenderersScriptableLodGroupBehaviour", "_rendererGroups": [{"Renderers": [{"ref": "mesh"}],
        "SceneObjects": [{"ref": "part"}], "VisibilityCondition": {"CheckDistance": true, "RightDistance": 1}}]})");
  manager.Start();
  for (const float z : {5.0f, 19.0f, 9.0f}) {
    MoveAndStep(thing, z);
    EXPECT_EQ(thing.Find<engine::MeshRenderer>()->IsEnabled(), z < 18) << z;
    EXPECT_EQ(thing.Child(0).IsActiveSelf(), z < 18) << z;
  }
  engine::DestroyNow(&thing);
  // The manager must still be able to tick once an object of its group is gone.
  manager.Tick();
}

TEST_F(CullingTest, FiguresStandStillWhenTheyAreFar) {
  ASSERT_TRUE(repository.Load(R"([{"Id": 3, "MaxObjectsCount": 8, "IsDynamic": true, "Distances": [10, 20]}])", {}));
  // Without a RightDistance the first condition holds in band 0 only, while the second one holds
  // in the bands 0 and 1. This gives three stages: full animation below 10, cheaper animation up
  // to 20 and none beyond.
  engine::SceneObject& figure = Make(R"({"type": "ScriptableLodGroupBehaviour", "_groupId": 3},
      {"id": "animator", "type": "Animator"},
      {"type": "CharacterScriptableLodGroup", "_animator": {"ref": "animator"},
        "_animatorAlwaysAnimateCullingCondition": {"CheckDistance": true},
        "_animatorEnabledCullingCondition": {"CheckDistance": true, "RightDistance": 1}})");
  manager.Start();
  auto& animator = *figure.Find<engine::Animator>();
  const auto stateAt = [&](float z) {
    MoveAndStep(figure, z);
    return std::pair(animator.IsEnabled(), animator.CullingMode());
  };
  using engine::AnimatorCulling;
  EXPECT_EQ(stateAt(5), std::pair(true, AnimatorCulling::AlwaysAnimate));
  EXPECT_EQ(stateAt(15), std::pair(true, AnimatorCulling::CullUpdateTransforms));
  EXPECT_EQ(stateAt(25), std::pair(false, AnimatorCulling::CullUpdateTransforms));
  auto& lodGroup = *figure.Find<CharacterScriptableLodGroup>();
  lodGroup.SetAnimatorDisabledForcibly(true);
  // The forced switch wins over the condition, which would enable the animator at this distance.
  EXPECT_FALSE(stateAt(5).first);
  lodGroup.SetAnimatorDisabledForcibly(false);
  // The override replaces the mode that the distance would give, here CullUpdateTransforms, but
  // leaves the animator enabled.
  lodGroup.SetAnimatorOverridenCullingMode(AnimatorCulling::CullCompletely);
  EXPECT_EQ(stateAt(15), std::pair(true, AnimatorCulling::CullCompletely));
}

TEST_F(CullingTest, DistantFiguresSaveOnTheirWeapons) {
  ASSERT_TRUE(repository.Load(R"([{"Id": 3, "MaxObjectsCount": 8, "IsDynamic": true, "Distances": [10, 20]}])", {}));
  engine::SceneObject& figure = Make(R"({"type": "ScriptableLodGroupBehaviour", "_groupId": 3},
      {"type": "WeaponAttachController"}, {"id": "mesh", "type": "MeshRenderer"}, {"id": "gun", "type": "WeaponVisual"},
      {"type": "CharacterScriptableLodGroup", "_meshVisibilityCullingCondition": {"CheckDistance": true, "RightDistance": 1}})");
  // The figure is added as its own weapon, so one object carries the controller, the weapon and
  // the mesh.
  figure.Find<WeaponAttachController>()->AddWeapon(figure, 0, true);
  manager.Start();
  // The last distance is nearer again, to show that a hidden mesh comes back.
  for (const float z : {5.0f, 25.0f, 15.0f}) {
    MoveAndStep(figure, z);
    EXPECT_EQ(figure.Find<engine::MeshRenderer>()->IsEnabled(), z < 20) << z;
  }
}

TEST_F(CullingTest, UnseenCharactersStayAnimatedWhileTheyWorkOrDie) {
  vars.Get("character.use_animator_cull_completely")->SetValue("true");
  engine::SceneObject& figure = Make(R"({"type": "ScriptableLodGroupBehaviour"}, {"id": "animator", "type": "Animator"},
      {"type": "CharacterScriptableLodGroup", "_animator": {"ref": "animator"},
        "_animatorAlwaysAnimateCullingCondition": {"CheckVisibility": true, "VisibilityValue": true}})");
  engine::World& world = engine::Worlds::Create("World", engine::WorldKind::Client);
  world.SetSingle(net::GlobalGameTime());
  const engine::Entity character =
      world.Create(CharacterState(), engine::Ref<engine::Transform>(&figure.GetTransform()));
  auto& system = world.GetOrCreate<CharacterPresentationUpdateSystem>();
  // The system updates first, so that the figure knows the state of the character when the event
  // arrives. The event is raised by hand with its default values, which stand for an unseen
  // figure, so this test needs no culling group.
  const auto modeDuring = [&](CharacterBase::Action action) {
    world.Get<CharacterState>(character)->Action = action;
    world.Single<net::GlobalGameTime>()->Time.TickDuration = 1;
    system.Update();
    figure.Find<ScriptableLodGroupBehaviour>()->OnCullingStateChanged().Raise({});
    return figure.Find<engine::Animator>()->CullingMode();
  };
  using enum engine::AnimatorCulling;
  EXPECT_EQ(modeDuring(CharacterBase::Action::None), CullCompletely);
  EXPECT_EQ(modeDuring(CharacterBase::Action::PerformingContinuousOperation), CullUpdateTransforms);
  EXPECT_EQ(modeDuring(CharacterBase::Action::AfterContinuousOperation), CullCompletely);
  // The body is dead and its ragdoll is due, so the figure must be animated in full although
  // nobody sees it.
  world.Add(character, IsDeadState{.RagdollSpawned = true});
  EXPECT_EQ(modeDuring(CharacterBase::Action::None), AlwaysAnimate) << "physics waits for the end of the animation";
  world.Dispose();
}

TEST_F(CullingTest, OnlyAreasInSightAreShown) {
  // Along the x axis the Hall reaches from 0 to 10: its box runs from 0 to 10 in z and is turned
  // by 90 degrees, and the scale of 9 has no effect on it. The Stairs reach from 7 to 13 and the
  // Vault from 2 to 4. Area d belongs to no volume. The four areas come first among the children,
  // which lets the test find them by index.
  app.Assets().AddFile("Map", R"({"format": 1, "objects": [{"name": "Map", "children": [
      {"name": "a", "components": [{"id": "a", "type": "Area"}]},
      {"name": "b", "components": [{"id": "b", "type": "Area"}]},
      {"name": "c", "components": [{"id": "c", "type": "Area"}]},
      {"name": "d", "components": [{"type": "Area"}]},
      {"name": "Hall", "transform": {"rotation": [0, 90, 0], "scale": [9, 9, 9]}, "components": [
        {"type": "VisibilityVolumeAuthoring", "_boxCenter": [0, 0, 5], "_boxSize": [2, 2, 10],
          "_visibleAreas": [{"ref": "a"}, {"ref": "b"}]}]},
      {"name": "Stairs", "transform": {"position": [10, 0, 0]}, "components": [
        {"type": "VisibilityVolumeAuthoring", "_boxSize": [6, 2, 2], "_visibleAreas": [{"ref": "b"}]}]},
      {"name": "Vault", "transform": {"position": [3, 0, 0]}, "components": [
        {"type": "VisibilityVolumeAuthoring", "_combination": "Override", "_boxSize": [2, 2, 2],
          "_visibleAreas": [{"ref": "c"}]}]}]}]})");
  const engine::SceneObject& map = *engine::Instantiate(app.LoadTemplate("Map"));
  AreaVisibilityManager areaManager;
  areaManager.Start();
  engine::SceneObject& player = engine::CreateObject("Player");
  areaManager.SetTarget(std::make_shared<SceneObjectPositionProvider>(player));
  const auto seenAt = [&](float x) {
    player.GetTransform().SetPosition({x, 0, 0});
    areaManager.LateTick();
    std::string seen;
    for (size_t i = 0; i < 4; ++i)
      if (map.Child(i).IsActiveSelf()) seen += map.Child(i).Name();
    return seen;
  };
  EXPECT_EQ(seenAt(-1), "abcd") << "all areas are shown before the first volume";
  EXPECT_EQ(seenAt(0), "ab") << "a place on the edge belongs to the volume";
  // The Vault lies inside the Hall, but its Override drops the areas of the Hall instead of adding
  // to them.
  EXPECT_EQ(seenAt(3), "c");
  EXPECT_EQ(seenAt(5), "ab");
  // Hall and Stairs overlap here, and their areas are joined: a and b with b.
  EXPECT_EQ(seenAt(8), "ab");
  EXPECT_EQ(seenAt(12), "b");
  // Outside the volumes nothing is shown any more, unlike at -1, because a volume has been entered
  // since.
  EXPECT_EQ(seenAt(20), "");
  areaManager.ResetVisibility();
  // The reset brings back the state from before the first volume, even though 21 is outside as
  // well.
  EXPECT_EQ(seenAt(21), "abcd");
}

}  // namespace battle
