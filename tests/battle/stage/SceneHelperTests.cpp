/*
 * Checks small helpers for scene objects: timed disabling, walks through a hierarchy, a fixed
 * rotation, loading with callbacks, injection and conversion into several worlds. Each test makes
 * its own headless app, writes templates as JSON where it needs them, and steps the app to let
 * time pass or loads finish. Types that a template names are registered before it is loaded. The
 * loading tests also follow ownership, from the task that makes an object or asset to the
 * reference that releases it.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "battle/stage/scene/FixedWorldRotation.h"
#include "battle/stage/scene/ObjectResolverUtils.h"
#include "battle/stage/scene/SceneObjectExtensions.h"
#include "engine/bridge/Register.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "net/world/PlayerComponents.h"

namespace battle {

TEST(DisableAfter, CountsAnewEachTime) {
  RegisterStageTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  app.Assets().AddFile("Spark", R"({"format": 1, "objects": [{"name": "Spark", "components": [
      {"type": "DisableAfter", "_duration": 0.5}]}]})");
  engine::SceneObject& spark = *Instantiate(app.LoadTemplate("Spark"));
  // With a duration of 0.5 the object is on at 0.4 s and off at 0.8 s. The second round would fail
  // at its first check if the time of the first were carried over.
  for (int i = 0; i < 2; ++i) {
    spark.SetActive(true);
    app.Step(0.4);
    EXPECT_TRUE(spark.IsActiveSelf());
    app.Step(0.4);
    EXPECT_FALSE(spark.IsActiveSelf());
  }
}

TEST(SceneObjectExtensions, WalksTakeBranchesByTheirOwnRules) {
  engine::HeadlessApp app;
  engine::SceneObject& root = engine::CreateObject("Root");
  engine::SceneObject& hidden = engine::CreateObject("Hidden", &root);
  engine::SceneObject& below = engine::CreateObject("Below", &hidden);
  engine::SceneObject& tool = engine::CreateObject("Tool", &root);
  // Root holds Hidden and Tool, and Below sits under Hidden. All four carry the component, so the
  // counts show which branches a walk enters.
  for (engine::SceneObject* object : {&root, &hidden, &below, &tool}) object->AddComponent<FlatHierarchyTag>();
  hidden.SetActive(false);
  tool.SetTag("EditorOnly");

  // The first flag admits inactive branches, the second leaves out objects tagged EditorOnly. Root
  // and Tool give 2, Root alone gives 1, and with inactive ones all 4 are found. Below is skipped
  // along with Hidden, though it is active itself.
  for (const auto& [settings, count] :
       {std::pair(SceneObjectExtensions::SearchSettings{false, false}, 2u), {{false, true}, 1u}, {{true, false}, 4u}})
    EXPECT_EQ(SceneObjectExtensions::GetComponentsInChildrenExtended<FlatHierarchyTag>(root, settings).size(), count);
  const auto counted = SceneObjectExtensions::CountComponentRecursively<FlatHierarchyTag>(root, true);
  // Inactive objects count here, but Tool is left out for its tag, which leaves Root, Hidden and
  // Below. Only Root is enabled, since Below is under an inactive parent.
  EXPECT_EQ(counted.Count, 3);
  EXPECT_EQ(counted.EnabledCount, 1);

  hidden.SetLayer(2);
  // Objects on layer 2 keep their layer, but the walk still goes on to their children, so Below
  // changes although its parent Hidden doesn't.
  engine::SetLayerRecursively(root, 5, 2);
  EXPECT_EQ(hidden.Layer(), 2);
  EXPECT_EQ(below.Layer(), 5);
  EXPECT_FALSE(SceneObjectExtensions::AnyLayerIsEmptyRecursively(root));
}

TEST(SceneObjectExtensions, RootCanvasIsTheHighestAbove) {
  engine::HeadlessApp app;
  engine::SceneObject& world = engine::CreateObject("World");
  engine::SceneObject& screen = engine::CreateObject<engine::RectTransform>("Screen", &world);
  engine::SceneObject& window = engine::CreateObject<engine::RectTransform>("Window", &screen);
  engine::SceneObject& label = engine::CreateObject<engine::RectTransform>("Label", &window);
  for (engine::SceneObject* object : {&screen, &window}) object->AddComponent<engine::Canvas>();
  // The search passes the nearer canvas on Window and returns the topmost one. It begins above the
  // given object, so Screen's own canvas doesn't count and nothing is found for it.
  EXPECT_EQ(SceneObjectExtensions::FindRootCanvas(label), &screen);
  EXPECT_EQ(SceneObjectExtensions::FindRootCanvas(screen), nullptr);
}

TEST(FixedWorldRotation, ParentsDontTurnTheObject) {
  RegisterStageTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  app.Assets().AddFile("Mast",
                       R"({"format": 1, "objects": [{"name": "Mast", "children": [{"name": "Flag", "components": [
      {"type": "FixedWorldRotation", "_worldRotationEuler": [0, 90, 0]}]}]}]})");
  engine::SceneObject& mast = *Instantiate(app.LoadTemplate("Mast"));
  mast.GetTransform().SetRotation(engine::Quat::Euler(0, 45, 0));
  app.Step();
  // Without the component the flag would turn with the mast and stand at 45 degrees. The
  // comparison has a tolerance because the angle is worked out from a quaternion.
  EXPECT_NEAR(engine::EulerAngles(mast.Child(0).Rotation()).y, 90, 0.01f);
}

TEST(AssetLoadUtils, InstancesGoToTheirOwnerOrNowhere) {
  engine::HeadlessApp app;
  app.Assets().AddFile("Lamp", R"({"format": 1, "objects": [{"name": "Lamp"}]})");
  struct Owner : engine::TaskOwner {
    // EndTasks is called here, while the TaskOwner base is still whole, so no task of this owner
    // is left to run its callback later.
    ~Owner() { EndTasks(); }
  } owner;
  engine::Ref<engine::SceneObject> lamp;
  const auto load = [&](const char* path) {
    return AssetLoadUtils::InstantiateWithCallback(owner, path, [&](engine::SceneObject& made) { lamp = &made; });
  };
  const engine::Task<> good = load("Lamp"), bad = load("Nothing"), stopped = load("Lamp");
  // The task is stopped before the first step, so its load has been asked for but can't have
  // delivered anything.
  stopped.Stop();
  for (int i = 0; i < 5; ++i) app.Step();
  EXPECT_EQ(good.State(), engine::TaskState::Done);
  EXPECT_EQ(bad.State(), engine::TaskState::Failed);
  // Three loads were started, and the one root is the lamp of the good one. The failed and the
  // stopped load add none.
  EXPECT_EQ(engine::AllRoots().size(), 1u) << "a stopped load leaves no object behind";

  engine::LogCapture log;
  engine::Ref<engine::SceneObject> own = &engine::CreateObject("Own");
  // A second reference shows that the object itself is destroyed, and not just that the reference
  // handed over was cleared.
  const engine::Ref<engine::SceneObject> watched = own;
  AssetLoadUtils::ReleaseInstance(lamp);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
  // This object wasn't made by the loader, so releasing it logs an error, yet it is destroyed all
  // the same.
  AssetLoadUtils::ReleaseInstance(own);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
  // The objects are checked only after a step, which completes their destruction.
  app.Step();
  EXPECT_FALSE(lamp || own || watched);
  EXPECT_TRUE(engine::AllRoots().empty());
}

TEST(AssetLoadUtils, AssetsAreUnloadedWithTheirLastReference) {
  engine::HeadlessApp app;
  app.Assets().AddFile("Hint", "press");
  struct Owner : engine::TaskOwner {
    ~Owner() { EndTasks(); }
  } owner;
  engine::AssetRef<engine::TextAsset> hint;
  const auto load = [&](const char* path) {
    return AssetLoadUtils::LoadAssetWithCallback<engine::TextAsset>(owner, path, [&](auto asset) { hint = asset; });
  };
  const engine::Task<> good = load("Hint"), bad = load("Nothing");
  for (int i = 0; i < 5; ++i) app.Step();
  EXPECT_EQ(good.State(), engine::TaskState::Done);
  EXPECT_EQ(bad.State(), engine::TaskState::Failed);
  ASSERT_TRUE(hint);
  EXPECT_EQ(hint->Text(), "press");
  // This is the last reference. The asset is unloaded at once, without a step, and the finished
  // task still in scope doesn't hold it.
  hint = {};
  EXPECT_FALSE(app.Assets().IsLoaded("Hint", engine::TextAsset::StaticType()));
}

namespace {

class Guest final : public engine::Component, public engine::IInjectable {
 public:
  ENGINE_TYPE(Guest)
  void InjectFrom(engine::Scope& scope) override { _greeting = scope.Get<std::string>(); }
  // The value is copied at creation, so "heard" is filled only if injection came first. In the
  // opposite order it would stay empty.
  void OnCreate() override { heard = _greeting; }

  std::string heard;

 private:
  std::string _greeting;
};
void Guest::Describe(engine::TypeBuilder<Guest>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
}

}  // namespace

TEST(ObjectResolverUtils, ComponentsHaveTheirServicesFromTheStart) {
  engine::TypeRegistry::Shared().Add<Guest>();
  engine::HeadlessApp app;
  app.Assets().AddFile("House", R"({"format": 1, "objects": [{"name": "House", "children": [
      {"name": "Room", "components": [{"type": "Guest"}]}]}]})");
  std::string greeting = "welcome";
  engine::ScopeBuilder services;
  services.Instance(greeting);
  const std::unique_ptr<engine::Scope> scope = services.Build();
  engine::SceneObject& street = engine::CreateObject("Street");
  // The guest sits on a child of the template's root, so the services have to reach the whole
  // hierarchy and not the root alone.
  const engine::SceneObject* house = ObjectResolverUtils::Instantiate(*scope, app.LoadTemplate("House"), &street);
  ASSERT_TRUE(house);
  EXPECT_EQ(house->Parent(), &street);
  EXPECT_EQ(house->FindBelow<Guest>()->heard, "welcome");
}

TEST(NetworkAuthoring, ObjectsComeIntoTheWorldsThatTheyAreFor) {
  RegisterStageTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::SystemRegistry systems;
  engine::RegisterBridgeSystems(systems);
  // Every world has a bit of its own, so the sum tells exactly which worlds got the object: 5 is 1
  // + 4, client and server without the thin client.
  const std::pair<engine::WorldKind, int> kinds[] = {
      {engine::WorldKind::Client, 1}, {engine::WorldKind::ThinClient, 2}, {engine::WorldKind::Server, 4}};
  std::vector<engine::World*> worlds;
  for (const auto& [kind, bit] : kinds) worlds.push_back(&engine::Worlds::Create("Test", kind, systems));

  struct Case {
    const char* settings;
    int worlds;
  };
  for (const Case& c : {Case{"", 5},
                        {R"(, "IgnoreThinClient": false)", 7},
                        {R"(, "ConversionTarget": "Server")", 4},
                        {R"(, "ConversionTarget": "None")", 0}}) {
    const std::string name = "Crate" + std::string(c.settings);  // each file is read only once
    // The settings begin with a comma because they are placed inside the second component, before
    // its closing brace.
    app.Assets().AddFile(name, R"({"format": 1, "objects": [{"name": "Crate", "components": [
        {"type": "PlayerIdAuthoring", "_value": 7}, {"type": "ConvertToClientServerEntityExtended")" +
                                   std::string(c.settings) + "}]}]}");
    Instantiate(app.LoadTemplate(name))->SetActive(true);
    int found = 0;
    for (size_t i = 0; i < worlds.size(); ++i) {
      worlds[i]->Update(0.1);
      const engine::EntityQuery crates = worlds[i]->NewQuery().All<net::PlayerId>();
      if (const engine::Entity crate = crates.First()) {
        EXPECT_EQ(worlds[i]->Get<net::PlayerId>(crate)->Value, 7);
        found += kinds[i].second;
      }
      // The worlds are used for all cases, so the crate has to go. Otherwise those of the first
      // case would be counted again in the later ones.
      worlds[i]->DestroyAll(crates);
    }
    EXPECT_EQ(found, c.worlds) << c.settings;
  }
  for (engine::World* world : worlds) world->Dispose();
}

}  // namespace battle
