/*
 * Loads a small shelter scene and checks which of its objects are visible, outlined or marked as
 * modules are built, viewed and selected. The fixture joins a ShelterModulesVisual to a real
 * ShelterModulesManager, event manager and alert manager through a scope. Tests either call the
 * visual directly or publish events, which take effect when the queue is processed, and then
 * compare the names of the active objects. A second account behind metaSide supplies the shelter
 * that the client's own account and modules start from.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/home/ShelterModuleLink.h"
#include "battle/rules/home/ShelterModulesVisual.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/Register.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/World.h"
#include "engine/entity/Worlds.h"
#include "engine/scene/Project.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyNotificationManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/ShelterMetaSide.h"

namespace battle {

namespace {

using core::UniqueId;
using engine::SceneObject;
using items::ShelterModuleComponent;
using meta::kTestFoundation;

// A block with a module at level 1, which every test account has, and a block with a module that isn't built.
constexpr std::string_view kScene = R"({"format": 1, "objects": [{"name": "Shelter",
  "components": [{"type": "ShelterModulesVisual", "_baseModuleCamera": {"ref": "camera"},
    "_viewsWithModuleCameraInteraction": [77],
    "_shelterBlocks": [
      {"_blockRuinedVisuals": {"VisualGroup": [{"ref": "ruin"}]}, "_blockTemplateVisuals": {"VisualGroup": [{"ref": "template"}]},
        "_blockBuildVisuals": {"VisualGroup": [{"ref": "built"}], "HighlightGroup": [{"ref": "level1"}, null]},
        "Collider": {"ref": "box"}, "ModulesVisual": [{"ref": "module"}]},
      {"_blockRuinedVisuals": {"VisualGroup": [{"ref": "ruin2"}]}, "_blockTemplateVisuals": {"VisualGroup": [{"ref": "template2"}]},
        "_blockBuildVisuals": {"VisualGroup": [{"ref": "built2"}], "HighlightGroup": [{"ref": "built2"}]},
        "Collider": {"ref": "box"}, "ModulesVisual": [{"ref": "module2"}]}],
    "_modulesVisuals": [{"ref": "module"}, {"ref": "module2"}],
    "_modulesGuidelines": [{"_moduleFoundationStringId": "00000000-0000-0000-0002-000000000002",
      "ShelterModuleGuideline": {"ref": "mark"}}]}],
  "children": [
    {"id": "camera", "name": "Camera"}, {"id": "mark", "name": "Mark"},
    {"id": "ruin", "name": "Ruin"}, {"id": "template", "name": "Template", "active": false}, {"id": "built", "name": "Built"},
    {"id": "ruin2", "name": "Ruin 2"}, {"id": "template2", "name": "Template 2", "active": false}, {"id": "built2", "name": "Built 2"},
    {"name": "Look", "transform": {"position": [3, 0, 1]}, "components": [{"id": "box", "type": "BoxCollider"}]},
    {"name": "Module", "components": [{"id": "module", "type": "ShelterModuleVisual",
        "_moduleFoundationStringId": "00000000-0000-0000-0002-000000000001", "_camera": {"ref": "own"},
        "_levelVisualGroups": [{"ref": "level0"}, {"ref": "level1"}, {"ref": "level2"}]}],
      "children": [{"id": "own", "name": "Own camera"}, {"id": "level0", "name": "0"}, {"id": "level1", "name": "1"}, {"id": "level2", "name": "2"}]},
    {"name": "Module 2", "components": [{"id": "module2", "type": "ShelterModuleVisual",
        "_moduleFoundationStringId": "00000000-0000-0000-0002-000000000002"}]}]}]})";

class ShelterModulesVisualTest : public testing::Test {
 protected:
  ShelterModulesVisualTest() {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    RegisterStageTypes(engine::TypeRegistry::Shared());
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    // The manager has to know the account's modules before the visual is initialized, because the
    // first look of the blocks depends on their levels.
    modules.InitializeFrom(account.Account, metaSide.Context->GetShelterDto());
    modules.SetAccountContext(context);
    // The fixture's address serves as the key under which the destructor unsubscribes. Without
    // that, the event manager would keep a callback into a dying object.
    events.Subscribe<ShelterModuleCameraChangedEventArgs>(
        [this](const auto& event) { cameraChanges.push_back(event.IsActive); }, this);

    app.Assets().AddFile("Shelter", std::string(kScene));
    shelter = Instantiate(app.LoadTemplate("Shelter"));
    visual = shelter->Find<ShelterModulesVisual>();
    engine::ScopeBuilder b;
    b.Instance(modules);
    b.Instance(events);
    b.Instance(alerts).As<meta::IAlertNotificationManager>();
    scope = b.Build();
    // Injection comes before InitializeFrom, which needs the managers from the scope.
    visual->InjectFrom(*scope);
    engine::CommandBuffer commands(world);
    visual->InitializeFrom(commands);
    // Entities recorded by InitializeFrom exist in the world only once the buffer is played.
    commands.Play();
  }
  ~ShelterModulesVisualTest() override {
    // Two tests have already shut the visual down by themselves, so Shutdown has to bear a second
    // call.
    visual->Shutdown();
    events.UnsubscribeByKey(this);
    world.Dispose();
  }

  // The names of the visible objects.
  static std::string Seen(const SceneObject& parent) {
    // Looks at direct children only, in scene order, and ends each name with a comma and a space.
    // That is why the expected strings end the same way.
    std::string names;
    for (size_t i = 0; i < parent.ChildCount(); ++i)
      if (parent.Child(i).IsActiveSelf()) names += parent.Child(i).Name() + ", ";
    return names;
  }
  std::string SeenBlocks() const {
    std::string names;
    // The fixed list keeps the result independent of the order of objects in the scene.
    for (const char* name : {"Ruin", "Template", "Built", "Ruin 2", "Template 2", "Built 2"})
      if (shelter->FindChild(name)->IsActiveSelf()) names += std::string(name) + ", ";
    return names;
  }
  const SceneObject& Module() const { return *shelter->FindChild("Module"); }
  void Publish(const auto& event) {
    events.Publish(event);
    // Publishing only queues an event; processing the queue here lets a test check the effect on
    // the next line.
    events.ProcessEvents(0);
  }
  void FinishBuild(const UniqueId& foundationId, int32_t level) {
    // The level is changed in the item itself before the event's DTO is made from it, so listeners
    // find the same level in the event and in the manager. The module must exist, as the lookup is
    // dereferenced unchecked.
    items::Item& module = *modules.TryGetShelterModuleByFoundationId(foundationId);
    module.GetComponent<ShelterModuleComponent>()->CurrentLevel = level;
    meta::ShelterModuleChangedEventArgs changed;
    changed.ShelterModuleDtos.push_back({items::ItemFactory::CreateDtoFrom(module)});
    Publish(changed);
  }

  // The order of the members matters, since many initializers use those above them: the context
  // needs account and metaSide, the processor needs operations, and modules needs nearly all of
  // these. Destruction runs the other way round, so the scope goes before the managers it hands
  // out.
  engine::HeadlessApp app;
  engine::World& world = engine::Worlds::Create("Home", engine::WorldKind::Client, engine::SystemRegistry());
  core::EventManager events;
  meta::TestDesignData& data = meta::TestDesignData::Get();
  meta::TestAccount metaAccount;
  meta::ShelterMetaSide metaSide{metaAccount};
  meta::TestAccount account;
  const std::shared_ptr<meta::AccountContext> context = [this] {
    // The shelter item has to be in the account before MakeContext is called on it.
    account.ShelterItem =
        items::ItemFactory::CreateOrUpdateInstance(account.Items, metaSide.Context->GetShelterDto(), true);
    return account.MakeContext();
  }();
  std::shared_ptr<items::ItemsOperationContext> operations = meta::ItemsOperationContextFactory::Create(*context, data);
  items::NonAuthoritativeItemsOperationProcessor processor{*operations};
  const meta::QuestManagerUtils::QuestChecker quests{data.Quests, account.Quests};
  meta::ShelterModulesManager modules{
      {metaSide, data.Foundations, data.Blocks, account.Items, processor, events, quests}};
  meta::LobbyNotificationManager notifications{metaSide, events};
  meta::AlertNotificationManager alerts{events, notifications};
  std::unique_ptr<engine::Scope> scope;
  std::vector<bool> cameraChanges;
  SceneObject* shelter = nullptr;
  ShelterModulesVisual* visual = nullptr;
  const UniqueId unbuilt = *UniqueId::Parse("00000000-0000-0000-0002-000000000002");
};

}  // namespace

TEST_F(ShelterModulesVisualTest, BlocksInViewAreOutlinedAndRuinsShowTheirPlan) {
  const int outlined = engine::FindLayer("OutlineAvailable");
  // The object for level 1 is also in the first block's HighlightGroup, so its layer shows whether
  // that block is outlined. The group's second entry is null and must do no harm.
  const SceneObject& built = *Module().FindChild("1");
  EXPECT_EQ(SeenBlocks(), "Built, Ruin 2, ");
  // An unbuilt block in view swaps its ruin for the template. As soon as another block is in view,
  // the ruin comes back.
  visual->UpdateHighlightedBlock(unbuilt);
  EXPECT_EQ(SeenBlocks(), "Built, Template 2, ");
  visual->UpdateHighlightedBlock(kTestFoundation);
  EXPECT_EQ(SeenBlocks(), "Built, Ruin 2, ");
  EXPECT_EQ(built.Layer(), outlined);
  // An empty id means that no block is in view, which puts the layer back to 0.
  visual->UpdateHighlightedBlock({});
  EXPECT_EQ(built.Layer(), 0);

  // The module in view is finished: the player sees it at once.
  visual->UpdateHighlightedBlock(unbuilt);
  // The block is still highlighted when its module is finished, so the new object has to appear in
  // place of the template and be outlined at once, without another call to UpdateHighlightedBlock.
  FinishBuild(unbuilt, 1);
  EXPECT_EQ(SeenBlocks(), "Built, Built 2, ");
  EXPECT_EQ(shelter->FindChild("Built 2")->Layer(), outlined);
}

TEST_F(ShelterModulesVisualTest, ModulesShowTheirLevel) {
  // All three level objects are active in the scene's JSON, so initializing the visual is what
  // leaves just the one for level 1.
  EXPECT_EQ(Seen(Module()), "1, ");
  FinishBuild(kTestFoundation, 2);
  EXPECT_EQ(Seen(Module()), "2, ");
  // Levels outside the three groups are clamped: -1 shows group 0, and 5 shows the last one, 2.
  for (const auto& [level, seen] : {std::pair(-1, "0, "), {0, "0, "}, {5, "2, "}}) {
    visual->GetModuleVisual(kTestFoundation)->UpdateModuleVisual(level);
    EXPECT_EQ(Seen(Module()), seen) << level;
  }
}

TEST_F(ShelterModulesVisualTest, SelectedModulesShowTheirNextLevelToTheirOwnCamera) {
  using Window = meta::UiWindowInteractEventArgs;
  using Selected = meta::ShelterModuleInfoSelectedEventArgs;
  Publish(Selected(kTestFoundation));
  EXPECT_EQ(Seen(Module()), "1, ") << "no screen about modules is open";
  // 77 is the view listed in the scene under _viewsWithModuleCameraInteraction, so opening it
  // turns on the shared module camera.
  Publish(Window(77, meta::UiWindowInteractionType::Open));
  EXPECT_TRUE(shelter->FindChild("Camera")->IsActiveSelf());
  Publish(Selected(kTestFoundation));
  // The step gives the selection a frame to take effect before the objects are compared.
  app.Step();
  // Without a level of its own, the selection shows the one after the current: 1 + 1 = 2. The next
  // selection names level 0 and gets exactly that.
  EXPECT_EQ(Seen(Module()), "Own camera, 2, ");
  Publish(Selected(kTestFoundation, 0));
  app.Step();
  EXPECT_EQ(Seen(Module()), "Own camera, 0, ");
  Publish(Window(77, meta::UiWindowInteractionType::Close));
  EXPECT_EQ(Seen(Module()), "1, ");
  EXPECT_FALSE(shelter->FindChild("Camera")->IsActiveSelf());
  // Two selections were made while the window was open, yet the camera was reported only once as
  // on and once as off.
  EXPECT_EQ(cameraChanges, (std::vector{true, false}));

  // The module now has level 2, the highest with an object, so the selection has no next level to
  // show and stays at 2.
  FinishBuild(kTestFoundation, 2);
  Publish(Window(77, meta::UiWindowInteractionType::Open));
  Publish(Selected(kTestFoundation));
  app.Step();
  EXPECT_EQ(Seen(Module()), "Own camera, 2, ") << "the module has no higher level";

  // The window is still open here, so Shutdown itself has to undo the selection and turn the
  // cameras off.
  visual->Shutdown();
  EXPECT_EQ(Seen(Module()), "2, ");
  EXPECT_FALSE(shelter->FindChild("Camera")->IsActiveSelf()) << "the next home begins with the player's own view";
  // The report that the camera is off waits in the queue after Shutdown and reaches the listener
  // only now.
  events.ProcessEvents(0);
  EXPECT_FALSE(cameraChanges.back()) << "the characters of a client that loses the scene stay hidden";
}

TEST_F(ShelterModulesVisualTest, PlayersFindBlocksByTheirFirstModule) {
  const meta::IShelterBlock* block = modules.GetBlockFromModuleId(unbuilt);
  ASSERT_TRUE(block);
  EXPECT_EQ(block->GetModuleUniqueIds(), std::vector{unbuilt});
  std::vector<UniqueId> found;
  // The world has no systems, so the entities found here come from the command buffer that the
  // constructor played.
  Each(world.NewQuery().All<ShelterModuleLink, HybridCompanionLink>(), [&](engine::Entity entity) {
    if (world.Get<InteractiveObject>(entity)->InteractableOnClient)
      found.push_back(world.Get<ShelterModuleLink>(entity)->Id);
  });
  EXPECT_EQ(found, (std::vector{kTestFoundation, unbuilt})) << "a block without an object has no entity";
  visual->Shutdown();
  EXPECT_FALSE(modules.GetBlockFromModuleId(unbuilt)) << "blocks are forgotten with their scene";
}

TEST_F(ShelterModulesVisualTest, QuestsMarkTheirModules) {
  const SceneObject& mark = *shelter->FindChild("Mark");
  // The scene's JSON doesn't make the mark inactive, so initializing the visual must have hidden
  // it.
  EXPECT_FALSE(mark.IsActiveSelf());
  const meta::QuestShelterModuleGuidelineData guideline;
  // The target is the module that the scene's guideline entry names, which ties this alert to the
  // mark. The same pointer is used to take the alert back.
  const auto alert = std::make_shared<meta::QuestShelterModuleGuidelineNotificationData>(
      meta::QuestGuidelineInfo(), guideline, meta::ShelterModuleTarget{.ShelterModuleFoundationId = unbuilt});
  alerts.ActivateAlert(alert);
  events.ProcessEvents(0);
  EXPECT_TRUE(mark.IsActiveSelf());
  alerts.DeactivateAlert(alert);
  events.ProcessEvents(0);
  EXPECT_FALSE(mark.IsActiveSelf());
}

}  // namespace battle
