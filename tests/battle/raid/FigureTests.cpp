/*
 * Shows one player's figure through the client of another, with the raid running over UDP and the
 * scene in a headless app. The tests change the server's world or send operations on the first
 * player's channel, wait for the change to travel, and then inspect the scene objects linked to
 * the viewer's copies of the entities. Server entities and client entities are different, so each
 * lookup goes through CopyOf. Wait keeps the raid, the client's events and the scene in step.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/character/SwappedItemsListeners.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamagedPartsController.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/WeaponVisualUpdateSystem.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/render/Renderer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

static const core::UniqueId kGuardsVest = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000142");
static const core::UniqueId kKit = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000008");

// The figure of a player, as another player sees it.
class FigureTest : public RunningRaidTest {
 protected:
  // The members are initialized in the order of their declaration: the app comes first, then the
  // watched player joins, then the viewer. This is why players[0] is the owner of the watched
  // character throughout the tests.
  FigureTest()
      : RunningRaidTest({.overUdp = true}),
        other(CharacterOf(Join())),
        viewer(Join()),
        items(viewer, *repositories, clientEvents),
        world(viewer.client.GetWorld()) {
    world.SetSingle(net::GlobalGameTime());
    items.EnterWorld(*scope);
    world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
  }
  // Each round is one tick of the raid, then the delivery of the client's queued events, then one
  // frame of the scene. Visuals that depend on an event can thus appear in the same round. 60
  // rounds make one second.
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
      app.Step(1 / 60.0);
    }
  }
  // Is null until the viewer's copy of the character has a scene object, so tests wait before they
  // use it.
  engine::SceneObject* Figure() { return FindCompanion(world, viewer.client.CopyOf(other)); }

  engine::HeadlessApp app;
  engine::Entity other;
  Player& viewer;
  ClientItems items;
  engine::World& world;
};

TEST_F(FigureTest, FigureIsHiddenUntilItIsDressed) {
  for (int i = 0; i < 200 && !Figure(); ++i) Wait(1);
  ASSERT_TRUE(Figure()) << log.Text();
  const auto& skin = *Figure()->FindChild("Skin")->Find<engine::Renderer>();
  const auto& clothes = *Figure()->Find<EquipmentVisualController>();
  int hidden = 0;
  // Counting starts in the first frame that has a figure. If the skin were visible at once, hidden
  // would stay 0 and the next check would fail.
  for (; hidden < 200 && !skin.IsEnabled(); ++hidden) Wait(1);
  EXPECT_GT(hidden, 0);
  ASSERT_TRUE(skin.IsEnabled()) << log.Text();
  const engine::SceneObject* vest = clothes.GetAttachedVisualFromSlot(items::EquipmentSlotType::AssaultVest);
  ASSERT_TRUE(vest) << log.Text();
  EXPECT_TRUE(vest->IsActiveInHierarchy());
}

TEST_F(FigureTest, FigureWearsAVestSwappedFromTheGround) {
  Wait(200);
  BattleSession& session = raid->BattleSession();
  const int32_t playerId = players[0]->playerIds[0];
  const items::Item* old = session.GetPlayerEquipment(playerId)->GetItemFromSlot(items::EquipmentSlotType::AssaultVest);
  const items::ItemPtr vest = session.ItemsManager().Create(kGuardsVest);
  // The vest is spawned where the character stands, so that it is within reach for the swap.
  World().Create(DroppedItemSpawnRequest{.ItemId = vest->Id(), .Position = PoseOf(World(), other).position});
  Wait(30);
  // Gives an empty name both for a missing vest and for one that is attached but hidden, so the
  // checks below also demand that it is visible.
  const auto worn = [&] {
    const auto* clothes = Figure()->Find<EquipmentVisualController>();
    const engine::SceneObject* visual = clothes->GetAttachedVisualFromSlot(items::EquipmentSlotType::AssaultVest);
    return visual && visual->IsActiveInHierarchy() ? visual->Name() : "";
  };
  EXPECT_EQ(worn(), "ChestRig") << log.Text();
  // The swap goes through the player's own channel, as a request from that player's client would.
  players[0]->channel.Processor().Send(items::SwapItemsOperation(vest->Id(), old->Id(), true), nullptr);
  Wait(120);
  EXPECT_EQ(worn(), "GuardRig") << log.Text();
  // The server knows the entity by the item's id, and the viewer's copy of it must have a visual
  // of its own.
  const engine::Entity lying = viewer.client.CopyOf(session.SceneObjectManager().FindItemEntity(old->Id()));
  EXPECT_TRUE(FindCompanion(world, lying)) << "the old vest lies on the ground instead";
}

TEST_F(FigureTest, ANewArmLooksWhole) {
  Wait(200);
  auto* damage = Figure()->Find<DamagedPartsController>();
  damage->InitializeOnlyData();
  // The link ties the controller of the viewer's figure to the character's copy, so that changes
  // of its body parts can reach the figure.
  world.Add(viewer.client.CopyOf(other), DamagedPartsControllerLink{damage, {}});
  const engine::SceneObject& charred = *Figure()->FindChild("LowerArm_L")->FindChild("Charred");
  // Part 1 is the one shown by LowerArm_L. It is burnt on the server only, so the viewer's figure
  // can learn of it only through the network.
  BodyPart& arm = *FindBodyPart(*World().Get<BodyPartsList>(other), 1);
  arm.State.Health = 0;
  arm.State.Status = items::BodyPartStatus::Disabled;
  Wait(60);
  EXPECT_TRUE(charred.IsActiveSelf()) << log.Text();

  BattleSession& session = raid->BattleSession();
  // The listener has to run before the first exchange, as it carries swapped items over to the
  // character's body parts.
  BodyPartReplacementListener replacements(events, session);
  replacements.Start();
  // Swaps the current arm for another of the same template with the given health. The old id is
  // read anew in each call, because the previous exchange has changed it.
  const auto exchange = [&](float health) {
    const core::UniqueId old = FindBodyPart(*World().Get<BodyPartsList>(other), 1)->ItemId;
    const items::ItemPtr found = session.ItemsManager().Create(session.ItemsManager().Find(old)->TemplateId());
    // This is a copy of the state, so it has to be set on the component again after the change.
    items::BodyPartState state = found->GetComponent<items::BodyPartComponent>()->BodyPartState();
    state.SetHealth(health, state.MaxHealth);
    found->GetComponent<items::BodyPartComponent>()->Set(state);
    World().Create(DroppedItemSpawnRequest{.ItemId = found->Id(), .Position = PoseOf(World(), other).position});
    Wait(30);
    players[0]->channel.Processor().Send(items::SwapItemsOperation(found->Id(), old, true), nullptr);
    Wait(120);
    // Without this check the first exchange would prove nothing: the arm looks charred before it
    // and after it.
    EXPECT_EQ(FindBodyPart(*World().Get<BodyPartsList>(other), 1)->ItemId, found->Id());
  };
  exchange(0);
  EXPECT_TRUE(charred.IsActiveSelf()) << "this one is burnt, too";
  exchange(10);
  EXPECT_FALSE(charred.IsActiveSelf());
}

TEST_F(FigureTest, ItemReappearsAfterARefusedPickUp) {
  BattleSession& session = raid->BattleSession();
  const int32_t playerId = viewer.playerIds[0];
  items::Equipment& equipment = *session.GetPlayerEquipment(playerId);
  // The client receives the equipment before the server's slots are emptied below.
  items.Equip(equipment);
  // The server refuses the pick-up: the player has no container left.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) equipment.RemoveItemFromSlot(slotIndex);
  const items::ItemPtr thing = session.ItemsManager().Create(kKit);
  World().Create(
      DroppedItemSpawnRequest{.ItemId = thing->Id(), .Position = PoseOf(World(), CharacterOf(viewer)).position});
  Wait(60);
  const engine::Entity lying = session.SceneObjectManager().FindItemEntity(thing->Id());
  const engine::Entity seen = viewer.client.CopyOf(lying);
  ASSERT_TRUE(FindCompanion(world, seen)) << log.Text();

  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  // Two ticks ahead of what the viewer sees now. If the interpolation is at tick 100, the pick-up
  // is at 102 and the item is due back at 113.
  const uint32_t tick = time.InterpolationTick + 2;
  // The same interaction is added on both sides, each with the entities of its own world: the
  // client hides the item early, and the server decides.
  for (const auto& [side, entity, character] :
       {std::tuple(&World(), lying, CharacterOf(viewer)), {&world, seen, viewer.client.CopyOf(CharacterOf(viewer))}})
    side->Add(
        entity,
        Interaction{
            .CharacterEntity = character, .PlayerId = playerId, .Action = InteractionAction::kPickUp, .Tick = tick});
  for (int i = 0; i < 60; ++i) {
    Wait(1);
    // The time is a reference to the world's singleton and so advances with each round. Until the
    // 11th tick after the pick-up the item must be hidden and unusable, and from then on it must
    // be both visible and usable.
    const bool isBack = time.InterpolationTick >= tick + 11;
    EXPECT_EQ(FindCompanion(world, seen)->IsActiveInHierarchy(), isBack) << i;
    EXPECT_EQ(world.Get<InteractiveObject>(seen)->InteractableOnClient, isBack) << i;
  }
  EXPECT_TRUE(World().Exists(lying));
}

TEST_F(FigureTest, TheDeadDropTheVeryWeaponThatTheyHeld) {
  Wait(200);
  const engine::Entity weapon = world.Get<WeaponLink>(viewer.client.CopyOf(other))->Value;
  engine::SceneObject* model = FindCompanion(world, weapon);
  ASSERT_TRUE(model && model->IsBelow(*Figure())) << log.Text();
  const engine::SceneObject& scope = *Instantiate(app.LoadTemplate("Items/Scope"), model);
  auto& visual = *model->Find<WeaponVisual>();
  // The scope was attached by hand, so the event is raised by hand, too, for the visual to take
  // notice of it.
  visual.OnAssetsLoaded.Raise();
  visual.EnableSightVisualChange = true;
  // The system would lower the sight, as the character doesn't aim.
  world.Find<WeaponVisualUpdateSystem>()->SetEnabled(false);
  visual.SetGripMode(WeaponGripMode::AimDownSight);
  World().Create(DamageEvent{.Target = other,
                             .Tick = World().Tick(),
                             .Direction = {0, 0, 1},
                             .DamageData = {.InstantKill = true, .Damage = 500}});
  Wait(60);
  const engine::EntityQuery dropped = world.NewQuery().All<DroppedItem, HybridCompanionLink>();
  ASSERT_FALSE(dropped.IsEmpty()) << log.Text();
  // The same scene object is expected, not an equal one: the model passes from the hand to the
  // dropped item.
  EXPECT_EQ(FindCompanion(world, dropped.First()), model);
  EXPECT_FALSE(model->IsBelow(*Figure()));
  // The mode is the same as before the death, but now that the weapon lies on the ground it must
  // not switch the scope to its aiming look.
  visual.SetGripMode(WeaponGripMode::AimDownSight);
  EXPECT_TRUE(scope.FindChild("Outside")->IsActiveSelf()) << "a dropped scope shows its outside";
}

}  // namespace battle
