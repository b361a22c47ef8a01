/*
 * Tests the shared helpers behind item operations: whether a player can reach an item, how a
 * removed item is put back, which items are reported as taken, and when a shop is involved. The
 * tests use the common fixture directly and steer it through its fake world, whose distances, dead
 * players and session kind decide the answers about reach. Most checks call a helper on one side's
 * context, without running a whole operation.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"

namespace items {

TEST_F(OperationsTest, PlayersReachOwnAndNearbyItems) {
  const core::UniqueId crate = PutIntoWorld(Bag), stones = Put(Stones, crate, {0, 0});
  const core::UniqueId othersBag = Equip(Bag, kOther, BackpackSlot);
  const core::UniqueId othersStones = Put(Stones, othersBag, {0, 0});
  const core::UniqueId other = server.Player(kOther).Loadout->Id();
  // A maxDistance of 0 or -1 leaves the usual limits in force. Those differ: the crate is
  // reachable at 2.9 but not at 3, the dead character at 1.9 but not at 2.
  struct {
    core::UniqueId item;
    float distance;
    float maxDistance;
    bool isDead;
    bool isInRange;
  } const cases[] = {
      {stones, 2.9f, 0, false, true},       // stones are as far away as their crate
      {stones, 3, -1, false, false},        // an item exactly at the limit is too far
      {stones, 3, 3.1f, false, true},       // the caller's own limit replaces the usual limit
      {stones, -1, 10, false, false},       // a distance of -1: not in the world
      {othersStones, 1.9f, 0, true, true},  // stones on a dead character
      {othersStones, 2, 0, true, false},
      {other, 1, 0, true, true},
      {other, 1, 0, false, false},  // a living character is out of reach
      {core::UniqueId::New(), 0, 5, true, false},
      {core::UniqueId::Empty, 0, 5, true, false},
  };
  for (const auto& c : cases) {
    // Only the outermost holders get a distance, so the answer for stones has to come from the
    // crate or character that holds them.
    world.Distances = {{crate, c.distance}, {other, c.distance}};
    world.DeadPlayers.clear();
    if (c.isDead) world.DeadPlayers.insert(kOther);
    EXPECT_EQ(Utils::IsPlayerInRangeOfItem(server.Context, kMe, c.item, c.maxDistance), c.isInRange)
        << "case " << &c - cases;
  }
  // The last case left the crate at distance 0, well within 5, so it is the empty player id that
  // causes the refusal.
  EXPECT_FALSE(Utils::IsPlayerInRangeOfItem(server.Context, {}, stones, 5));
  world.IsBattleSession = false;
  // Outside a battle session reach isn't limited: even an empty player and an empty item pass.
  EXPECT_TRUE(Utils::IsPlayerInRangeOfItem(server.Context, {}, core::UniqueId::Empty, 0));
}

TEST_F(OperationsTest, AnItemOutOfTheWorldCanComeBack) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), stones = Put(Stones, bag, {2, 3}, 40);
  const auto before = client.Describe();
  // First the stones alone, then the bag with the stones in it; either way the stones must vanish.
  // The second round relies on the first having restored everything.
  for (const core::UniqueId& id : {stones, bag}) {
    const auto removed = Utils::RemoveItemFromStorageAndPublishEvent(*client.Items.Find(id), client.Context);
    ASSERT_TRUE(removed);
    EXPECT_FALSE(client.Items.Find(stones));
    EXPECT_TRUE(removed->Restore(client.Context));
    EXPECT_EQ(client.Describe(), before);
  }
}

TEST_F(OperationsTest, TakenItemEventsNameSearchedItemsOnly) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), inner = Put(Bag, bag, {0, 0});
  const core::UniqueId stones = Put(Stones, inner, {0, 0}, 12);
  std::vector<core::UniqueId> taken;
  server.Events.Subscribe<ItemTakenServerOnlyEventArgs>(
      [&](const ItemTakenServerOnlyEventArgs& eventArgs) { taken.push_back(eventArgs.ItemId); }, this);
  const auto publish = [&](const ParentCache& prevPlace) {
    taken.clear();
    // Publishing only queues the events. Update hands them out, so the list is filled before it is
    // returned.
    Utils::PublishPlayerItemTakenEventsIfNecessary(server.Context, *server.Items.Find(bag), prevPlace);
    server.Events.Update();
    return taken;
  };
  using Ids = std::vector<core::UniqueId>;
  EXPECT_EQ(publish({}), (Ids{bag}));
  server.Player(kMe).Statuses.Inspected = {bag};
  // The stones lie two levels deep, and are listed although the inner bag around them is not.
  EXPECT_EQ(publish({}), (Ids{bag, stones}));  // the inner bag wasn't searched
  const ParentCache mine(*server.Items.Find(bag), server.Context, ItemSlotAccess::ForEveryone);
  // The bag was the player's own before, so nothing counts as taken. An empty previous place, as
  // above, does count.
  EXPECT_EQ(publish(mine), Ids());
}

TEST_F(OperationsTest, ShopsAreForShopOperations) {
  engine::LogCapture log;
  const core::UniqueId trader = PutIntoWorld(Trader), goods = Put(Stones, trader, {0, 0}), mine = PutIntoWorld(Stones);
  const auto find = [&](const core::UniqueId& id) { return server.Items.Find(id); };
  // Either the item itself lies in a shop or the second argument is one; a loose item with no
  // target is neither.
  EXPECT_TRUE(Utils::IsInteractingWithShop(*find(goods), nullptr, nullptr));
  EXPECT_TRUE(Utils::IsInteractingWithShop(*find(mine), find(trader), nullptr));
  EXPECT_FALSE(Utils::IsInteractingWithShop(*find(mine), nullptr, nullptr));
}

}  // namespace items
