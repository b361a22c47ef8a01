/*
 * Plays short scenes on the depot's map and checks what the rules, the bots and the screens make
 * of them. Typically a test brings the player to a spot, lets time pass, turns the view to an
 * object and waits until the action list says the expected text; only then does it invoke an
 * action. Effects take several steps to arrive, so they are awaited with StepUntil and not read at
 * once. World() and Client().World() are separate worlds with entities and items of their own, and
 * some tests change or compare both.
 */
#include <algorithm>
#include <cmath>

#include "MapFixture.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/rules/zones/ExitZones.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/ExchangeItemOperation.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "net/world/PlayerComponents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/NavMeshPathRefiner.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/CrosshairController.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/screens/UiManager.h"
#include "ui/voices/NpcMessageController.h"

namespace app {

// Tests the depot's doors, machines and exits.
class DepotTest : public MapTest {
 protected:
  DepotTest() : MapTest("Scenes/Depot.scene", 3) {}
  // TheAlarmLeverIsOfferedOnlyUntilItIsPulled pulls the same object 104 through the action list;
  // here the lever is only a means, so it is used directly.
  void PullAlarmLever() { Use(104, {-11.6f, 0, -27}); }
  // This only creates the event. The guard is still alive when it returns, so callers let seconds
  // pass before they look for the body or the fallen weapon.
  void Kill(Entity guard) {
    World().Create(battle::DamageEvent{.Target = guard,
                                       .Assaulter = Player(),
                                       .Tick = World().Tick(),
                                       .DamageData = {.InstantKill = true, .Damage = 500}});
  }
  // Kills a guard beside the player, and opens the body.
  void SearchABody() {
    // The called guard is armed and close by, and the player has to outlive it until the damage
    // event is handled.
    MakePlayerImmortal();
    const Vec3 place{-15.4f, 0, 13.4f};
    Bring(place);
    const Entity guard = Call(1, 1, place + Vec3{-1.5f, 0, 0});
    Kill(guard);
    Pass(4);
    // The pose is read after the four seconds, because the view has to meet the body where it lies
    // and not where the guard stood.
    LookAt(PoseOf(World(), guard).position);
    // A failed ASSERT leaves only this method and the calling test goes on. Callers therefore wait
    // for the opened screen or its slots themselves before they use them.
    ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Search the body"); })) << log.Text();
    Actions().InvokeAction(0);
  }
};

TEST_F(DepotTest, TheAlarmOpensAnExitCallsGuardsAndHurts) {
  EXPECT_FALSE(IsOpen(5));
  const float health = Health();
  PullAlarmLever();
  // One wait holds all three conditions, so the open exit, the lost health and the six bots have
  // to be true in the same step.
  EXPECT_TRUE(StepUntil([&] { return IsOpen(5) && Health() < health && CountBots() == 6; })) << log.Text();
  // Guards have to come from elsewhere: at the step in which six were counted, each must be more
  // than 15 m from the player.
  Each(World().NewQuery().All<battle::CharacterBotOwner>(),
       [&](Entity bot) { EXPECT_GT(Distance(PoseOf(World(), bot).position, PoseOf(World(), Player()).position), 15); });
  EXPECT_TRUE(StepUntil([] { return IsMessage("Alarm. The emergency exit is open. Guards are on their way."); }));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, ""), 0) << log.Text();
}

TEST_F(DepotTest, TheAlarmLeverIsOfferedOnlyUntilItIsPulled) {
  Bring({-11.6f, 0, -26.8f});
  Pass(1);
  LookAt({-11.6f, 1.2f, -27.7f});
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Live alarm lever, exit 5"); })) << log.Text();
  Actions().InvokeAction(0);
  EXPECT_TRUE(StepUntil([&] { return IsOpen(5); })) << log.Text();
  EXPECT_TRUE(StepUntil([] { return !Actions().IsVisible(); }));
  // The lever's state is read only after another 25 seconds, so a lever that became usable again
  // in that time would be noticed.
  Pass(25);
  const Entity lever = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(104);
  EXPECT_TRUE(World().Get<battle::InteractiveObject>(lever)->IsDisabled) << "a second pull would do nothing";
}

TEST_F(DepotTest, TheWayThatPlayersSeeFollowsTheOfficesStairs) {
  Pass(0.5f);
  const ui::NavMeshPathRefiner refiner{
      .CollisionWorld = World().Physics().Collisions(), .RefineMaxDistance = 12, .SamplingStep = 1};
  const std::vector<Vec3> way = refiner.Execute({{10.5f, 3.2f, 12.3f}, {9.75f, 0.05f, 6}});
  // The two ends lie about 6.3 m apart on the ground. With a sampling step of 1 the way needs
  // points in between; the bare ends would be only two.
  EXPECT_GT(way.size(), 5);
  // Each point may lie less than 6 cm above the one before it, which allows for small unevenness
  // but not for a way that climbs a stair.
  for (size_t i = 1; i < way.size(); ++i) EXPECT_LT(way[i].y, way[i - 1].y + 0.06f) << "the way leads down";
}

TEST_F(DepotTest, TheGuardHousesLadderLeadsUpAndDown) {
  // Takes the ladder through its action and holds the key until the player is off it again. An
  // ASSERT that fails in here ends only this climb, and the height checked after the call then
  // shows that the player hasn't got there.
  const auto climb = [&](Vec3 start, Vec3 ladder, const char* key) {
    Bring(start);
    Pass(1);
    LookAt(ladder);
    ASSERT_TRUE(StepUntil([] { return Actions().IsVisible(); })) << log.Text();
    Actions().InvokeAction(0);
    const auto isOnLadder = [&] {
      return battle::LocomotionUtils::IsOnLadder(World().Get<battle::LocomotionState>(Player())->Phase);
    };
    // The key may go down only when the player is on the ladder, since before that it would make
    // the player walk away from it.
    ASSERT_TRUE(StepUntil(isOnLadder)) << log.Text();
    host.Key(key, true);
    EXPECT_TRUE(StepUntil([&] { return !isOnLadder(); }));
    // Without the release, the key for going up would still be held during the second climb,
    // against the one for going down.
    host.Key(key, false);
  };
  climb({-0.4f, 0, -20}, {-1.2f, 1.5f, -20}, "<Keyboard>/w");
  EXPECT_GT(PoseOf(World(), Player()).position.y, 2.9f);
  climb({-2.2f, 3.1f, -20}, {-1, 3, -20}, "<Keyboard>/s");
  EXPECT_LT(PoseOf(World(), Player()).position.y, 0.3f);
}

TEST_F(DepotTest, ARepairKitInTheSafePocketWorksWhenTheOneAtHandIsUsedUp) {
  Pass(1);
  // The callback decides where the new kit goes. It first wears down the kit in the kit slot, then
  // puts the new one into the container of the safe stash, so two kits are carried and only the
  // hidden one has charges.
  const items::ItemPtr full = Give("008", [](items::Equipment& equipment, items::Item& kit) {
    equipment.GetItemFromSlot(items::EquipmentSlotType::RepairKitSlot)
        ->GetComponent<items::DurabilityComponent>()
        ->Decrease(1000);
    return equipment.GetItemFromSlot(items::EquipmentSlotType::SafeStash)->Container()->AddItem(kit);
  });
  const auto* charges = full->GetComponent<items::DurabilityComponent>();
  // Both values are taken before the barrel does its harm, as the waits below compare with them.
  const float allCharges = charges->Durability(), health = Health();
  Bring({-21, 0, -13.5f});  // beside the leaking barrel
  EXPECT_TRUE(StepUntil([&] { return Health() < health; })) << log.Text();
  // This corner is almost 14 m from the barrel, so the vapour no longer hurts the player while the
  // kit is being used.
  Bring({-25, 0, -25});
  Pass(1);
  host.Key("<Keyboard>/y", true);
  EXPECT_TRUE(StepUntil([&] { return charges->Durability() < allCharges; })) << log.Text();
}

TEST_F(DepotTest, ABatteryOpensAGateAndTakesTheSurgeOfTheAlarm) {
  EXPECT_FALSE(IsOpen(6));
  const items::ItemPtr battery = Give("240");
  EXPECT_TRUE(StepUntil([&] { return IsOpen(6); })) << log.Text();
  const auto* condition = battery->GetComponent<items::ConditionComponent>();
  // The charge is read after the exit has opened, so anything the opening may cost is not counted
  // as part of the surge.
  const float charge = condition->Value();
  const Vec3 locker{-9.6f, 0.8f, -27.2f};
  // With nothing near the locker beforehand, the single item found there later must have come with
  // the alarm.
  EXPECT_EQ(CountItemsNear(locker), 0);
  PullAlarmLever();
  EXPECT_TRUE(StepUntil([&] { return CountItemsNear(locker) == 1; })) << log.Text();
  // The surge takes 2 from the battery: if the charge was 60 before the lever, it now has to be
  // within 0.01 of 58.
  EXPECT_NEAR(condition->Value(), charge - 2, 0.01f);
  EXPECT_FALSE(HasLogged("Synchronization issue")) << log.Text();
}

TEST_F(DepotTest, StoreDoorOpensWithItsKey) {
  // Uses the door and returns its state half a second later, ten steps of 0.05, so that a door in
  // motion has time to reach its next state. State 3 is the locked door and 2 the open one.
  const auto stateAfterUse = [&] {
    const Entity door = Use(105, {-23, 0, -5});
    for (int i = 0; i < 10; ++i) host.Step(0.05);
    return World().Get<battle::InteractiveObject>(door)->CurrentStateId;
  };
  EXPECT_EQ(stateAfterUse(), 3) << "the door stays locked";
  const items::ItemPtr key = Give("017");
  const float durability = key->GetComponent<items::DurabilityComponent>()->Durability();
  EXPECT_EQ(stateAfterUse(), 2) << "the door opens" << log.Text();
  // Opening costs the key exactly one point. The failed attempt above came before the key was
  // given, so it cannot have used any.
  EXPECT_EQ(key->GetComponent<items::DurabilityComponent>()->Durability(), durability - 1);
}

TEST_F(DepotTest, ADoorIsNotCalledLockedOnceItIsOpen) {
  MakePlayerImmortal();
  const Entity door = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(105);
  Bring({-23, 0, -5});
  Pass(1);
  LookAt(PoseOf(World(), door).position + Vec3{0, 1.2f, 0});
  // The key is handed over while the door is still shut. The list has to go on saying "Locked"
  // until the door is opened, even though the player could now do so.
  Give("017");
  ui::InteractiveObjectActionsListController& actions = Actions();
  ASSERT_TRUE(StepUntil([&] { return IsSaid(actions, "Locked"); }));
  Pass(0.5f);
  actions.InvokeAction(0);
  EXPECT_TRUE(StepUntil([&] { return World().Get<battle::InteractiveObject>(door)->CurrentStateId == 2; }));
  // The text may follow the door's state some steps later, hence a wait of its own.
  EXPECT_TRUE(StepUntil([&] { return !IsSaid(actions, "Locked"); }));
  // The word must not be gone merely because the whole list has been hidden.
  EXPECT_TRUE(actions.IsVisible());
}

TEST_F(DepotTest, WaysToTheExitsPassTheLeakingBarrelAtADistance) {
  constexpr Vec3 kBarrel{-20.7f, 0, -11.75f};
  constexpr float kVapour = 2.1f;  // metres to each side where it hurts
  ai::NavmeshManager navmesh(World());
  // Four corners and five exits make twenty ways, so the barrel is approached from many
  // directions.
  for (const Vec3 corner : {Vec3{-25, 0, -25}, Vec3{25, 0, -25}, Vec3{25, 0, 25}, Vec3{-25, 0, 25}}) {
    for (const Vec3 exit : {Vec3{0, 0, 26}, Vec3{0, 0, -26}, Vec3{-26, 0, 4}, Vec3{26, 0, -4}, Vec3{-15, 0, -26}}) {
      const auto path = navmesh.CalculateNavmeshPath(corner, exit, items::NavmeshLayers::AllAreas, 0);
      // A path without corners would skip the loop below and pass unchecked.
      ASSERT_TRUE(path->IsValid());
      for (size_t i = 1; i < path->Corners.size(); ++i) {
        const Vec3 from = path->Corners[i - 1], way = path->Corners[i] - from;
        // Corners alone are not enough, since a long straight leg can cross the vapour between
        // them. A leg of 30 m is sampled about every 0.3 m.
        for (float share = 0; share <= 1; share += 0.01f) {
          const Vec3 beside = from + way * share - kBarrel;
          // The greater of the two axis distances counts, so the forbidden area is a square with
          // sides of 4.2 m. An offset of (1, 2.5) passes, as 2.5 is above 2.1; one of (2, 2)
          // fails, although it is 2.8 m away.
          ASSERT_GT(std::max(std::abs(beside.x), std::abs(beside.z)), kVapour) << corner.ToString() << exit.ToString();
        }
      }
    }
  }
}

TEST_F(DepotTest, LeakingBarrelHurtsPlayersBesideIt) {
  float health = Health();
  // Measured from the barrel's place in the test above, this is 1.3 m and 1.25 m to the side, well
  // within the 2.1 m of its vapour.
  Bring({-22, 0, -13});
  for (int hit = 0; hit < 3; ++hit) {
    EXPECT_TRUE(StepUntil([&] { return Health() < health; })) << log.Text();
    // Taking the new value each time makes every round ask for a further loss; otherwise the first
    // hit would satisfy all three.
    health = Health();
  }
}

TEST_F(DepotTest, ARobberRunsThroughTheOfficeToStrike) {
  const Vec3 place{16.5f, 0, 12};
  Bring(place);
  const Entity robber = Call(4, 2, {15, 0, 7});
  const auto isStruck = [&] {
    const auto* hit = World().Get<battle::DamageLastHit>(Player());
    // There is no last hit before the first damage, so the pointer is tested first. The hit must
    // be this robber's, and the robber must be within 2 m of the player's place, so harm from
    // anyone else or from afar doesn't count.
    return hit && hit->Assaulter == robber && Distance(PoseOf(World(), robber).position, place) < 2;
  };
  EXPECT_TRUE(StepUntil(isStruck)) << PoseOf(World(), robber).position.ToString() << log.Text();
}

TEST_F(DepotTest, GuardsOpenTheDoorOfTheWorkshop) {
  Bring({22, 0, 22});
  const Entity door = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(101);
  const auto state = [&] { return World().Get<battle::InteractiveObject>(door)->CurrentStateId; };
  // The shut state is read from the map and not written as a number, because only a change matters
  // here.
  const int32_t closed = state();
  // Messages from before the guard's arrival must not count as its getting stuck.
  log.Clear();
  const Entity guard = Call(1, 1, {-16.5f, 0, 11});
  // The player is at the far end of the map, so only the guard can be the one that changes the
  // door.
  EXPECT_TRUE(StepUntil([&] { return state() != closed; })) << log.Text();
  // The guard starts at z = 11 and the doorway lies near z = 7.6. Below 6 it has really passed
  // through and not just opened the door.
  EXPECT_TRUE(StepUntil([&] { return PoseOf(World(), guard).position.z < 6; })) << log.Text();
  EXPECT_FALSE(HasLogged("Ai stuck detected")) << log.Text();
}

TEST_F(DepotTest, BotsPlanNoWayThroughAShutGate) {
  ai::NavmeshManager navmesh(World());
  const Vec3 inside{-5.5f, 0, -20};  // beside the crate
  const auto leadsInside = [&] {
    const auto path = navmesh.CalculateNavmeshPath(
        {-5, 0, -14}, inside, Session().GameplayConstantsData().AISettings.CompatibleNavigationLayers, 0);
    // A valid path may still end at the nearest place that can be reached, in front of the gate.
    // Only one whose last corner is within half a metre of the goal leads inside.
    return path->IsValid() && Distance(path->Corners.back(), inside) < 0.5f;
  };
  EXPECT_TRUE(leadsInside());
  Use(103, {-6, 0, -17});
  // The plan is made anew in each step, until the shut gate has found its way into the navigation
  // data.
  EXPECT_TRUE(StepUntil([&] { return !leadsInside(); }));
  EXPECT_TRUE(StepUntil(leadsInside)) << "the gate opens again by itself";
}

TEST_F(DepotTest, TheLeverOfTheGuardHouseIsOfferedAndShutsItsGate) {
  const Entity gate = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(103);
  battle::InputActions& input = Client().CurrentScope().Get<battle::InputManager>().InputActions();
  // Limits the input to the bindings of the touch screen's group, as if the player had no
  // keyboard, so the list has no key to name.
  input.SetBindingMask(input.TouchScreenScheme().group);
  Bring({-6, 0, -16.6f});
  Pass(1);
  LookAt({-6.05f, 1.2f, -18});
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Gate of the guard house"); })) << log.Text();
  EXPECT_FALSE(IsSaid(Actions(), "E")) << "a touch screen has no keys";
  // Unlike BotsPlanNoWayThroughAShutGate, which uses gate 103 directly, this goes through what the
  // player sees at the lever, and then reads the gate's own state.
  Actions().InvokeAction(0);
  EXPECT_TRUE(StepUntil([&] { return World().Get<battle::InteractiveObject>(gate)->CurrentStateId == 4; }));
}

TEST_F(DepotTest, ThingsFromALockerAreTakenAsSoonAsTheyLieThere) {
  MakePlayerImmortal();
  Pass(1);
  Give("017");
  Bring({-14.1f, 0, 6.5f});
  Pass(1);
  LookAt({-14.1f, 1, 7.7f});
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Supply locker"); })) << log.Text();
  const engine::EntityQuery things = World().NewQuery().All<battle::DroppedItem>();
  // Items may already lie about on the map, so later counts are compared with this one and not
  // with zero.
  const int count = things.Count();
  Actions().InvokeAction(0);
  ASSERT_TRUE(StepUntil([&] { return things.Count() == count + 2; })) << log.Text();
  Pass(1.5f);  // they roll a bit
  // Of all the dropped items only those with a dynamic body are wanted, which tells the two from
  // the locker apart from things that lay there before.
  const engine::EntityQuery fallen = World().NewQuery().All<battle::DroppedItemDynamicBody>();
  ASSERT_EQ(fallen.Count(), 2);
  const Vec3 place = PoseOf(World(), fallen.ToList()[0]).position;
  LookAt(place);
  Pass(0.3f);
  // Deliberately no StepUntil: the action has to be on offer 0.3 seconds after the look, which is
  // what the test is about.
  ASSERT_TRUE(IsSaid(Actions(), "Pick up")) << log.Text();
  Actions().InvokeAction(0);
  Pass(0.5f);
  // Two things fell out and one was taken, so one more than at the start remains.
  EXPECT_EQ(things.Count(), count + 1) << log.Text();
}

TEST_F(DepotTest, ATraderHasGoodsForThePlayer) {
  Bring({12.5f, 0, 15.1f});
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  Look(180, 42);
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Trade"); })) << log.Text();
  EXPECT_TRUE(IsSaid(Actions(), "E")) << "the button's key";
  const auto hasCrosshair = [] {
    return std::ranges::any_of(engine::FindAllInScenes<ui::CrosshairController>(),
                               [](const ui::CrosshairController* crosshair) { return crosshair->IsVisible(); });
  };
  // At the stall the crosshair is hidden; the shot below has to bring it back although the trade
  // is still on offer.
  EXPECT_FALSE(hasCrosshair());
  host.Key("<Mouse>/leftButton", true);
  EXPECT_TRUE(StepUntil(hasCrosshair)) << "the player fights beside the stall";
  host.Key("<Mouse>/leftButton", false);
  Actions().InvokeAction(0);
  const auto hasGoods = [&] {
    bool found = false;
    Each(Client().World().NewQuery().All<battle::DroppedItem, battle::ItemLink>(), [&](Entity entity) {
      const items::Item& item = *Client().World().Get<battle::ItemLink>(entity)->Item;
      // A stall without goods doesn't count: the item must carry the shop component and its
      // container must hold something. The result is gathered with |= because a later entity
      // without goods must not undo an earlier find.
      found |= item.HasComponent<items::ShopTemplateComponent>() && item.Container()->ItemsCount() > 0;
    });
    return found;
  };
  EXPECT_TRUE(StepUntil(hasGoods)) << log.Text();
  EXPECT_TRUE(StepUntil([] { return IsSaid(*engine::FindInScenes<ui::UiManager>(), "In stock"); }));
}

TEST_F(DepotTest, ARepairThatClosesATradersStallGoesOn) {
  MakePlayerImmortal();
  Pass(1);
  const items::ItemPtr kit = Give("025");
  const auto pistolOf = [](engine::World& world) {
    return battle::BattleSessionAccessPoint::Find(world)->GetPlayerEquipment(1)->GetItemFromSlot(
        items::EquipmentSlotType::Handgun);
  };
  const auto condition = [&] { return pistolOf(World())->GetComponent<items::ConditionComponent>()->Value(); };
  // Each world has its own copy of the pistol. Both are worn down to 1, since a change in one
  // alone would leave the two sides in disagreement.
  for (engine::World* world : {&World(), &Client().World()})
    pistolOf(*world)->GetComponent<items::ConditionComponent>()->SetValue(1);
  Bring({12.5f, 0, 15.1f});
  Pass(1);
  Look(180, 42);
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Trade"); })) << log.Text();
  Actions().InvokeAction(0);
  ASSERT_TRUE(StepUntil([] { return IsSaid(*engine::FindInScenes<ui::UiManager>(), "In stock"); }));
  Pass(1);
  // The repair is started on the client while the stall is open. The item ids come from World(),
  // as an item has the same id on both sides.
  battle::BattleSessionAccessPoint::Find(Client().World())
      ->ItemsOperationProcessor()
      .Execute(std::make_shared<items::RestoreConditionContinuousOperation>(pistolOf(World())->Id(), kit->Id()));
  // The condition is read in World(), so the repair has to take effect there and not just on the
  // client.
  EXPECT_TRUE(StepUntil([&] { return condition() > 1; })) << log.Text();
}

TEST_F(DepotTest, TheEquipmentCanBeOpenWhileARifleIsLoaded) {
  MakePlayerImmortal();
  Pass(1);
  // Spare ammunition is removed from both worlds, so that the loose cartridges given below are all
  // there is to load from.
  for (engine::World* world : {&Client().World(), &World()}) {
    const items::Equipment& equipment = *battle::BattleSessionAccessPoint::Find(*world)->GetPlayerEquipment(1);
    for (const auto& [slotIndex, worn] : equipment.GetEquippedItems()) {
      // A firearm is a container too. It is left out, because emptying it would take away what the
      // rifle is to fire first.
      if (!worn.IsContainer() || worn.HasComponent<items::FirearmComponent>()) continue;
      worn.Container()->RemoveAllItems();
    }
  }
  Give("003", [](items::Equipment& equipment, items::Item& cartridges) {
    cartridges.GetComponent<items::StackableComponent>()->SetQuantity(20);
    return equipment.GetItemFromSlot(items::EquipmentSlotType::AssaultVest)->Container()->AddItem(cartridges);
  });
  host.Key("<Mouse>/leftButton", true);
  Pass(4);
  host.Key("<Mouse>/leftButton", false);
  Pass(2);  // the empty rifle is being loaded, which would take many seconds
  // The key stays down for 0.2 seconds, so that some steps see it pressed before it is let go.
  host.Key("<Keyboard>/i", true);
  Pass(0.2f);
  host.Key("<Keyboard>/i", false);
  Pass(1);
  EXPECT_TRUE(IsSaid(*engine::FindInScenes<ui::UiManager>(), "Secondary weapon")) << log.Text();
}

TEST_F(DepotTest, TheWeaponOfADeadGuardFallsToTheSamePlaceForAll) {
  MakePlayerImmortal();
  const Vec3 place{0, 0, -12};
  Bring(place);
  const Entity guard = Call(1, 1, place + Vec3{3, 0, 0});
  Pass(1);
  // The id has to be taken while the guard lives and holds the rifle; it is what identifies the
  // weapon among the dropped items of both worlds.
  const core::UniqueId rifle = World().Get<battle::CharacterState>(guard)->ActiveEquipmentId;
  Kill(guard);
  Pass(6);
  std::vector<Vec3> places;  // each side lets it fall by itself
  for (engine::World* world : {&World(), &Client().World()})
    Each(world->NewQuery().All<battle::DroppedItem, battle::ItemId>(), [&](Entity item) {
      if (world->Get<battle::ItemId>(item)->Value == rifle) places.push_back(PoseOf(*world, item).position);
    });
  // One find per world is expected. The comparison below reads both elements, so the test must
  // stop here if either is absent.
  ASSERT_EQ(places.size(), 2u);
  EXPECT_LT(Distance(places[0], places[1]), 1.5f);
}

TEST_F(DepotTest, ABodyInAnOpenDoorwayIsOfferedBeforeTheDoor) {
  MakePlayerImmortal();
  const Vec3 doorway{-16, 0, 7.6f}, before = doorway + Vec3{0.2f, 0, 1};
  // Using the door first leaves the body in an open doorway, where the leaf and the body compete
  // for the player's view.
  const Entity door = Use(101, before);
  Kill(Call(1, 1, doorway));
  Pass(4);
  Bring(before);
  Pass(1);
  LookAt(doorway + Vec3{0, 0.2f, 0});
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Search the body"); })) << log.Text();
  const engine::Pose leaf = PoseOf(World(), door);
  // The offset is given in the leaf's own axes and turned with it, so the view meets the leaf
  // however far it has swung. With a quarter turn, the 0.7 m runs along z instead of x.
  LookAt(leaf.position + Rotate(leaf.rotation, {0.7f, 1.1f, 0}));
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Use the door"); })) << log.Text();
}

TEST_F(DepotTest, ASearchCanBeEndedWhileTheRifleGetsAnotherMagazine) {
  SearchABody();
  const auto& screens = *engine::FindInScenes<ui::CharacterTabsController>();
  ASSERT_TRUE(StepUntil([&] { return screens.IsVisible(); })) << log.Text();
  const items::ItemPtr magazine = Give("004");
  const auto& session = *battle::BattleSessionAccessPoint::Find(Client().World());
  const items::SlotItemsContainer& rifle =
      *items::GetSlots(*session.GetPlayerEquipment(1)->GetItemFromSlot(items::EquipmentSlotType::PrimaryWeapon));
  // The exchange needs an exact cell, and the rifle's slots give the one that belongs to the
  // magazine.
  const items::Cell cell = rifle.GetPositionForSlotType(static_cast<int32_t>(items::WeaponSlotType::Magazine));
  session.ItemsOperationProcessor().Execute(std::make_shared<items::ExchangeItemOperation>(*magazine, rifle, cell));
  Pass(1);
  EXPECT_TRUE(screens.IsVisible()) << "the player goes on with the search meanwhile";
  host.Key("<Keyboard>/escape", true);
  Pass(0.1f);
  host.Key("<Keyboard>/escape", false);
  // The screen is checked thirty times over about three seconds, so one that closes and then comes
  // back, for instance when the magazine is in, is caught as well.
  for (int i = 0; i < 30; ++i) {
    EXPECT_FALSE(screens.IsVisible());
    Pass(0.1f);
  }
}

TEST_F(DepotTest, ABodyCanBeSearchedWhereABlastHasThrownIt) {
  SearchABody();
  ASSERT_TRUE(StepUntil([] { return engine::FindInScenes<ui::CharacterTabsController>()->IsVisible(); })) << log.Text();
  const auto& session = *battle::BattleSessionAccessPoint::Find(Client().World());
  // The search was opened through the player's view, so what the client's player looks at is the
  // body itself.
  const Entity body = Client().World().Get<battle::CharacterLookingAt>(session.GetPlayerEntity(1))->InteractiveObject;
  const int32_t dead = Client().World().Get<net::PlayerId>(body)->Value;
  // Both sides count the way to the place of the death, and blasts throw bodies up to 7 m far.
  const Vec3 death = PoseOf(World(), Player()).position + Vec3{8.5f, 0, 0};
  World().Get<engine::Position>(Session().GetPlayerEntity(dead))->value = death;
  Client().World().Get<battle::IsDeadState>(body)->DeathPosition = death;
  Pass(0.2f);
  const core::UniqueId chip =
      session.GetPlayerEquipment(dead)->GetItemFromSlot(items::EquipmentSlotType::AuthenticatorChip)->Id();
  const core::UniqueId pack = session.GetPlayerEquipment(1)->GetItemFromSlot(items::EquipmentSlotType::Backpack)->Id();
  // The client asks for the chip, and the check below reads the equipment in World(), so the
  // request has to be accepted there as well.
  session.ItemsOperationProcessor().Execute(std::make_shared<items::AddItemOperation>(chip, pack));
  EXPECT_TRUE(StepUntil([&] { return Session().GetPlayerEquipment(1)->ContainsItem(chip); })) << log.Text();
}

TEST_F(DepotTest, ALegOfABodyReplacesThePlayersOwn) {
  SearchABody();
  // With a body open, two slots for a left leg are on the screen, the player's and the dead
  // guard's. Slots that show no item are passed over.
  const auto findLegs = [] {
    std::vector<ui::EquipSlotView*> legs;
    for (ui::EquipSlotView* slot : engine::FindAllInScenes<ui::EquipSlotView>())
      if (slot->SlotType() == items::EquipmentSlotType::BodyPartLeftLeg && slot->ItemView().IsVisible())
        legs.push_back(slot);
    return legs;
  };
  ASSERT_TRUE(StepUntil([&] { return findLegs().size() == 2; })) << log.Text();
  const items::Equipment& own = *Session().GetPlayerEquipment(1);
  const auto ownLeg = [&] { return own.GetItemFromSlot(items::EquipmentSlotType::BodyPartLeftLeg)->Id(); };
  std::vector<ui::EquipSlotView*> legs = findLegs();
  // The order in which the views are found is not fixed, so the item's id decides: afterwards
  // legs[0] is the player's slot and legs[1] the body's.
  if (legs[0]->ItemView().ItemId() != ownLeg()) std::swap(legs[0], legs[1]);
  const core::UniqueId leg = legs[1]->ItemView().ItemId();
  engine::PointerEvent drop;
  legs[0]->OnDropItem(drop, *battle::BattleSessionAccessPoint::Find(Client().World())->ItemsManager().Find(leg));
  // ownLeg looks into the slot anew in each step, so it sees the new item as soon as the old one
  // is replaced.
  EXPECT_TRUE(StepUntil([&] { return ownLeg() == leg; })) << log.Text();
}

TEST_F(DepotTest, AGuardWithARifleKeepsAwayFromWhomItShootsAt) {
  MakePlayerImmortal();
  Bring({-15.4f, 0, 13.4f});
  const Entity guard = Call(1, 1, {-15.4f, 0, 5});
  float nearest = 100;
  // Sixty rounds of half a second make thirty seconds. The hits add up to a damage of only 6,
  // against the 500 with which Kill ends a guard.
  for (int i = 0; i < 60; ++i) {  // each hit tells the guard where the player is
    World().Create(battle::DamageEvent{
        .Target = guard, .Assaulter = Player(), .Tick = World().Tick(), .DamageData = {.Damage = 0.1f}});
    Pass(0.5f);
    nearest = std::min(nearest, Distance(PoseOf(World(), guard).position, PoseOf(World(), Player()).position));
  }
  EXPECT_LT(nearest, 7) << "it didn't come";
  // Both bounds are needed: a guard that never came would keep its distance too, and one that ran
  // up to the player would pass the first check.
  EXPECT_GT(nearest, 1.5f) << "neither can hit the other";
}

TEST_F(DepotTest, APressMakesCartridgesOfScrap) {
  for (int i = 0; i < 3; ++i) Give("002");
  Bring({-15.4f, 0, 13.4f});
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  Look(90, 42);
  ui::InteractiveObjectActionsListController& press = Actions();
  const auto isSaid = [&](std::string_view text) { return IsSaid(press, text); };
  ASSERT_TRUE(StepUntil([&] { return isSaid("Start the machine"); })) << log.Text();
  press.InvokeAction(0);
  // Starting the machine opens a choice of what to put in, and the work begins only after it is
  // confirmed.
  ASSERT_TRUE(Click("Confirm")) << "no scrap can be chosen";
  EXPECT_TRUE(StepUntil([&] { return isSaid("Pressing"); })) << log.Text();
  // This wait comes after the one for "Pressing", so the cartridges can be searched for only once
  // the machine has been seen at work.
  ASSERT_TRUE(StepUntil([&] { return isSaid("Search"); })) << "the cartridges can't be taken out";
  press.InvokeAction(0);
  EXPECT_TRUE(Click("Take")) << log.Text();
  EXPECT_EQ(log.Count(engine::LogLevel::Error, ""), 0) << log.Text();
}

TEST_F(DepotTest, AUsedUpMachineDoesNotHideWhatItHasMade) {
  MakePlayerImmortal();
  Bring({14.6f, 0, 2.7f});
  Pass(1);
  LookAt({14.6f, 0.9f, 4.05f});
  // The machine is used up by three runs. Each one needs the offer to be back, and the four
  // seconds let a run end before the next begins.
  for (int i = 0; i < 3; ++i) {
    ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Scrap sorter"); })) << log.Text();
    Actions().InvokeAction(0);
    Pass(4);
  }
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Metal scrap"); })) << log.Text();
}

TEST_F(DepotTest, ALockedDoorNamesItsKeyAndALineLeadsToIt) {
  const Entity door = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(105);
  const Vec3 place = PoseOf(World(), door).position;
  Bring({-23, 0, -5});
  Pass(1);
  LookAt(place + Vec3{0, 1.2f, 0});
  ui::InteractiveObjectActionsListController& actions = Actions();
  ASSERT_TRUE(StepUntil([&] { return IsSaid(actions, "Locked"); })) << log.Text();

  // The player tries the door three times within two seconds, and gets a single message.
  const auto& banner = *engine::FindInScenes<ui::NpcMessageController>(engine::Search::All);
  const auto isTold = [&] { return IsSaid(banner, "You need the key: Worn key"); };
  // The result is not checked. This only lets an earlier message go away, so that the text seen
  // below comes from the attempts at the door.
  StepUntil([&] { return !banner.IsVisible(); });
  for (int i = 0; i < 3; ++i) {
    actions.InvokeAction(0);
    Pass(0.6f);
    EXPECT_TRUE(isTold()) << log.Text();
  }
  // The last attempt was 0.6 seconds ago. If each of the three had queued a message of its own,
  // the text would still be showing after this further second.
  Pass(1);
  EXPECT_FALSE(isTold());

  const auto& line = *actions.Object().FindBelow<engine::Polyline>();
  ASSERT_GE(line.Points().size(), 2u);
  // The ends are copied, because line refers to the live object, whose points change when the view
  // moves.
  const engine::Vec2 start = line.Points().front(), end = line.Points().back();
  // Looking 0.2 m lower than before moves the door up on the screen, and the end of the line at
  // the door has to rise with it.
  LookAt(place + Vec3{0, 1, 0});
  Pass(0.5f);
  EXPECT_GT(line.Points().front().y, start.y + 5) << "the line follows the door, which is now higher up";
  EXPECT_EQ(line.Points().back(), end) << "the buttons keep their place";
}

TEST_F(DepotTest, TheActionsOfADoorFadeOnlyForAWeaponThatCanFire) {
  host.Devices().SetPresent(engine::InputDevice::Mouse, true);
  const Vec3 place = PoseOf(World(), Session().SceneObjectManager().FindActiveObjectOnSceneEntity(105)).position;
  // Places the player and turns the view anew on each call, then waits a second so that a fade has
  // ended before the alpha is read.
  const auto alphaAt = [&](float distance) {
    Bring(place + Vec3{distance, 0, 0});
    Pass(1);
    LookAt(place + Vec3{0, 1.2f, 0});
    Pass(1);
    EXPECT_TRUE(Actions().IsVisible()) << log.Text();
    return Actions().Object().FindBelow<engine::CanvasGroup>()->Alpha();
  };
  const auto click = [this](const char* button) {
    for (const bool isDown : {true, false}) {
      host.Key(button, isDown);
      Pass(0.2f);
    }
  };
  EXPECT_EQ(alphaAt(1.6f), 1);
  // One click switches aiming on and the next one off, so the player goes on aiming through both
  // distances checked below.
  click("<Mouse>/rightButton");
  EXPECT_LT(alphaAt(1.6f), 1) << "the player aims";
  // Too near the door the weapon can't fire, so the actions are fully shown even though the player
  // is still aiming.
  EXPECT_EQ(alphaAt(0.8f), 1) << "the rifle is raised before the door";
  click("<Mouse>/rightButton");
  EXPECT_EQ(alphaAt(1.6f), 1);
  click("<Mouse>/leftButton");
  EXPECT_LT(alphaAt(1.6f), 1) << "the player has fired";
}

TEST_F(DepotTest, AWeaponThatFitsTwoSlotsOffersTwoSwaps) {
  Bring({-15.4f, 0, 13.4f});
  Pass(1);
  const Vec3 before = PoseOf(World(), Player()).position + Vec3{-1, 0.1f, 0};
  const auto find = [&](const char* templateNumber, Vec3 place) {
    // A template's id is a fixed beginning with three digits added: "020" completes the last group
    // to 000000000020, the twelve digits that an id of this form needs.
    const auto id = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000" + std::string(templateNumber));
    World().Create(
        battle::DroppedItemSpawnRequest{.ItemId = Session().ItemsManager().Create(id)->Id(), .Position = place});
    LookAt(place);
  };
  find("020", before);
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Swap your Rifle") && IsSaid(Actions(), "Swap your Pistol"); }))
      << log.Text();
  Wear("005", items::EquipmentSlotType::SecondaryWeapon);
  // The second find lies a metre further along z, so the view leaves the first one and the list is
  // made for the new item.
  find("005", before + Vec3{0, 0, 1});
  // The found weapon and the one just put on are of the same template, so the two swaps are told
  // apart by their place and not by a name.
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Swap") && IsSaid(Actions(), "Swap with the second"); }))
      << log.Text();
}

TEST_F(DepotTest, AnOpenExitTellsHowLongToStay) {
  // Either exit 3 or exit 4 may be the open one, so the test takes whichever it finds and then
  // makes sure that it is open.
  const int32_t exit = IsOpen(3) ? 3 : 4;
  ASSERT_TRUE(IsOpen(exit));
  Bring(PoseOf(World(), Session().SceneObjectManager().FindExitZoneEntity(false, exit, 1)).position);
  const ui::ExitTimerController* timer = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    // The timer is looked up in every step, as it may not exist until the player stands in the
    // exit; until then the pointer is null.
    timer = engine::FindInScenes<ui::ExitTimerController>();
    return timer && timer->IsVisible();
  })) << log.Text();
  Pass(3.5f);
  const engine::SceneObject& bar = *timer->Object().FindChild("Bar")->FindChild("Fill");
  // 3.5 of 7 seconds give a scale of 0.5. The tolerance of 0.1 stands for 0.7 seconds, which
  // covers the steps between entering the exit and seeing the timer.
  EXPECT_NEAR(bar.GetTransform().LocalScale().x, 0.5f, 0.1f) << "half of the exit's seven seconds";
  host.Key("<Keyboard>/i", true);
  EXPECT_TRUE(StepUntil([] {
    const auto& screens = *engine::FindInScenes<ui::CharacterTabsController>();
    return screens.IsVisible() && IsSaid(screens, "Stay here to get out");
  })) << log.Text();
  // The wait goes on with the character's screen open, so opening it must not break off the
  // escape.
  EXPECT_TRUE(StepUntil([&] { return HasLogged("(Result=Escaped"); })) << log.Text();
}

}  // namespace app
