/*
 * Checks how cartridges move between stacks, magazines and firearms on a client and a server that
 * must end with equal items. A typical test puts items on both sides, fills magazines directly,
 * runs an operation through Execute and compares the counts. Where the server's answer itself is
 * under test, the operation is driven by hand on the client and gets a made-up confirmation, so
 * that the client's prediction and the server's count can differ. A derived fixture repeats
 * unloading between raids, where it happens at once, and the last test covers armor that is shot
 * off.
 */
#include "OperationsFixture.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/ItemEvents.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/LoadCartridgesToWeaponOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/moving/ShootOffItemOperation.h"

namespace items {

namespace {

class AmmunitionTest : public OperationsTest {
 protected:
  AmmunitionTest() {
    // The first value makes a loose magazine take 0.1 s per cartridge, so 5 cartridges give the
    // 0.5 s that a test below expects.
    world.Attributes.Values = {{AttributeId::LoadCartridgeToMagazine_InEquipment_Duration, 0.1f},
                               {AttributeId::FirearmReloadDurationMultiplier, 0.5f}};
    // A later start overwrites the stored event, so a test must read it before it runs the next
    // operation.
    client.Events.Subscribe<ContinuousOperationStartedEventArgs>([this](const auto& e) { started = e; }, this);
  }

  // Loads a magazine with runs of cartridges, from the bottom to the top.
  void Fill(const core::UniqueId& magazine, std::initializer_list<std::pair<TestTemplate, int32_t>> runs) {
    // The last run lies on top and is unloaded first. With 10 cartridges and then 5 tracers, the
    // tracers leave before any of the cartridges.
    std::vector<MagazineComponent::Cartridge> cartridges;
    for (const auto& [itemTemplate, count] : runs)
      cartridges.push_back({IdOf(itemTemplate), ItemStatusId::None, count, 0});
    // The contents are written straight into the component on both sides, without an operation, so
    // the magazine must already exist on the client and on the server.
    for (TestSide* side : {&client, &server})
      side->Items.Find(magazine)->GetComponent<MagazineComponent>()->UpdateCartridgesDataWith(cartridges);
  }

  // Runs an operation on the client alone, with the given number of actions.
  void Start(BaseContinuousOperation& operation, int32_t actionsCount) {
    const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
    // A failed ASSERT_TRUE leaves only this helper, and the calling test goes on with an operation
    // that hasn't started.
    ASSERT_TRUE(operation.BeforeStartLocally(client.Context, me));
    // A step of 0.1 s equals the loading time set in the constructor, so each call loads one
    // cartridge into a loose magazine.
    for (int32_t i = 0; i < actionsCount; ++i) operation.UpdateLocally(0.1f, client.Context, me);
  }

  // Quantity of a stack or a magazine; -1 if the item is gone.
  static int32_t In(const TestSide& side, const core::UniqueId& id) {
    const Item* item = side.Items.Find(id);
    // This tells a stack that has been used up and removed from an empty magazine, which still
    // exists and gives 0.
    if (!item) return -1;
    const auto* magazine = item->GetComponent<MagazineComponent>();
    // An item without a magazine component must be a stack, because its quantity is read without
    // another check.
    return magazine ? magazine->CartridgesLeft() : item->GetComponent<StackableComponent>()->Quantity;
  }

  // Fills all free cells of a container.
  void FillUp(const core::UniqueId& container) {
    // The grid has 4 columns and 6 rows. Just the client's container is asked which cells are
    // free, so both sides must agree before the call.
    for (int32_t i = 0; i < 4; ++i)
      for (int32_t j = 0; j < 6; ++j)
        if (!client.Items.Find(container)->Container()->GetItemAt({i, j})) Put(Stones, container, {i, j});
  }

  void Expect(const core::UniqueId& id, int32_t count) {
    // A count of -1 demands that the item is gone from both sides.
    EXPECT_EQ(In(client, id), count);
    EXPECT_EQ(In(server, id), count);
  }

  ContinuousOperationStartedEventArgs started;
};

}  // namespace

// --- Loading

TEST_F(AmmunitionTest, LoadsAsManyAsFitAndTakesThemBack) {
  world.IsBattleSession = false;
  const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
  const core::UniqueId stack = Put(Cartridges, crate, {1, 0}, 50), few = Put(Tracers, crate, {2, 0}, 3);
  Fill(magazine, {{Tracers, 2}});
  // The snapshot is compared after the revert, which has to bring back a stack that no longer
  // exists, not merely correct a number.
  const auto before = client.Describe();
  const auto load = std::make_shared<LoadCartridgesOperation>(few, magazine);
  EXPECT_TRUE(load->ExecuteLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(In(client, few), -1);
  EXPECT_TRUE(load->RevertLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Describe(), before);

  // The magazine holds 2 tracers. The 3 others make 5, and then 25 of the 50 cartridges fill it up
  // to 30, which leaves 25 in the stack.
  EXPECT_TRUE(Execute(std::make_shared<LoadCartridgesOperation>(few, magazine)).Success);
  EXPECT_TRUE(Execute(std::make_shared<LoadCartridgesOperation>(stack, magazine)).Success);
  Expect(magazine, 30);
  Expect(stack, 25);
  ExpectSameItems();

  // The operation is kept in a variable because the reason for the refusal is read from the
  // operation itself, not from the result.
  const auto tooMany = std::make_shared<LoadCartridgesOperation>(stack, magazine);
  EXPECT_FALSE(Execute(tooMany).Success);
  EXPECT_EQ(tooMany->ErrorCode, ErrorCodes::MagazineIsFull);
}

// The same operation works in two ways. A loose magazine takes one action per cartridge, while a
// magazine in a firearm is filled in a single action.
TEST_F(AmmunitionTest, LoadsALooseMagazineOneByOneAndAFirearmAtOnce) {
  const core::UniqueId crate = PutIntoWorld(Bag), stack = Put(Cartridges, crate, {1, 0}, 50);
  const core::UniqueId loose = Put(Magazine, crate, {0, 0}), rifle = Equip(Rifle, kMe, WeaponSlot);
  const core::UniqueId inRifle = Put(Magazine, rifle, {0, 0});
  Fill(loose, {{Cartridges, 25}});
  Fill(inRifle, {{Cartridges, 3}});

  // The magazine has 25 of 30 cartridges, so 5 actions of 0.1 s are needed and 50 - 5 = 45
  // cartridges stay in the stack.
  EXPECT_TRUE(Execute(std::make_shared<LoadCartridgesContinuousOperation>(stack, loose)).Success);
  EXPECT_EQ(started.ActionsCount, 5);
  EXPECT_FLOAT_EQ(started.OperationDuration, 0.5f);
  Expect(loose, 30);
  Expect(stack, 45);

  // The magazine in the rifle lacks 27 cartridges, which leaves 45 - 27 = 18. The operation is
  // given the magazine, but the start event must name the rifle as the destination.
  EXPECT_TRUE(Execute(std::make_shared<LoadCartridgesContinuousOperation>(stack, inRifle)).Success);
  EXPECT_EQ(started.DestinationItemId, rifle);
  EXPECT_EQ(started.ActionsCount, 1);
  EXPECT_FLOAT_EQ(started.OperationDuration, 1);
  Expect(inRifle, 30);
  Expect(stack, 18);
  ExpectSameItems();
}

TEST_F(AmmunitionTest, TakesOverHowManyTheServerHasLoaded) {
  // The magazine starts with 10 cartridges and ends with 10 + stack - leftInStack, whatever the
  // client has loaded by itself. For a stack of 5 with 1 left, that is 14. A negative rest counts
  // as 0, and a rest of 60 would give -45 cartridges, so the magazine stops at 0.
  struct {
    int32_t stack, loadedHere, leftInStack;
    int32_t expectedStack, expectedMagazine;
  } const cases[] = {
      {5, 3, 5, 5, 10},   // the server has loaded no cartridge
      {5, 3, 1, 1, 14},   // the server has loaded more than the client
      {5, 3, 0, -1, 15},  // the server has loaded the whole stack
      {3, 3, 2, 2, 11},   // the server has loaded less, and the client has used the stack up
      {3, 3, 0, -1, 13}, {5, 3, -100, -1, 15}, {5, 3, 60, 60, 0}  // counts that no correct server sends
  };
  for (const auto& c : cases) {
    // The trace shows the index of the case. This works because c is a reference into the array
    // and not a copy.
    SCOPED_TRACE(&c - cases);
    // Each case gets its own crate, magazine and stack, so no counts carry over from the case
    // before.
    const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
    const core::UniqueId stack = Put(Cartridges, crate, {1, 0}, c.stack);
    Fill(magazine, {{Cartridges, 10}});
    const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
    LoadCartridgesContinuousOperation load(stack, magazine);
    // The operation bypasses the processor, so no server answers it and the confirmation below is
    // the first word about the real count.
    Start(load, c.loadedHere);
    LoadCartridgesContinuousOperation::FinishConfirmation confirmation;
    confirmation.ItemId = stack;
    confirmation.DestinationId = magazine;
    // The server reports what is left in the stack, not what it has loaded. If the client has
    // already used the stack up, the stack must come back with this quantity.
    confirmation.LeftInStack = c.leftInStack;
    EXPECT_TRUE(load.OnFinishConfirmed(client.Context, confirmation, me));
    EXPECT_EQ(In(client, stack), c.expectedStack);
    EXPECT_EQ(In(client, magazine), c.expectedMagazine);
    // The magazine must be free again even after counts that make no sense, or the player couldn't
    // use it any more.
    EXPECT_FALSE(client.Items.Find(magazine)->IsLocked());
  }
}

// An operation can end with a useless confirmation or with a revert. Both ends must release the
// items and raise the finished event, for loading and for unloading.
TEST_F(AmmunitionTest, UnlocksTheItemsAfterAnAnswerThatItCantUse) {
  const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
  const core::UniqueId stack = Put(Cartridges, crate, {1, 0}, 5);
  Fill(magazine, {{Cartridges, 10}});
  const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
  int finished = 0;
  client.Events.Subscribe<ContinuousOperationFinishedEventArgs>([&](const auto&) { ++finished; }, this);

  LoadCartridgesContinuousOperation load(stack, magazine);
  ASSERT_TRUE(load.BeforeStartLocally(client.Context, me));
  // An empty confirmation names neither the stack nor the magazine. The call has to report
  // failure, but still has to clean up.
  EXPECT_FALSE(load.OnFinishConfirmed(client.Context, LoadCartridgesContinuousOperation::FinishConfirmation(), me));
  UnloadCartridgesContinuousOperation unload(magazine);
  ASSERT_TRUE(unload.BeforeStartLocally(client.Context, me));
  EXPECT_FALSE(unload.OnFinishConfirmed(client.Context, UnloadCartridgesContinuousOperation::FinishConfirmation(), me));
  // The events are processed before the count is checked. One failed load and one failed unload
  // make 2, and the two reverts below raise that to 4.
  client.Events.Update();
  EXPECT_EQ(finished, 2);
  LoadCartridgesContinuousOperation refusedLoad(stack, magazine);
  ASSERT_TRUE(refusedLoad.BeforeStartLocally(client.Context, me));
  EXPECT_TRUE(refusedLoad.RevertLocally(client.Context, me));
  UnloadCartridgesContinuousOperation refusedUnload(magazine);
  ASSERT_TRUE(refusedUnload.BeforeStartLocally(client.Context, me));
  EXPECT_TRUE(refusedUnload.RevertLocally(client.Context, me));
  client.Events.Update();
  EXPECT_EQ(finished, 4) << "each end must be announced, so that the weapon comes back into the hands";
  EXPECT_FALSE(client.Items.Find(magazine)->IsLocked() || client.Items.Find(stack)->IsLocked());
}

// With any delay and any moment of cancelling, client and server must end with the same cartridges.
TEST_F(AmmunitionTest, CanBeCancelledAtAnyTime) {
  const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
  const core::UniqueId stack = Put(Cartridges, crate, {1, 0}, 50);
  Fill(magazine, {{Cartridges, 5}});
  // The 24 runs share one magazine and one stack, so a run starts with what the last one has left.
  // Loading comes before unloading, which gives the unload something to take out.
  for (const float delay : {0.0f, 0.1f, 0.3f}) {
    for (const float cancelAfter : {0.0f, 0.1f, 0.2f, 0.5f}) {
      SetDelay(delay);
      for (const bool isLoading : {true, false}) {
        SCOPED_TRACE(testing::Message() << "delay " << delay << ", cancelled after " << cancelAfter << ", loading "
                                        << isLoading);
        ItemOperationPtr operation = std::make_shared<UnloadCartridgesContinuousOperation>(magazine);
        if (isLoading) operation = std::make_shared<LoadCartridgesContinuousOperation>(stack, magazine);
        bool isOver = false;
        // A cancelled operation must still be reported as a success, because the cartridges moved
        // until then stay where they are.
        ASSERT_TRUE(clientProcessor.Execute(operation, [&](const Result& result) { isOver = result.Success; }));
        // With 0 s, the cancel is sent before any time has passed, so with a longer delay the
        // server's answer to the start is still on its way.
        Pass(cancelAfter);
        clientProcessor.Cancel(operation->OperationId, nullptr);
        SetDelay(0.1f);  // a later message may arrive faster
        // The operation has to be over within this time, since its callback writes to isOver,
        // which ends with this pass of the loop.
        Pass(2);
        EXPECT_TRUE(isOver);
        ExpectSameItems();
      }
    }
  }
}

TEST_F(AmmunitionTest, ServersReloadFirearmsCartridgeByCartridge) {
  const core::UniqueId backpack = Equip(Bag, kMe, BackpackSlot), rifle = Equip(Rifle, kMe, WeaponSlot);
  const core::UniqueId magazine = Put(Magazine, rifle, {0, 0}), stones = Put(Stones, backpack, {2, 0});
  const core::UniqueId first = Put(Cartridges, backpack, {0, 0}, 5), second = Put(Tracers, backpack, {1, 0}, 2);
  const core::ConnectionIdPtr& me = server.Player(kMe).Connection;
  using Reload = LoadCartridgesToWeaponOperation;
  using Infos = std::vector<Reload::CartridgeInfo>;
  // The first stack gives one cartridge although its number is 0, and the second gives both of its
  // 2. That makes 3 in the magazine, 4 left in the first stack and no second stack.
  EXPECT_TRUE(serverProcessor.Execute(std::make_shared<Reload>(rifle, Infos{{first, 0}, {second, 2}}), {}, me));
  Pass(1);
  Expect(magazine, 3);
  Expect(first, 4);
  Expect(second, -1);
  ExpectSameItems();

  // A client loads all listed cartridges or none, and may try again after a failure.
  Reload broken(rifle, {{first, 4}, {stones, 1}});
  // These are the totals that the server would send: 4 cartridges on top of the 3 in the magazine
  // make 7. The stones in the list can't be loaded, so the 4 valid cartridges must stay in their
  // stack, too.
  broken.LoadedCartridgesCount = 4;
  broken.DestinationMagazineCartridgesCount = 7;
  const auto before = client.Describe();
  EXPECT_FALSE(broken.ExecuteLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Describe(), before);
}

// --- Unloading

TEST_F(AmmunitionTest, UnloadsOneKindAndAtMostAStack) {
  const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
  Fill(magazine, {{Cartridges, 10}, {Tracers, 5}});
  // Just the client's magazine gets this component, and the first unload has to remove it.
  client.Items.Find(magazine)->AddComponent(std::make_unique<CommodityComponent>());
  // The magazine goes from 15 to 11 with 4 tracers, to 10 with the last tracer and to 0 with the
  // 10 cartridges. A single unload neither exceeds a stack nor mixes two kinds.
  for (const int32_t left : {11, 10, 0}) {
    const auto unload = std::make_shared<UnloadCartridgesContinuousOperation>(magazine);
    // The count must be taken before the operation runs, while the server's magazine is still
    // full.
    const int32_t count = In(server, magazine) - left;
    EXPECT_TRUE(Execute(unload).Success);
    EXPECT_EQ(started.ActionsCount, count);
    Expect(magazine, left);
    Expect(unload->NewCartridgeId, count);
    EXPECT_FALSE(client.Items.Find(magazine)->HasComponent<CommodityComponent>()) << "it is worth less now";
    ExpectSameItems();
  }
  // The magazine is empty now, and an unload with nothing to take out is refused.
  EXPECT_FALSE(Execute(std::make_shared<UnloadCartridgesContinuousOperation>(magazine)).Success);
}

TEST_F(AmmunitionTest, UnloadsToWhereThereIsRoom) {
  const core::UniqueId backpack = Equip(Bag, kMe, BackpackSlot), rifle = Equip(Rifle, kMe, WeaponSlot);
  const core::UniqueId magazine = Put(Magazine, rifle, {0, 0});
  Fill(magazine, {{Cartridges, 3}});
  const auto unload = std::make_shared<UnloadCartridgesContinuousOperation>(magazine);
  EXPECT_TRUE(Execute(unload).Success);
  // The operation was created with the magazine, but it refers to the firearm once the magazine
  // sits in one.
  EXPECT_EQ(unload->ItemId, rifle);
  EXPECT_EQ(server.Items.Find(unload->NewCartridgeId)->Parent()->Id(), backpack);
  ExpectSameItems();

  Fill(magazine, {{Cartridges, 3}});
  // The backpack still holds the 3 cartridges of the first unload. They could take 3 more, but
  // this operation makes a new stack and needs a free cell for it.
  FillUp(backpack);
  const auto refused = std::make_shared<UnloadCartridgesContinuousOperation>(magazine);
  EXPECT_FALSE(Execute(refused).Success);
  EXPECT_EQ(refused->ErrorCode, ErrorCodes::NotEnoughSpace);
}

TEST_F(AmmunitionTest, TakesOverHowManyTheServerHasUnloaded) {
  // The server's count decides: the magazine ends with 10 - unloadedThere. With 0 or a negative
  // count, the new stack must vanish, hence -1. With 0 here and 2 there, the client must still end
  // with a stack of 2.
  struct {
    int32_t unloadedHere, unloadedThere;
    int32_t expectedStack, expectedMagazine;
  } const cases[] = {{4, 5, 5, 5}, {4, 3, 3, 7}, {4, 0, -1, 10}, {0, 2, 2, 8}, {0, 0, -1, 10}, {4, -100, -1, 10}};
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
    Fill(magazine, {{Cartridges, 10}});
    const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
    const auto before = client.Describe();
    // The first operation is reverted and has to leave no trace, because the second one starts
    // from the same magazine.
    UnloadCartridgesContinuousOperation refused(magazine), unload(magazine);
    Start(refused, c.unloadedHere);
    EXPECT_TRUE(refused.RevertLocally(client.Context, me));
    EXPECT_EQ(client.Describe(), before);
    Start(unload, c.unloadedHere);
    UnloadCartridgesContinuousOperation::FinishConfirmation confirmation;
    confirmation.ItemId = magazine;
    // The server must answer with the id that the client uses for the new stack, as the result is
    // looked up under it.
    confirmation.NewCartridgeId = unload.NewCartridgeId;
    confirmation.UnloadedCartridgesCount = c.unloadedThere;
    EXPECT_TRUE(unload.OnFinishConfirmed(client.Context, confirmation, me));
    EXPECT_EQ(In(client, unload.NewCartridgeId), c.expectedStack);
    EXPECT_EQ(In(client, magazine), c.expectedMagazine);
  }
}

TEST_F(AmmunitionTest, FiredCartridgesAreNotUnloaded) {
  const core::UniqueId crate = PutIntoWorld(Bag), magazine = Put(Magazine, crate, {0, 0});
  Fill(magazine, {{Cartridges, 5}});
  const auto unload = std::make_shared<UnloadCartridgesContinuousOperation>(magazine);
  clientProcessor.Execute(unload);
  Pass(0.2f);
  // Both magazines are emptied in the middle of the unload, as if the weapon had been fired.
  for (TestSide* side : {&client, &server})
    side->Items.Find(magazine)->GetComponent<MagazineComponent>()->SetCartridgesCountLeft(0);
  Pass(1);
  // The exact count depends on timing, so the test asks for less than the 5 cartridges from the
  // start. A stack that is gone counts as -1 and passes, too.
  EXPECT_LT(In(server, unload->NewCartridgeId), 5);
  ExpectSameItems();
}

// Between raids, magazines are unloaded at once.
class UnloadAtOnceTest : public AmmunitionTest {
 protected:
  UnloadAtOnceTest() {
    world.IsBattleSession = false;
    // The inventory exists here already, since members are initialized before the constructor's
    // body runs.
    for (TestSide* side : {&client, &server}) side->Player(kMe).Inventory = side->Items.Find(inventory);
  }

  // The order of these members matters: the page and the magazine are put into the inventory,
  // which must therefore be declared first.
  core::UniqueId inventory = PutIntoWorld(Bag), page = Put(Bag, inventory, {0, 0});
  core::UniqueId magazine = Put(Magazine, inventory, {1, 0});
};

TEST_F(UnloadAtOnceTest, FillsStacksFirst) {
  const core::UniqueId stack = Put(Cartridges, page, {0, 0}, 50);
  Fill(magazine, {{Tracers, 1}, {Cartridges, 25}});
  // Of the 25 cartridges, 10 fill the stack up to 60 and 15 go into a new stack. The tracer below
  // them is of a different kind and stays.
  EXPECT_TRUE(Execute(std::make_shared<UnloadCartridgesRequest>(magazine)).Success);
  Expect(stack, 60);
  Expect(magazine, 1);
  // The cartridges beyond the full stack make a new stack.
  EXPECT_EQ(server.Items.Find(inventory)->Container()->ItemsCount(), 3);
  ExpectSameItems();

  // With 1 cartridge in it, the old stack has room for all 25, which gives 26 and no further stack
  // in the inventory.
  for (TestSide* side : {&client, &server}) side->Items.Find(stack)->GetComponent<StackableComponent>()->SetQuantity(1);
  Fill(magazine, {{Cartridges, 25}});
  EXPECT_TRUE(Execute(std::make_shared<UnloadCartridgesRequest>(magazine)).Success);
  Expect(stack, 26);
  EXPECT_EQ(server.Items.Find(inventory)->Container()->ItemsCount(), 3);
  ExpectSameItems();
}

TEST_F(UnloadAtOnceTest, LosesAndMakesNoCartridges) {
  const core::UniqueId stack = Put(Cartridges, page, {0, 0}, 50);
  Fill(magazine, {{Cartridges, 25}});
  FillUp(inventory);
  FillUp(page);
  const auto before = client.Describe();
  // Only 10 of the 25 cartridges would fit. The client's check refuses such an unload as a whole
  // instead of doing a part of it.
  const auto refused = std::make_shared<UnloadCartridgesRequest>(magazine);
  EXPECT_FALSE(Execute(refused).Success);
  EXPECT_EQ(refused->ErrorCode, ErrorCodes::NotEnoughSpace);
  EXPECT_EQ(client.Describe(), before);

  // An authority that gets the request without the client's check unloads only the cartridges that have a place.
  UnloadCartridgesRequest request(magazine);
  // The stack takes 10 cartridges and is full at 60, and the other 15 stay in the magazine. A
  // partial unload is an answer, not a refusal.
  const ItemOperationPtr response = request.ExecuteAuthoritative(server.Context, server.Player(kMe).Connection);
  EXPECT_FALSE(IsRefusal(response.get()));
  EXPECT_EQ(In(server, stack), 60);
  EXPECT_EQ(In(server, magazine), 15);
  // A second request finds no place for any cartridge and fails, and the magazine must keep its
  // 15.
  EXPECT_TRUE(request.ExecuteAuthoritative(server.Context, server.Player(kMe).Connection)
                  ->GetType()
                  .IsA<FailedItemOperationResponse>());
  EXPECT_EQ(In(server, magazine), 15);
}

TEST_F(UnloadAtOnceTest, RevertsARefusedUnload) {
  const core::UniqueId stack = Put(Cartridges, page, {0, 0}, 50);
  Fill(magazine, {{Cartridges, 25}});
  // Now just the client believes that there are 25 cartridges, so its own check passes and the
  // refusal comes from the server.
  server.Items.Find(magazine)->GetComponent<MagazineComponent>()->SetCartridgesCountLeft(0);
  EXPECT_FALSE(Execute(std::make_shared<UnloadCartridgesRequest>(magazine)).Success);
  // The client had already filled this stack, so the revert must take the added cartridges out
  // again.
  EXPECT_EQ(In(client, stack), 50);
}

// --- Armor

TEST_F(AmmunitionTest, ArmorIsShotOff) {
  const core::UniqueId armor = Equip(Bag, kMe, BackpackSlot), inside = Put(Stones, armor, {0, 0});
  const core::ConnectionIdPtr& me = server.Player(kMe).Connection;
  // An empty optional differs from any player, so the comparison below also fails if no event
  // arrives.
  std::optional<int32_t> owner;
  client.Events.Subscribe<ItemBrokenEventArgs>([&](const auto& e) { owner = e.OwnerPlayerId; }, this);
  // The stones lie inside the worn item and not in a slot, so they can't be shot off.
  EXPECT_FALSE(serverProcessor.Execute(std::make_shared<ShootOffItemOperation>(inside), {}, me));
  EXPECT_TRUE(serverProcessor.Execute(std::make_shared<ShootOffItemOperation>(armor), {}, me));
  Pass(1);
  EXPECT_EQ(owner, kMe);
  for (TestSide* side : {&client, &server}) {
    EXPECT_EQ(side->Player(kMe).Loadout->GetItemFromSlot(BackpackSlot), nullptr);
    // The armor leaves its slot but isn't destroyed, so both sides must still know the item.
    EXPECT_TRUE(side->Items.Has(armor));
  }
}

}  // namespace items
