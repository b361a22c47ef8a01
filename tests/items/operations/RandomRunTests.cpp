#include <algorithm>
#include <random>

#include "OperationsFixture.h"
#include "core/events/NetworkProblems.h"
#include "engine/testing/Allocations.h"
#include "engine/testing/LogCapture.h"
#include "items/account/AccountHealthDataProvider.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/RepairComponents.h"
#include "items/damage/RepairScheduler.h"
#include "items/filters/ItemComponentFilter.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "items/operations/body/RepairBodyPartItemOperation.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/LoadCartridgesToWeaponOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/ExchangeItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/PickUpItemOperation.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/moving/PlaceItemOperation.h"
#include "items/operations/moving/ShootOffItemOperation.h"
#include "items/operations/moving/SortItemsContainerOperation.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "items/operations/moving/UseLockItemOperation.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "items/operations/repair/DecreaseConditionItemOperation.h"
#include "items/operations/repair/DecreaseDurabilityItemOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"

namespace items {

namespace {

// A player moves items at random, loads and repairs weapons and searches bags, over a bad connection. The other player
// dies and comes back, so the client can't know which operations the server will refuse. At times the server starts
// operations, too.
class RandomRunTest : public OperationsTest {
 protected:
  using OperationsTest::OperationsTest;

  void Run(int steps) {
    int problems = 0;
    client.Events.Subscribe<core::CommonNetworkProblemEventArgs>([&](const auto&) { ++problems; }, this);
    FillWorld();
    auto expected = CountUnits();

    int succeeded = 0, refused = 0;
    for (int i = 0; i < steps; ++i) {
      const ItemOperationPtr operation = MakeOperation();
      // These operations make or use up stacks and kits, at different times on client and server. Run beside a move,
      // they would make the two sides find different free places.
      const bool isAlone = engine::As<BaseContinuousOperation>(operation.get()) &&
                           !engine::As<InspectItemsContainerContinuousOperation>(operation.get());
      if (isAlone) Pass(100);
      clientProcessor.Execute(operation, [&](const Result& result) {
        ++(result.Success ? succeeded : refused);
        if (const auto* split = engine::As<SplitItemOperationResponse>(result.Response.get()))
          things.push_back(split->NewItem.Id);
        if (const auto* unload = engine::As<UnloadCartridgesResponse>(result.Response.get()))
          things.push_back(unload->Cartridge.Id);
        const auto* uninstall = engine::As<UninstallBodyPartItemOperationResponse>(result.Response.get());
        if (uninstall && uninstall->DefaultBodyPartItemDto)
          things.push_back(uninstall->DefaultBodyPartItemDto->Item.Id);
      });
      if (isAlone) {
        Pass(0.1f * static_cast<float>(Next(9)));
        if (Chance(0.3)) clientProcessor.Cancel(0, nullptr);
        Pass(10);
      }
      if (world.IsBattleSession && Chance(0.02)) {
        // The server's operation crosses the player's operations on the way.
        serverProcessor.Execute(MakeServerOperation(), {}, server.Player(kMe).Connection);
        Pass(100);
        ASSERT_EQ(CountUnits(), expected) << i;
        if (Chance(0.1)) serverProcessor.Execute(MakeConsumingOperation(), {}, server.Player(kMe).Connection);
        Pass(1);
        expected = CountUnits();
        std::erase_if(things, [this](const core::UniqueId& id) { return !server.Items.Has(id); });
        ChangeHealth(-5);
        ExpectSameItems();
        ASSERT_FALSE(HasFailure()) << i;
      }
      if (Chance(0.3)) Pass(0.1f * static_cast<float>(Next(5)));
      if (Chance(0.05)) SetDelay(0.1f * static_cast<float>(Next(4)));
      if (Chance(0.05)) clientProcessor.Cancel(0, nullptr);
      if (Chance(0.1)) world.DeadPlayers = Chance(0.5) ? std::set<int32_t>{kOther} : std::set<int32_t>{};
    }
    SetDelay(0);
    // Each answer releases the next waiting operation.
    Pass(0.2f * static_cast<float>(steps));

    EXPECT_EQ(CountUnits(), expected);
    ExpectSameItems();
    EXPECT_EQ(problems, 0);
    EXPECT_GT(succeeded, steps / 20);
    EXPECT_GT(refused, steps / 20);
  }

  engine::LogCapture log;

 private:
  size_t Next(size_t count) { return random() % count; }
  bool Chance(double chance) { return static_cast<double>(random()) < chance * 4294967296.0; }
  const core::UniqueId& Any(const std::vector<core::UniqueId>& ids) { return ids[Next(ids.size())]; }

  const core::UniqueId& AnyCartridges() {
    for (int i = 0; i < 100; ++i) {
      const core::UniqueId& id = Any(things);
      const Item* item = client.Items.Find(id);
      if (item && item->HasComponent<CartridgeComponent>()) return id;
    }
    return things[0];
  }

  void FillWorld() {
    world.Attributes.Values = {{AttributeId::LoadCartridgeToMagazine_InEquipment_Duration, 0.1f},
                               {AttributeId::FirearmReloadDurationMultiplier, 0.2f},
                               {AttributeId::ContainerInspectTimeMultiplier, 0.05f}};
    containers = {Equip(Bag, kMe, BackpackSlot), PutIntoWorld(Bag), PutIntoWorld(Bag)};
    if (world.IsBattleSession) containers[1] = Equip(Bag, kOther, BackpackSlot);
    containers.push_back(Put(Bag, containers[0], {0, 0}));
    containers.push_back(Put(Rig, containers[2], {0, 0}));
    for (int32_t i = 1; i < 4; ++i) {
      for (const core::UniqueId& container : containers) {
        things.push_back(Put(Plank, container, {i, 0}));
        things.push_back(Put(Stones, container, {i, 2}, 20 * i));
      }
    }
    for (const core::UniqueId& container : containers) {
      weapons.push_back(Put(Rifle, container, {0, 3}));
      things.push_back(Put(Suppressor, container, {3, 4}));
      magazines.insert(magazines.end(), {Put(Magazine, weapons.back(), {0, 0}), Put(Magazine, container, {2, 3})});
      things.insert(things.end(), {Put(Cartridges, container, {0, 4}, 50), Put(Tracers, container, {1, 4}, 4)});
      kits.push_back(Put(Plank, container, {2, 4}));
    }
    for (TestSide* side : {&client, &server}) {
      side->Player(kMe).Inventory = side->Items.Find(containers[2]);
      side->Player(kMe).Statuses.Inspected = {containers.begin(), containers.end()};
      for (const core::UniqueId& id : weapons) {
        Item& weapon = *side->Items.Find(id);
        weapon.AddComponent(
            std::make_unique<ConditionComponent>(ConditionComponentData{.RepairsBeforeDegradation = 1000}));
        weapon.GetComponent<ConditionComponent>()->SetValue(1);
      }
      for (const core::UniqueId& id : kits) {
        Item& kit = *side->Items.Find(id);
        kit.AddComponent(std::make_unique<ConditionRestoreKitComponent>(
            ConditionRestoreKitComponentData{.RestorePower = 1, .RestoreDuration = 0.5f}));
        kit.AddComponent(std::make_unique<RepairKitComponent>(
            RepairKitComponentData{.RepairOptions = {{BodyPartStatus::Damaged, 1, 1, 0.2f}}}));
        kit.AddComponent(std::make_unique<DurabilityComponent>(
            DurabilityComponentData{.MaxDurability = id == kits[0] ? 9.0f : 10000}));
      }
      const auto key =
          std::make_shared<ItemComponentFilter>(FilterPolicy::WithAll, std::vector<std::string>{"DurabilityComponent"});
      for (const core::UniqueId& id : containers) {
        side->Items.Find(id)->AddComponent(
            std::make_unique<LockComponent>(LockComponentData{.OpenItemFilter = key, .CloseItemFilter = key}));
      }
    }
    FillBodies();
    for (const auto* ids : {&containers, &weapons, &magazines, &kits})
      things.insert(things.end(), ids->begin(), ids->end());
  }

  // The player's body has lost some health, which comes back point by point.
  void FillBodies() {
    bodyParts = {Equip(SteelTorso, kMe, TorsoSlot), PutIntoWorld(HeavyTorso), PutIntoWorld(SteelTorso)};
    things.insert(things.end(), bodyParts.begin(), bodyParts.end());
    settings.RepairStatusBaseDurations = {{BodyPartStatus::Damaged, 1}};
    settings.BodyPartsRepairOrderByStatus = {{BodyPartStatus::Damaged, {{kTorso}}}};
    settings.BodyPartsRemoveStatusOrder = {BodyPartStatus::Damaged};
    settings.UsableEquipmentSlotTypes = {EquipmentSlotType::Backpack};
    world.Attributes.Values[AttributeId::RepairKitDurationMultiplier] = 1;
    for (TestSide* side : {&client, &server}) {
      TestPlayer& player = side->Player(kMe);
      player.CharacterTemplateId = IdOf(Character);
      player.Health = &bodies.emplace_back(player.GetItemsProvider());
      player.Repairs =
          &schedulers.emplace_back(settings, player.GetItemsProvider(), *player.Health, world.Attributes, side->Items);
    }
    ChangeHealth(-60);
    // The battle server sends restored health to the client with the character.
    server.Events.Subscribe<RepairBodyPartEventArgs>(
        [this](const RepairBodyPartEventArgs& e) { ChangeHealth(e.RepairTask.Health); }, this);
  }

  void ChangeHealth(float amount) {
    for (AccountHealthDataProvider& body : bodies) {
      std::optional<BodyPartState> state = body.TryGetBodyPartState(kTorso);
      if (!state) continue;
      state->Health += amount;
      state->CheckHealthStatus();
      body.SetBodyPartState(kTorso, *state);
    }
  }

  ItemOperationPtr MakeOperation() {
    const core::UniqueId &item = Any(things), &other = Any(things), &container = Any(containers);
    const core::UniqueId& loadout = server.Player(world.IsBattleSession && Chance(0.2) ? kOther : kMe).Loadout->Id();
    switch (Next(16)) {
      case 0:
        return std::make_shared<EquipItemOperation>(item, loadout, static_cast<int32_t>(Next(6)));
      case 1:
        return std::make_shared<DropItemOperation>(item);
      case 2:
        return std::make_shared<StackItemsOperation>(item, other);
      case 3:
        return std::make_shared<MoveStackableItemOperation>(item, Chance(0.5) ? other : container, false);
      case 4:
        if (const Item* stack = client.Items.Find(item))
          return std::make_shared<SplitItemOperationRequest>(*stack, static_cast<int32_t>(Next(20)));
        [[fallthrough]];
      case 5:
        return std::make_shared<SwapItemsOperation>(item, other, false);
      case 6:
        return std::make_shared<PickupPredictedItemOperation>(item, loadout);
      case 7:
      case 8:
      case 9:
      case 10:
        return world.IsBattleSession ? MakeLongOperation() : MakeInstantOperation();
      case 11:
        return std::make_shared<UseLockItemOperation>(
            container, Any(kits), Chance(0.5) ? LockComponent::LockState::Open : LockComponent::LockState::Close);
      default: {
        Cell cell = Chance(0.5) ? Cell::None : Cell{static_cast<int32_t>(Next(4)), static_cast<int32_t>(Next(6))};
        if (Chance(0.05)) cell.I = Chance(0.5) ? INT32_MIN : INT32_MAX;
        return std::make_shared<AddItemOperation>(item, container, cell, Chance(0.3));
      }
    }
  }

  // Operations that take time in battles.
  ItemOperationPtr MakeLongOperation() {
    switch (Next(5)) {
      case 0:
        return std::make_shared<LoadCartridgesContinuousOperation>(AnyCartridges(), Any(magazines));
      case 1:
        return std::make_shared<RestoreConditionContinuousOperation>(Any(weapons), Any(kits));
      case 2:
        return std::make_shared<InspectItemsContainerContinuousOperation>(Any(containers));
      case 3:
        return std::make_shared<RepairBodyContinuousOperation>(RepairStrategyType::BodyStatus, BodyPartStatus::Damaged,
                                                               core::UniqueId::Empty, 0, false);
      default: {
        auto unload = std::make_shared<UnloadCartridgesContinuousOperation>(Any(magazines));
        things.push_back(unload->NewCartridgeId);
        return unload;
      }
    }
  }

  // The same operations between raids, where they take no time.
  ItemOperationPtr MakeInstantOperation() {
    switch (Next(8)) {
      case 5:
        return std::make_shared<SortItemsContainerOperation>(Any(containers), SortingData::CreateDefault());
      case 6:
        return std::make_shared<InstallBodyPartItemOperation>(Any(bodyParts), client.Player(kMe).Loadout->Id(),
                                                              TorsoSlot);
      case 7:
        return std::make_shared<UninstallBodyPartItemOperationRequest>(Any(bodyParts), Any(containers));
      case 0:
        return std::make_shared<LoadCartridgesOperation>(AnyCartridges(), Any(magazines));
      case 1:
        return std::make_shared<RestoreConditionOperation>(Any(weapons), Any(kits));
      case 2:
        return std::make_shared<InspectItemsContainerRequest>(Any(containers));
      case 3:
        return std::make_shared<RepairBodyPartItemOperationRequest>(Any(kits), kTorso);
      default:
        return std::make_shared<UnloadCartridgesRequest>(Any(magazines));
    }
  }

  ItemOperationPtr MakeServerOperation() {
    const Equipment& loadout = *server.Player(kMe).Loadout;
    const Item* item = server.Items.Find(Any(things));
    const Item* container = server.Items.Find(Any(containers));
    if (!item) return std::make_shared<ItemUpdatedOperation>(container->Id());
    switch (Next(8)) {
      case 0:
        return std::make_shared<MoveStackableItemOperation>(item->Id(), loadout, true);
      case 1:
        return std::make_shared<ExchangeItemOperation>(*item, *container->Container(),
                                                       Cell{static_cast<int32_t>(Next(4)), 1});
      case 2:
        return std::make_shared<LoadCartridgesToWeaponOperation>(
            Any(weapons), std::vector<LoadCartridgesToWeaponOperation::CartridgeInfo>{{AnyCartridges(), 3}});
      case 3:
        return std::make_shared<DecreaseConditionItemOperation>(Any(weapons), 2);
      case 7:
        return std::make_shared<DecreaseDurabilityItemOperation>(Any(kits), 1);
      case 4:
        return std::make_shared<ShootOffItemOperation>(item->Id());
      case 5:
        return std::make_shared<ItemUpdatedOperation>(item->Id());
      default:
        return std::make_shared<PickUpItemOperation>(item->Id(), loadout.Id());
    }
  }

  ItemOperationPtr MakeConsumingOperation() {
    if (Chance(0.5)) return std::make_shared<ItemUsedOperation>(AnyCartridges());
    return std::make_shared<PlaceItemOperation>(kMe, nullptr, std::vector<core::CountedUniqueId>{{AnyCartridges(), 1}});
  }

  // Counts units by template on the server, also inside magazines. Splitting and stacking make and end items, but no
  // units. Kits don't count, as they are used up, nor do default torsos, which are made as needed.
  std::map<core::UniqueId, int64_t> CountUnits() {
    client.WorldItems = server.WorldItems = things;  // items that end up without a place lie in the world
    std::map<core::UniqueId, int64_t> units;
    for (const core::UniqueId& id : things) {
      const Item* item = std::ranges::find(kits, id) == kits.end() ? server.Items.Find(id) : nullptr;
      if (!item || item->TemplateId() == IdOf(PlainTorso)) continue;
      units[item->TemplateId()] += ItemUtils::GetQuantity(*item);
      const auto* magazine = item->GetComponent<MagazineComponent>();
      if (!magazine || magazine->IsEmpty()) continue;
      for (const auto& loaded : magazine->GetCartridgesData()) units[loaded.Id] += loaded.Count;
    }
    return units;
  }

  static constexpr int32_t kTorso = 1;

  std::mt19937 random{20261222};
  RepairSettingsData settings;
  std::deque<AccountHealthDataProvider> bodies;
  std::deque<RepairScheduler> schedulers;
  std::vector<core::UniqueId> containers, weapons, magazines, kits, bodyParts;
  std::vector<core::UniqueId> things;  // all items of the test
};

const core::TypeResolver _typeResolver;

class RandomRunBetweenRaidsTest : public RandomRunTest {
 protected:
  RandomRunBetweenRaidsTest() : RandomRunTest(std::make_unique<core::JsonSerializer>(_typeResolver)) {
    world.IsBattleSession = false;
  }
};

}  // namespace

TEST_F(RandomRunTest, BothSidesEndWithTheSameItems) {
  Run(1000);
}

TEST_F(RandomRunBetweenRaidsTest, BothSidesEndWithTheSameItems) {
  Run(1000);
}

TEST_F(RandomRunTest, AMoveCostsTheSameHoweverManyThereWere) {
  const core::UniqueId crate = PutIntoWorld(Bag), stones = Put(Stones, crate, {0, 0});
  const auto move = [&](int times) {
    const size_t before = engine::AllocationCount();
    for (int i = 0; i < times; ++i)
      EXPECT_TRUE(Execute(std::make_shared<AddItemOperation>(stones, crate, Cell{i % 4, i % 5})).Success);
    return engine::AllocationCount() - before;
  };
  move(200);
  log.Clear();
  const int64_t live = engine::LiveAllocationCount();
  const size_t first = move(1000), later = (move(8000), move(1000));
  EXPECT_NEAR(static_cast<double>(later), static_cast<double>(first), 100);
  log.Clear();
  EXPECT_NEAR(static_cast<double>(engine::LiveAllocationCount()), static_cast<double>(live), 10);
  EXPECT_LT(later / 1000, 100);  // for both sides together, with messages and log entries
}

// Run it by hand: --gtest_also_run_disabled_tests --gtest_filter=*ForLong*
TEST_F(RandomRunTest, DISABLED_BothSidesEndWithTheSameItemsForLong) {
  Run(100000);
}

}  // namespace items
