/*
 * Tests searching a container, which takes time in a raid and reveals its contents to the client
 * at the end. Most cases hide an item on the server only and then check whether the client has
 * learned of it. They cover the duration, a cancelled search, a container already in use, items
 * moved meanwhile, a dead player's equipment and the immediate request used between raids.
 */
#include "OperationsFixture.h"
#include "items/components/UsageComponents.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"

namespace items {

namespace {

class InspectItemsContainerTest : public OperationsTest {
 protected:
  // Puts an item into the container that the client doesn't know of.
  core::UniqueId Hide(const core::UniqueId& container) {
    // Created on the server alone, in contrast to the fixture's Put. Until a search reveals it,
    // the two sides differ, so ExpectSameItems would fail.
    const ItemPtr item = server.Items.Create(IdOf(Stones));
    EXPECT_TRUE(server.Items.Find(container)->Container()->AddItem(*item));
    return item->Id();
  }
  bool ClientHas(const core::UniqueId& id) const { return client.Items.Has(id); }
  // Also expects both sides to agree, so each use checks the client's record along with the
  // server's.
  bool HasSearched(const core::UniqueId& id) const {
    EXPECT_EQ(client.Player(kMe).Statuses.IsInspected(id), server.Player(kMe).Statuses.IsInspected(id));
    return server.Player(kMe).Statuses.IsInspected(id);
  }
};

using Search = InspectItemsContainerContinuousOperation;

}  // namespace

TEST_F(InspectItemsContainerTest, TakesItsTimeAndShowsTheContents) {
  const core::UniqueId crate = PutIntoWorld(Bag), hidden = Hide(crate);
  float duration = 0;
  client.Events.Subscribe<ContinuousOperationStartedEventArgs>([&](const auto& e) { duration = e.OperationDuration; },
                                                               this);
  world.Attributes.Values[AttributeId::ContainerInspectTimeMultiplier] = 0.8f;
  clientProcessor.Execute(std::make_shared<Search>(crate));
  Pass(9);
  // The bag has 4 x 6 = 24 cells at 0.5 seconds each, and the multiplier 0.8 makes 9.6 of these 12
  // seconds. The search is therefore still running after 9 seconds and over after 10.
  EXPECT_FLOAT_EQ(duration, 9.6f);
  EXPECT_TRUE(server.Items.Find(crate)->IsLocked());
  EXPECT_FALSE(ClientHas(hidden));
  Pass(1);
  EXPECT_TRUE(HasSearched(crate));
  EXPECT_TRUE(ClientHas(hidden));
  ExpectSameItems();

  // The override replaces the time per cell, while the multiplier still applies: 24 x 0.1 x 0.8 =
  // 1.92. Both sides get it, so that they reckon with the same duration.
  for (TestSide* side : {&client, &server}) {
    side->Items.Find(crate)->AddComponent(
        std::make_unique<InspectTimeOverride>(InspectTimeOverrideData{.CellInspectTime = 0.1f}));
  }
  EXPECT_TRUE(Execute(std::make_shared<Search>(crate)).Success);
  EXPECT_FLOAT_EQ(duration, 1.92f);
}

TEST_F(InspectItemsContainerTest, ShowsNothingWhenItIsCancelled) {
  const core::UniqueId crate = PutIntoWorld(Bag), hidden = Hide(crate);
  int finished = 0;
  client.Events.Subscribe<ContinuousOperationFinishedEventArgs>([&](const auto&) { ++finished; }, this);
  SetDelay(0.3f);
  const auto search = std::make_shared<Search>(crate);
  clientProcessor.Execute(search);
  Pass(5);
  clientProcessor.Cancel(search->OperationId, nullptr);
  // Together with the first 5 seconds this exceeds the 12 that 24 cells need before any
  // multiplier, so a search that had secretly gone on would have shown the item.
  Pass(10);
  // With a delay of 0.3 seconds the server hears of the cancellation later than the client, yet
  // the client must report the end only once.
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(HasSearched(crate));
  EXPECT_FALSE(ClientHas(hidden));
  EXPECT_FALSE(client.Items.Find(crate)->IsLocked() || server.Items.Find(crate)->IsLocked());
}

TEST_F(InspectItemsContainerTest, WhoComesSecondIsToldThatTheContainerIsInUse) {
  const core::UniqueId crate = PutIntoWorld(Bag);
  // Another player has begun to search it, which this client doesn't know yet.
  server.Items.Find(crate)->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(
      ContinuousOperationDto());
  ErrorCodes reason = ErrorCodes::None;
  clientProcessor.Execute(std::make_shared<Search>(crate),
                          [&](const auto& result) { reason = result.ErrorInfo.ErrorCode; });
  Pass(1);
  EXPECT_EQ(reason, ErrorCodes::IsInUse);
}

// The server's list of contents may still name items that the client has taken in the meantime.
TEST_F(InspectItemsContainerTest, ItemsTakenDuringTheSearchStayTaken) {
  const core::UniqueId crate = PutIntoWorld(Bag), bag = Equip(Bag, kMe, BackpackSlot), hidden = Hide(crate);
  std::vector<core::UniqueId> taken;
  // The stones fill rows 1 to 5 and leave row 0 for the item hidden before them.
  for (int32_t i = 0; i < 20; ++i) taken.push_back(Put(Stones, crate, {i % 4, 1 + i / 4}));
  // The search lasts 24 x 0.5 x 0.05 = 0.6 seconds, plus 0.3 for each direction of the connection.
  // The loop below takes 2 seconds, so the contents arrive while stones are still being moved.
  world.Attributes.Values[AttributeId::ContainerInspectTimeMultiplier] = 0.05f;
  SetDelay(0.3f);
  clientProcessor.Execute(std::make_shared<Search>(crate));
  for (const core::UniqueId& id : taken) {
    clientProcessor.Execute(std::make_shared<AddItemOperation>(id, bag));
    Pass(0.1f);
  }
  Pass(20);
  EXPECT_TRUE(ClientHas(hidden));
  for (const core::UniqueId& id : taken) EXPECT_EQ(client.Items.Find(id)->Parent()->Id(), bag);
  ExpectSameItems();
}

TEST_F(InspectItemsContainerTest, SearchesAllContainersOfADeadPlayer) {
  const core::UniqueId backpack = Equip(Bag, kOther, BackpackSlot), pocket = Put(Bag, backpack, {0, 0});
  const core::UniqueId stash = Equip(Bag, kOther, SafeStashSlot), rifle = Equip(Rifle, kOther, WeaponSlot);
  const core::UniqueId hidden[] = {Hide(backpack), Hide(stash)};
  const core::UniqueId loadout = server.Player(kOther).Loadout->Id();
  const auto search = std::make_shared<Search>(loadout);
  // Refused as long as the owner is alive. The same operation is used again once the player counts
  // as dead.
  EXPECT_FALSE(clientProcessor.Execute(search));
  world.DeadPlayers = {kOther};
  std::vector<core::UniqueId> inspected;
  server.Events.Subscribe<ItemInspectedEventArgs>([&](const auto& e) { inspected.push_back(e.ItemId); }, this);

  // A player who has searched only the backpack must not learn the contents of the stash.
  EXPECT_TRUE(Execute(std::make_shared<Search>(backpack)).Success);
  clientProcessor.Execute(search);
  Pass(1);
  clientProcessor.Cancel(search->OperationId, nullptr);
  Pass(1);
  EXPECT_FALSE(ClientHas(hidden[1]));

  EXPECT_TRUE(Execute(std::make_shared<Search>(loadout)).Success);
  EXPECT_TRUE(HasSearched(backpack) && HasSearched(stash));
  // Only containers worn directly are searched. The pocket inside the backpack stays unsearched,
  // and so does the rifle, though it can hold a magazine.
  EXPECT_FALSE(HasSearched(pocket) || HasSearched(rifle));
  EXPECT_TRUE(ClientHas(hidden[0]) && ClientHas(hidden[1]));
  server.Events.Update();
  // The backpack was searched on its own and again with the loadout, but is reported only once.
  EXPECT_EQ(inspected, (std::vector{backpack, stash}));
  ExpectSameItems();
}

TEST_F(InspectItemsContainerTest, IsOverAtOnceBetweenRaids) {
  world.IsBattleSession = false;
  const core::UniqueId crate = PutIntoWorld(Bag), hidden = Hide(crate), stones = PutIntoWorld(Stones);
  EXPECT_TRUE(Execute(std::make_shared<InspectItemsContainerRequest>(crate)).Success);
  EXPECT_TRUE(HasSearched(crate));
  EXPECT_TRUE(ClientHas(hidden));
  // Stones have no container to inspect, so the request fails.
  EXPECT_FALSE(Execute(std::make_shared<InspectItemsContainerRequest>(stones)).Success);
  ExpectSameItems();
}

}  // namespace items
