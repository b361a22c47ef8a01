/*
 * Checks how entities gain, share, hand over and lose companion scene objects, using a real world
 * and a headless app. A test creates entities with request components, runs frames, and then looks
 * at the link component through which an entity reaches its companion. The fixture's frame step
 * updates the world before the app, so a companion that needs an asset appears a frame later than
 * one that needs none. World, system pointer, asset files and log are shared through the fixture,
 * which is built anew for each test.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

using engine::Entity;

struct HybridCompanionTest : testing::Test {
  HybridCompanionTest() {
    HybridCompanionSystem::RegisterConfigVars(configVars);
    engine::RegisterBridgeSystems(registry);
    registry.Add<HybridCompanionCopyTransformToSceneObjectSystem>();
    app.Assets().AddFile("Crate", R"({"format": 1, "objects": [{"name": "Crate"}]})");
    MakeWorld(engine::WorldKind::Client);
  }
  // The body runs before the members are destroyed, so the world is disposed of while the registry
  // and the app still exist.
  ~HybridCompanionTest() override { world->Dispose(); }

  // The old world is disposed of before the new one is made, and both pointers are replaced.
  // Entities and companions taken from the earlier world must not be used after this call.
  void MakeWorld(engine::WorldKind kind) {
    if (world) world->Dispose();
    world = &engine::Worlds::Create("Raid", kind, registry);
    system = &world->GetOrCreate<HybridCompanionSystem>();
    world->Initialization().Append(*system);
  }
  // A load asked for during the update is completed in the app's step, so its result is first seen
  // by the update of the next call. Tests with the crate asset therefore need two calls before a
  // companion exists.
  void Frame() {
    world->Update(0.02);
    app.Step();
  }

  Entity MakeCrate(const HybridCompanionReusable& reusable = {}) {
    return world->Create(HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, "Crate"}, reusable);
  }
  // Null covers two cases, an entity without a link and a link without a companion. Use CountLinks
  // or Has where the difference matters.
  engine::SceneObject* CompanionOf(Entity entity) const {
    const auto* link = world->Get<HybridCompanionLink>(entity);
    return link ? link->GetCompanion() : nullptr;
  }
  int CountLinks() const { return engine::EntityQuery(world->NewQuery().All<HybridCompanionLink>()).Count(); }

  engine::LogCapture log;
  core::ConfigVarManager configVars;
  engine::HeadlessApp app;
  engine::SystemRegistry registry;
  engine::World* world = nullptr;
  HybridCompanionSystem* system = nullptr;
};

TEST_F(HybridCompanionTest, FewCompanionsAreMadeInOneFrame) {
  std::vector<Entity> crates(8);
  for (Entity& crate : crates) crate = MakeCrate();
  Frame();  // loads the crate
  EXPECT_EQ(CountLinks(), 0);
  Frame();
  // At most five companions are made in a frame, so eight crates need two frames after the load:
  // 5, then 5 + 3 = 8.
  EXPECT_EQ(CountLinks(), 5);
  Frame();
  EXPECT_EQ(CountLinks(), 8);
  EXPECT_EQ(app.Assets().ReadCount("Crate"), 1);

  // Seven owners go, but crates[0] still has its companion, and that is enough to keep the asset
  // loaded.
  for (size_t i = 1; i < crates.size(); ++i) world->Destroy(crates[i]);
  Frame();
  EXPECT_TRUE(HybridCompanionSystem::IsAssetLoaded("Crate"));
  world->Destroy(crates[0]);
  Frame();
  EXPECT_FALSE(HybridCompanionSystem::IsAssetLoaded("Crate")) << "the crate is unloaded with its last companion";
}

TEST_F(HybridCompanionTest, CompanionAndEntityFollowEachOther) {
  // This entity is created without a Position, yet one is read from it below, after its companion
  // has been moved.
  const Entity led = world->Create(HybridCompanion{TransformationCopyType::SceneObjectToEntity});
  const Entity leader = world->Create(HybridCompanion(), engine::Position{{1, 2, 3}});
  Frame();
  // The first frame has to run before this line, because the companion doesn't exist until then
  // and the pointer would be null.
  CompanionOf(led)->GetTransform().SetPosition({4, 5, 6});
  Frame();
  EXPECT_EQ(CompanionOf(leader)->Position(), (engine::Vec3{1, 2, 3}));
  EXPECT_EQ(world->Get<engine::Position>(led)->value, (engine::Vec3{4, 5, 6}));
  EXPECT_THROW(CopyTransformUtils::SetCopyTransform(led, static_cast<TransformationCopyType>(2), *world),
               engine::Error);
}

TEST_F(HybridCompanionTest, AFailedLoadLeavesTheEntityWithoutCompanion) {
  // The load stays open until FailLoad ends it, so the entity is already waiting when the failure
  // arrives.
  app.Assets().Hold("Crate");
  const Entity crate = MakeCrate();
  Frame();
  app.FailLoad("Crate");
  // Three frames pass, and the error count is still 2 afterwards, so a failed request isn't
  // reported again in every frame.
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(CompanionOf(crate), nullptr);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 2) << "the load and the companion have an error each";
}

TEST_F(HybridCompanionTest, ReusableCompanionPassesToTheNextOwner) {
  const HybridCompanionReusable request{.ReusableAssetAddress = "Crate", .ReusableVisualId = core::UniqueId::New()};
  for (const bool isKept : {true, false}) {
    SCOPED_TRACE(isKept);
    const Entity owner = MakeCrate(request);
    Frame();
    Frame();
    // A Ref turns false when its object is destroyed, which lets the round without keeping ask
    // about the object after it is gone. A plain pointer couldn't tell.
    const engine::Ref<engine::SceneObject> object = CompanionOf(owner);
    ASSERT_TRUE(object);
    const Entity next = MakeCrate(request);
    Frame();
    EXPECT_EQ(CompanionOf(next), nullptr) << "the next owner waits for the companion";

    // This has to come before Destroy, while the owner still exists. With it the same object
    // passes to the waiting entity; without it the object goes with its owner and the waiting
    // entity stays without one.
    if (isKept) system->DontDestroyHybridCompanion(owner);
    world->Destroy(owner);
    Frame();
    Frame();
    EXPECT_EQ(system->IsReusableVisualExists(request.ReusableVisualId), isKept);
    EXPECT_EQ(CompanionOf(next), isKept ? object.Get() : nullptr);
    EXPECT_EQ(static_cast<bool>(object), isKept);
    // Both rounds use the same ReusableVisualId, so the companion kept in the first must be gone
    // before the second begins.
    world->Destroy(next);
    Frame();
  }
}

TEST_F(HybridCompanionTest, CompanionCanBeTakenFromItsOwner) {
  HybridCompanionReusable request{.ReusableAssetAddress = "Crate", .ReusableVisualId = core::UniqueId::New()};
  const Entity owner = MakeCrate(request);
  Frame();
  Frame();
  engine::SceneObject* object = CompanionOf(owner);
  // Naming the present owner and forcing the unlink lets the new entity take the companion within
  // one frame, though the owner is still alive. Without them it would wait, as in the test above.
  request.VisualOwner = owner;
  request.ForceUnlinkFromOwner = true;
  const Entity next = MakeCrate(request);
  Frame();
  EXPECT_EQ(CompanionOf(owner), nullptr);
  EXPECT_EQ(CompanionOf(next), object);
  world->Destroy(owner);
  Frame();
  Frame();
  EXPECT_EQ(CompanionOf(next), object) << "the companion no longer belongs to the old owner";
}

TEST_F(HybridCompanionTest, BorrowedLinksGoWithTheOwner) {
  const Entity owner = world->Create(HybridCompanion());
  Frame();
  engine::SceneObject& object = *CompanionOf(owner);
  // The borrower is linked to an object that it doesn't own, and the second component names the
  // entity whose life decides how long the link may last.
  const Entity borrower = world->Create(HybridCompanionLink(object), HybridCompanionUnsafeLink{&object, owner, {}});
  Frame();
  EXPECT_EQ(CompanionOf(borrower), &object);
  world->Destroy(owner);
  Frame();
  // The test never destroys the borrower, so its link must have been removed because the owner
  // went.
  EXPECT_FALSE(world->Has<HybridCompanionLink>(borrower));
}

TEST_F(HybridCompanionTest, CopiedObjectsOfTheSceneAreSwitchedOff) {
  for (const bool disableClone : {false, true}) {
    engine::SceneObject& source = engine::CreateObject("Lamp");
    source.GetTransform().SetPosition({1, 2, 3});
    const Entity entity = world->Create(
        HybridCompanionDuplicateSceneObject{TransformationCopyType::SceneObjectToEntity, &source, disableClone});
    Frame();
    EXPECT_FALSE(source.IsActiveSelf());
    // The source is switched off in both rounds, but its copy is active unless disableClone is
    // set.
    EXPECT_EQ(CompanionOf(entity)->IsActiveSelf(), !disableClone);
    EXPECT_EQ(CompanionOf(entity)->Position(), source.Position());
  }
}

TEST_F(HybridCompanionTest, ServerCompanionsAreHeadless) {
  for (const auto kind : {engine::WorldKind::Client, engine::WorldKind::Server}) {
    // The fixture starts with a client world, so each round replaces the world before it creates
    // its entity.
    MakeWorld(kind);
    const Entity entity = world->Create(HybridCompanion());
    Frame();
    EXPECT_EQ(CompanionOf(entity)->IsHeadless(), kind == engine::WorldKind::Server);
  }
}

TEST_F(HybridCompanionTest, MapObjectsConfigureTheirCompanions) {
  RegisterStageTypes(engine::TypeRegistry::Shared());
  // The argument continues the type name begun in the JSON, closes its quote and may add fields.
  // It also serves as the file name, so each variant gets a file of its own.
  const auto convert = [&](const std::string& component) {
    app.Assets().AddFile(component, R"({"format": 1, "objects": [{"name": "Lamp", "id": "lamp", "active": false,
        "components": [{"type": "HybridCompanion)" +
                                        component + "}]}]}");
    return engine::ConvertTemplate(app.LoadTemplate(component), *world);
  };
  const auto address = [](size_t length) {
    return R"(AssetTemplateAuthoring", "_assetAddress": ")" + std::string(length, 'x') + '"';
  };
  // An address of 125 characters is the longest accepted. One more gives no component and one
  // error, and the count of 1 also shows that the first conversion logged none.
  EXPECT_TRUE(world->Has<HybridCompanionAssetTemplate>(convert(address(125))));
  EXPECT_FALSE(world->Has<HybridCompanionAssetTemplate>(convert(address(126))));
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);

  const std::string object = R"(SceneObjectAuthoring", "_companion": {"ref": "lamp"})";
  // The object in the file has "active": false, and DisableClone is expected to follow that.
  const Entity copied = convert(object + R"(, "_createCompanionDuplicate": true)");
  EXPECT_TRUE(world->Get<HybridCompanionDuplicateSceneObject>(copied)->DisableClone)
      << "the duplicate has the settings of its object";
  const Entity linked = convert(object + R"(, "_addLocalRenderBounds": true)");
  // Without the duplicate flag the entity is linked to the authored object itself, and the link is
  // there straight after conversion, with no frame in between.
  EXPECT_EQ(CompanionOf(linked)->Name(), "Lamp");
  EXPECT_TRUE(world->Has<LocalRenderBounds>(linked));
}

TEST_F(HybridCompanionTest, ManuallyLinkedCompanionKeepsItsScale) {
  engine::SceneObject& object = engine::CreateObject("Trail");
  object.GetTransform().SetLocalScale({2, 2, 2});
  // The entity has a position but no scale component, so copying a whole transform would lose the
  // object's scale of 2. Only the position may reach it.
  world->Create(engine::Position{{1, 2, 3}}, engine::WorldMatrix(), HybridCompanionLink(object),
                HybridCopyTransformToSceneObject());
  Frame();
  EXPECT_EQ(object.Position(), (engine::Vec3{1, 2, 3}));
  EXPECT_EQ(object.GetTransform().LocalScale(), (engine::Vec3{2, 2, 2}));
}

}  // namespace battle
