/*
 * Tests how items leave a player for the ground or a quest, and how they come back. The fixture
 * keeps a client and a server holding the same items. A test lays items out on both, runs an
 * operation through one of the processors and lets time pass until the other side has followed.
 * Two tests wrap this in a lambda that compares both sides after its step, so a refusal is also
 * checked for leaving them equal.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/PickUpItemOperation.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/moving/PlaceItemOperation.h"

namespace items {

namespace {

class DropAndPickUpTest : public OperationsTest {
 protected:
  // Read from the server but valid for the client too, since the fixture derives a loadout's id
  // from the player's number.
  const core::UniqueId& LoadoutId() const { return server.Player(kMe).Loadout->Id(); }
  // Marks the item as busy on both sides, or frees it when given nullopt. Marking one side only
  // would make client and server judge the same item differently.
  void SetWork(const core::UniqueId& itemId, const std::optional<ContinuousOperationDto>& work) {
    for (const TestSide* side : {&client, &server})
      side->Items.Find(itemId)->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(work);
  }

  engine::LogCapture log;
};

}  // namespace

TEST_F(DropAndPickUpTest, DropsOwnDroppableItemsOnly) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), plank = Put(Plank, bag, {0, 0});
  const core::UniqueId stash = Equip(Bag, kMe, SafeStashSlot), theirs = Equip(Bag, kOther, BackpackSlot);
  std::vector<core::UniqueId> spawned;
  server.Events.Subscribe<SpawnItemEventArgs>(
      [&](const auto& e) {
        // Each event adds two ids, the item and then where it came from, so the four ids expected
        // at the end mean exactly two drops.
        spawned.insert(spawned.end(), {e.ItemId, e.SpawnSourceId});
      },
      this);

  EXPECT_TRUE(Execute(std::make_shared<DropItemOperation>(plank)).Success);
  EXPECT_FALSE(server.Items.Find(plank)->HasParent());
  for (const core::UniqueId& id : {plank, stash, theirs})  // on the ground, undroppable, the other player's
    EXPECT_FALSE(Execute(std::make_shared<DropItemOperation>(id)).Success);
  // This client reports a drop but keeps the bag. The server must take the bag away.
  DropItemOperation phantom(bag, LoadoutId());
  SendToServer(phantom);
  EXPECT_FALSE(server.Player(kMe).Loadout->ContainsItem(bag));
  EXPECT_EQ(spawned, (std::vector{plank, bag, bag, LoadoutId()}));
}

TEST_F(DropAndPickUpTest, TheServerFindsAPlaceAndTheClientRepeatsIt) {
  // The fixture gives these two slots no filter, so they are filled to rule them out as places for
  // the items picked up below.
  for (const TestSlot slot : {SafeStashSlot, TorsoSlot}) Equip(Stones, kMe, slot);
  const core::UniqueId rifle = PutIntoWorld(Rifle), bag = PutIntoWorld(Bag), plank = PutIntoWorld(Plank);
  const auto pickUp = [&](const core::UniqueId& id) {
    const bool isDone = serverProcessor.Execute(std::make_shared<PickUpItemOperation>(id, LoadoutId()), {},
                                                server.Player(kMe).Connection);
    Pass(1);
    ExpectSameItems();
    return isDone;
  };
  // A distance of 4 is beyond the ItemsLootingMaxRange of 3. Items without an entry are at
  // distance 0, so clearing the map brings the rifle within reach.
  world.Distances = {{rifle, 4}};
  EXPECT_FALSE(pickUp(rifle));
  world.Distances.clear();
  EXPECT_TRUE(pickUp(rifle));
  SetWork(bag, ContinuousOperationDto());
  EXPECT_FALSE(pickUp(bag)) << "a bag can't be picked up during a search";
  SetWork(bag, std::nullopt);
  EXPECT_TRUE(pickUp(bag));
  EXPECT_TRUE(pickUp(plank));
  EXPECT_EQ(client.Items.Find(plank)->Parent(), client.Items.Find(bag));
  EXPECT_FALSE(pickUp(rifle));  // the rifle no longer lies on the ground
  // Rifle, bag and plank were moved; the three refusals add nothing.
  EXPECT_EQ(client.ConfirmedMoves, 3);
  EXPECT_EQ(server.ConfirmedMoves, 3);

  const core::UniqueId stones = Put(Stones, Equip(Bag, kOther, BackpackSlot), {0, 0});
  Item& dropped = *server.Items.Find(stones);
  // Changes the server's container alone, so the client still has the stones in the other player's
  // bag when it has to repeat the pick-up.
  dropped.Parent()->Container()->RemoveItem(dropped);
  EXPECT_TRUE(pickUp(stones)) << "the client doesn't know yet that the other player has dropped the stones";
}

TEST_F(DropAndPickUpTest, PredictedPickUpsReachFar) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), plank = PutIntoWorld(Plank), rifle = PutIntoWorld(Rifle);
  for (const TestSlot slot : {SafeStashSlot, TorsoSlot}) Equip(Stones, kMe, slot);
  // Only single columns are free in the bag, so the plank has to be turned.
  for (int32_t row = 0; row < 6; ++row)
    for (const int32_t column : {1, 3}) Put(Stones, bag, {column, row});
  // A turned plank is 2 wide and 1 high and fits into neither free column, while upright, at 1 by
  // 2, it does.
  for (TestSide* side : {&client, &server}) side->Items.Find(plank)->SetRotated(true);
  // Items named here may be taken from afar: the loop expects a refusal at 40 and success at 39,
  // while the common stones are refused at 4.
  world.PickedUpByClients = {rifle, plank};
  const core::UniqueId common = PutIntoWorld(Stones);
  world.Distances[common] = 4;
  EXPECT_FALSE(Execute(std::make_shared<PickupPredictedItemOperation>(common, LoadoutId())).Success);
  for (const core::UniqueId& id : {rifle, plank}) {
    world.Distances[id] = 40;
    EXPECT_FALSE(Execute(std::make_shared<PickupPredictedItemOperation>(id, LoadoutId())).Success);
    world.Distances[id] = 39;
    EXPECT_TRUE(Execute(std::make_shared<PickupPredictedItemOperation>(id, LoadoutId())).Success);
    EXPECT_TRUE(client.Player(kMe).Loadout->ContainsItem(id));
    ExpectSameItems();
  }
}

TEST_F(DropAndPickUpTest, QuestsTakeTheItemsHandedOver) {
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot), stones = Put(Stones, bag, {0, 0}, 5);
  const core::UniqueId plank = Put(Plank, bag, {1, 0}), rifle = Put(Rifle, bag, {0, 3});
  const core::UniqueId magazine = Put(Magazine, rifle, {0, 0}), stash = Equip(Bag, kMe, SafeStashSlot);
  const core::UniqueId pouch = Put(Bag, bag, {3, 0});
  Put(Stones, pouch, {0, 0}, 1);
  // The pointer is kept because the number of items taken is read from the operation after the
  // server has run it.
  const auto place = [&](std::vector<core::CountedUniqueId> items) {
    const auto operation = std::make_shared<PlaceItemOperation>(kMe, nullptr, std::move(items));
    serverProcessor.Execute(operation, {}, server.Player(kMe).Connection);
    Pass(1);
    ExpectSameItems();
    return operation->ActuallyTakenItemsCount;
  };
  EXPECT_EQ(place({{stones, 3}, {magazine, 1}}), 0);  // the quest takes all items or none
  EXPECT_EQ(place({{stones, 3}, {stash, 1}}), 0);
  EXPECT_EQ(place({{pouch, 1}}), 0) << "a filled pouch isn't taken, as its contents would be lost";
  SetWork(plank, ContinuousOperationDto());
  EXPECT_EQ(place({{plank, 1}}), 0);
  SetWork(plank, std::nullopt);
  // Three stones and one plank make 4: the plank named twice counts once, and the repetition
  // doesn't refuse the rest.
  EXPECT_EQ(place({{stones, 3}, {plank, 1}, {plank, 1}}), 4);  // there is only a single plank
  // Of 5 stones 3 are gone, so a request for 9 yields the last 2. Too high a count lowers the
  // result instead of refusing it.
  EXPECT_EQ(place({{stones, 9}}), 2);
  EXPECT_FALSE(client.Player(kMe).Loadout->ContainsItem(stones));
}

}  // namespace items
