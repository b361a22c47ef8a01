/*
 * Tests how items are used up and worn down: keys by locks, stacks and tools by repeated use, bags
 * and weapons by lost condition. Items are usually set up alike on the client and the server. An
 * operation then runs through the fixture's Execute, or through Start, which begins on the server
 * and lets time pass before the client is looked at. Some tests change one side alone so that the
 * two disagree, so it matters which side a line addresses. Several tests end with ExpectSameItems
 * to check that both sides agree again.
 */
#include <functional>
#include <optional>

#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/operations/moving/UseLockItemOperation.h"
#include "items/operations/processing/ItemUpdatedOperation.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "items/operations/processing/ProcessRunner.h"
#include "items/operations/repair/DecreaseConditionItemOperation.h"
#include "items/operations/repair/DecreaseDurabilityItemOperation.h"
#include "items/operations/repair/ItemBreakHandler.h"

namespace items {

namespace {

using LockState = LockComponent::LockState;

// Accepts whatever item it is asked about, so a lock built with it can refuse a key only for
// reasons other than the key's kind.
class AnyItemFilter final : public IItemsFilter {
 public:
  const engine::TypeInfo& GetType() const override { return IItemsFilter::StaticType(); }
  bool IsCompatible(const Item&) const override { return true; }
  bool IsCompatible(std::span<Item* const>, FilterPolicy) const override { return true; }
};

// Tests of locks and keys, and of items that wear out.
class UseAndWearTest : public OperationsTest {
 protected:
  template <class Component, class Data>
  void Add(const core::UniqueId& id, const Data& data) {
    // Each side gets its own component made from the same data, so the sides start equal but wear
    // separately. The item must exist on both sides, as the result of Find is used unchecked.
    for (TestSide* side : {&client, &server}) side->Items.Find(id)->AddComponent(std::make_unique<Component>(data));
  }
  core::UniqueId PutWithDurability(float durability) {
    const core::UniqueId id = Equip(Plank, kMe, TorsoSlot);
    Add<DurabilityComponent>(id, DurabilityComponentData{.MaxDurability = durability});
    return id;
  }
  // Durability on the client; empty if the item is gone.
  std::optional<float> Durability(const core::UniqueId& id) const {
    const Item* item = client.Items.Find(id);
    // An item that is present must have a DurabilityComponent, since the component is read without
    // a check.
    return item ? std::optional(item->GetComponent<DurabilityComponent>()->Durability()) : std::nullopt;
  }
  LockComponent& Lock(const TestSide& side) const { return *side.Items.Find(box)->GetComponent<LockComponent>(); }
  bool Use(const core::UniqueId& key, LockState state) {
    return Execute(std::make_shared<UseLockItemOperation>(box, key, state)).Success;
  }
  // Lets the server execute an operation for the player.
  bool Start(const ItemOperationPtr& operation) {
    // The answer is the server's. Time passes before the return because the tests read the
    // client's items right after the call.
    const bool isDone = serverProcessor.Execute(operation, {}, server.Player(kMe).Connection);
    Pass(0.5f);
    return isDone;
  }

  engine::LogCapture log;
  // Initialised after the base class, so the sides exist by then, and anew for each test, as
  // GoogleTest builds one fixture object per test. Tests that need a lock add it themselves.
  const core::UniqueId box = PutIntoWorld(Bag);
};

}  // namespace

TEST_F(UseAndWearTest, LocksWearTheirKeysOut) {
  const auto any = std::make_shared<AnyItemFilter>();
  Add<LockComponent>(box, LockComponentData{.OpenItemFilter = any, .CloseItemFilter = any});
  const core::UniqueId key = PutWithDurability(2.5f);

  EXPECT_FALSE(Use(key, LockState::Close));  // the lock is closed already
  EXPECT_TRUE(Use(key, LockState::Open));
  EXPECT_TRUE(Lock(server).IsOpen());
  EXPECT_TRUE(Use(key, LockState::Close));
  // Each successful use takes 1, and the refused first one took nothing: 2.5 - 1 - 1 = 0.5.
  EXPECT_EQ(Durability(key), 0.5f);
  // The lock is closed again, so its state would allow opening, but the remaining 0.5 doesn't pay
  // for a whole use.
  EXPECT_FALSE(Use(key, LockState::Open));
  ExpectSameItems();

  const core::UniqueId endless = Equip(Stones, kMe, BackpackSlot);  // stones have no durability
  EXPECT_TRUE(Use(endless, LockState::Open));
  EXPECT_TRUE(client.Items.Has(endless));
  ExpectSameItems();
}

TEST_F(UseAndWearTest, LocksAndKeysComeBackFromARefusal) {
  const auto any = std::make_shared<AnyItemFilter>();
  Add<LockComponent>(box, LockComponentData{.OpenItemFilter = any, .CloseItemFilter = any});
  // A durability of 2 covers exactly the two uses below, so the second one removes the key from
  // the client.
  const core::UniqueId key = PutWithDurability(2);
  // The lock breaks on the server alone. The client still sees a closed lock and carries out
  // operations that the server refuses.
  Lock(server).Break();
  // Both operations run on the client before time passes: 2 - 1 - 1 = 0, and the key is gone.
  clientProcessor.Execute(std::make_shared<UseLockItemOperation>(box, key, LockState::Open), {});
  clientProcessor.Execute(std::make_shared<UseLockItemOperation>(box, key, LockState::Close), {});
  EXPECT_EQ(Durability(key), std::nullopt);
  Pass(1);
  EXPECT_EQ(Durability(key), 2);
  // Compares pointers: the slot must hold the very object that the item list knows, not a second
  // copy with equal data.
  EXPECT_EQ(client.Player(kMe).Loadout->GetItemFromSlot(TorsoSlot), client.Items.Find(key));
  EXPECT_TRUE(Lock(client).IsClose());
}

TEST_F(UseAndWearTest, OnlyServersBreakLocks) {
  Add<LockComponent>(box, LockComponentData{});
  const auto breakIt = UseLockItemOperation::CreateBreakLockOperation(box);
  // The same operation object takes both paths, so the path alone decides: sent to the server it
  // leaves the lock closed, executed there with authority it breaks the lock.
  SendToServer(*breakIt);
  EXPECT_TRUE(Lock(server).IsClose());
  breakIt->ExecuteAuthoritative(server.Context, nullptr);
  EXPECT_TRUE(Lock(server).IsBroken());
}

TEST_F(UseAndWearTest, UsedItemsEndWithTheLastUse) {
  const auto use = [&](const core::UniqueId& id) { return Start(std::make_shared<ItemUsedOperation>(id)); };
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId stones = Put(Stones, bag, {0, 0}, 2);
  const core::UniqueId plank = Put(Plank, bag, {1, 0});
  const core::UniqueId tool = PutWithDurability(1.5f);

  // A use takes one stone from the stack, 2 - 1 = 1, or 1 from the durability, 1.5 - 1 = 0.5.
  EXPECT_TRUE(use(stones));
  EXPECT_EQ(client.Items.Find(stones)->GetComponent<StackableComponent>()->Quantity, 1);
  EXPECT_TRUE(use(tool));
  EXPECT_EQ(Durability(tool), 0.5f);
  // Three ways to be used up: the last stone of a stack, a plank used as a whole, and a tool with
  // only 0.5 left. Unlike a key in a lock, the tool can still be used with less than 1.
  for (const core::UniqueId& id : {stones, plank, tool}) {
    EXPECT_TRUE(use(id));
    EXPECT_FALSE(client.Items.Has(id));
    // The server keeps the item among the player's used items, and a second use of the same id is
    // refused.
    EXPECT_TRUE(server.Player(kMe).UsedItems.FindItem(id));
    EXPECT_FALSE(use(id));
  }
  EXPECT_FALSE(use(box));  // the box doesn't belong to the player
  ExpectSameItems();
}

TEST_F(UseAndWearTest, ItemUpdatesCopyTheServersState) {
  const core::UniqueId magazine = Equip(Magazine, kMe, WeaponSlot);
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  // These changes are made on the server without an operation, so the client doesn't have the
  // seven cartridges or the plank until the updates below.
  server.Player(kMe).Statuses.SetIsInspected(bag, true);
  server.Items.Find(magazine)->GetComponent<MagazineComponent>()->UpdateCartridgesDataWith(
      {{.Id = IdOf(Cartridges), .Count = 7}});
  const ItemPtr added = server.Items.Create(IdOf(Plank));
  ASSERT_TRUE(server.Items.Find(bag)->Container()->AddItem(*added, {2, 1}));

  EXPECT_TRUE(Start(std::make_shared<ItemUpdatedOperation>(magazine)));
  // No operation names the plank. It reaches the client with the update of its bag.
  EXPECT_TRUE(Start(std::make_shared<ItemUpdatedOperation>(bag)));
  EXPECT_TRUE(client.Items.Has(added->Id()));
  ExpectSameItems();
}

TEST_F(UseAndWearTest, BrokenBagsFallOffAndDropTheirContents) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId first = Put(Stones, bag, {0, 0});
  const core::UniqueId last = Put(Plank, bag, {0, 1});
  Add<ConditionComponent>(bag, ConditionComponentData{});
  ItemBreakHandler onServer(server.Events, server.Context, true);
  ItemBreakHandler onClient(client.Events, client.Context, false);
  onServer.Start();
  onClient.Start();
  std::vector<core::UniqueId> spawned;
  // Both sides report to one list, so an item spawned by both would show up twice.
  for (TestSide* side : {&client, &server})
    side->Events.Subscribe<SpawnItemEventArgs>([&](const auto& spawn) { spawned.push_back(spawn.ItemId); }, &spawned);
  // Default condition data starts at 5, so a loss of 9 is more than enough to break the bag.
  EXPECT_TRUE(Start(std::make_shared<DecreaseConditionItemOperation>(bag, 9)));
  EXPECT_EQ(spawned, (std::vector{bag, last}));
  // The contents fall one after the other, beginning with the last item. The first one needs this
  // further step of event time.
  server.Events.ProcessEvents(0.25f);
  EXPECT_EQ(spawned, (std::vector{bag, last, first}));
  for (const TestSide* side : {&client, &server}) {
    EXPECT_FALSE(side->Player(kMe).Loadout->IsEquipped(bag));
    EXPECT_FALSE(side->Items.Find(first)->HasParent());
  }
  // The subscriptions refer to a local list that is destroyed before the fixture's sides are, so
  // they have to go first.
  for (TestSide* side : {&client, &server}) side->Events.UnsubscribeByKey(&spawned);
}

TEST_F(UseAndWearTest, ProcessesEndWithTheirResult) {
  const core::UniqueId stones = PutIntoWorld(Stones);
  const core::UniqueId weapon = Equip(Rifle, kMe, WeaponSlot);
  Add<ConditionComponent>(weapon, ConditionComponentData{});
  Add<ProcessOwnerComponent>(stones, ProcessOwnerComponentData{});
  ProcessRunner runner(server.Items, serverProcessor);
  Item& owner = *server.Items.Find(stones);
  // The stones were added before the runner existed, so the event is raised by hand.
  server.Items.ItemAdded().Raise(owner);
  auto& process = *owner.GetComponent<ProcessOwnerComponent>();
  const auto result = std::make_shared<DecreaseConditionItemOperation>(weapon, 1);
  ASSERT_TRUE(process.TryStartProcess({.Duration = 2, .DurationLeft = 2, .GetResultOperation = result}));
  const auto condition = [&] { return server.Items.Find(weapon)->GetComponent<ConditionComponent>()->Value(); };
  // Only 1.5 of the 2 have passed, so the result has to wait.
  runner.SparseTick(1.5f);
  EXPECT_EQ(condition(), 5);
  // With 3 in total the process is over: the result runs once, 5 - 1 = 4, the process is cleared,
  // and a further tick doesn't apply it again.
  runner.SparseTick(1.5f);
  EXPECT_EQ(condition(), 4);
  EXPECT_FALSE(process.Process);
  runner.SparseTick(1.5f);
  EXPECT_EQ(condition(), 4);
}

TEST_F(UseAndWearTest, ServersWearItemsOff) {
  const core::UniqueId weapon = Equip(Rifle, kMe, WeaponSlot);
  Add<ConditionComponent>(weapon, ConditionComponentData{});
  EXPECT_TRUE(Start(std::make_shared<DecreaseConditionItemOperation>(weapon, 1.5f)));
  EXPECT_EQ(client.Items.Find(weapon)->GetComponent<ConditionComponent>()->Value(), 3.5f);
  // Condition stops at 0: 3.5 - 9 would be -5.5, yet the operation succeeds.
  EXPECT_TRUE(Start(std::make_shared<DecreaseConditionItemOperation>(weapon, 9)));
  EXPECT_EQ(client.Items.Find(weapon)->GetComponent<ConditionComponent>()->Value(), 0);

  const core::UniqueId key = PutWithDurability(3);
  const auto decrease = [&](float quantity) {
    return Start(std::make_shared<DecreaseDurabilityItemOperation>(key, quantity));
  };
  // Durability isn't cut off at 0 as condition is: taking 4 from 3 is refused outright, and so is
  // a negative amount.
  EXPECT_FALSE(decrease(4));
  EXPECT_FALSE(decrease(-1));
  EXPECT_TRUE(decrease(1));
  EXPECT_EQ(Durability(key), 2);

  // Takes exactly the 2 that are left, on the client alone. The revert is called on the same
  // object that was executed, and the client must end up matching the server, which never ran it.
  DecreaseDurabilityItemOperation last(key, 2);
  EXPECT_TRUE(last.ExecuteLocally(client.Context, nullptr));
  EXPECT_EQ(Durability(key), std::nullopt);
  EXPECT_TRUE(last.RevertLocally(client.Context, nullptr));
  EXPECT_EQ(Durability(key), 2);
  ExpectSameItems();
}

}  // namespace items
