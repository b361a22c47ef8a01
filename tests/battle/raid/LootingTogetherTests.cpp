/*
 * Lets several clients with slow connections work on the same crate, body and bags, and checks
 * that what they see ends up equal to what the server has. The fixture kills one player, puts a
 * crate beside the body and tells each client of the other characters. Tests then fill containers
 * on the server, let the workers search them, start operations through Do() or Pick() and compare
 * both sides with ExpectSameThings(). Waits shorter than the round trip are deliberate, since they
 * make one step overtake the answer to another. The random test at the end mixes these operations
 * and also counts that no unit gets lost.
 */
#include <algorithm>
#include <random>
#include <set>

#include "WorkOnItemsFixture.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/Interactions.h"
#include "core/events/NetworkProblems.h"
#include "engine/entity/Transforms.h"
#include "items/components/EconomicComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/DropItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// These numbers become full template ids in TemplateId(), which MakeItem() calls.
const char* const kScrap = "002";
const char* const kCartridges = "003";
const char* const kMagazine = "004";
const char* const kRifle = "005";
const char* const kBackpack = "009";  // also used as the crate

}  // namespace

// Players around a crate and a dead player, which they have all searched.
class LootingTogetherTest : public WorkOnItemsTest {
 protected:
  // The order matters: the victim joins before the other workers are added, and the crate spawns
  // at the victim's character. MeetOthers() comes after the first wait, as it needs the clients'
  // copies of the characters.
  explicit LootingTogetherTest(const engine::BenchSettings& settings = {.roundTripMs = 100}, int count = 2)
      : WorkOnItemsTest(settings), victim(JoinFromAfar()) {
    while (static_cast<int>(workers.size()) < count) AddWorker();
    Session().SetPlayerIsDead(victim.playerIds[0], true);
    crate = MakeItem(kBackpack);
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = crate->Id();
    spawn.SpawnSourceId = Session().GetCharacterItemId(victim.playerIds[0]);
    // The crate stays where it is and serves as a fixed container, so players can take things out
    // of it but not the crate itself.
    spawn.SpawnOptions = items::ItemSpawnOptions::NonPickable;
    events.Publish(spawn);
    Wait(1);
    for (const auto& each : workers) {
      // The handler refers to this fixture, which is also the key for removing it later. Problems
      // of all clients go into one counter.
      each->events.Subscribe<core::CommonNetworkProblemEventArgs>([this](const auto&) { ++problems; }, this);
      MeetOthers(*each);
    }
    Body().ReworkMeUpdateEquipmentVersion();
    Wait(1);
  }
  // The workers belong to the base class and outlive this part of the object, so their handlers
  // have to go before the counter does.
  ~LootingTogetherTest() override {
    for (const auto& each : workers) each->events.UnsubscribeByKey(this);
  }

  // This is the server's session. The clients' own sessions are reached through client.session of
  // each worker.
  BattleSession& Session() { return raid->BattleSession(); }
  items::Equipment& Body() { return *Session().GetPlayerEquipment(victim.playerIds[0]); }

  // Tells the client of all characters, as in a raid with figures.
  void MeetOthers(Worker& worker) {
    // Here seen is the client's session, while Session() is the server's and supplies the true
    // ids. The player is registered first, then tied to the copy of the character, and last the
    // character's item id is tied to the same copy.
    BattleSession& seen = worker.client.session;
    const auto meet = [&](const Player& player) {
      const int32_t playerId = player.playerIds[0];
      const Entity copy = worker.player.client.CopyOf(CharacterOf(player));
      const UniqueId characterId = Session().GetCharacterItemId(playerId);
      seen.EnsurePlayerExist(playerId).CharacterItemId = characterId;
      seen.SetPlayerEntity(playerId, copy);
      seen.SceneObjectManager().SetItemEntity(characterId, copy);
    };
    for (const auto& each : workers) meet(each->player);
    meet(victim);
    // The death was set by hand on the server, so it has to be set by hand on the client too.
    seen.SetPlayerIsDead(victim.playerIds[0], true);
  }

  // The new item lies nowhere yet, and the caller has to place it or spawn it. The count has an
  // effect only on items that can be stacked and is ignored for others.
  items::ItemPtr MakeItem(const char* number, int32_t count = 1) {
    const items::ItemPtr item = Session().ItemsManager().Create(TemplateId(number));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    return item;
  }
  // Changes the server's container directly, without an operation by a player. The tests do this
  // before Search(), so that the content is complete when the clients look inside. Just the id is
  // returned, and callers find the item again through the items manager.
  UniqueId PutInto(const items::Item& container, const char* number, int32_t count = 1) {
    const items::ItemPtr item = MakeItem(number, count);
    EXPECT_TRUE(container.Container()->AddItem(*item));
    return item->Id();
  }
  // The players search one after another, with 20 seconds for each, so that no search meets a
  // container that is still in use. Two workers therefore spend 40 seconds on each container.
  void Search(const UniqueId& containerId) {
    for (const auto& each : workers) {
      EXPECT_TRUE(each->Start(std::make_shared<items::InspectItemsContainerContinuousOperation>(containerId)))
          << log.Text();
      Wait(20);
    }
  }

  // The content of the container, except bags that the player hasn't searched.
  std::string DescribeContent(const items::Item* container, const Worker& who) {
    // An item that the client doesn't know at all gives the same text as one that is no container.
    // It differs from any real content, so a missing copy fails the comparison.
    if (!container || !container->IsContainer()) return "unknown";
    // The server's record of searches is used even if the container is the client's copy. Both
    // texts then leave out the same things, and a difference between them is a real one.
    const items::IItemStatusProvider* statuses = Session().GetItemStatusProvider(who.player.playerIds[0]);
    const auto isHidden = [&](const items::Item& item) {
      // The walk starts at the parent, so an unsearched bag itself is still listed while the
      // things inside it are not, however deep they lie.
      for (const items::Item* around = item.Parent(); around; around = around->Parent())
        if (around->IsInspectable() && !statuses->IsInspected(around->Id())) return true;
      return false;
    };
    // The set sorts the lines, so the two sides may keep their items in a different order and
    // still compare equal.
    std::set<std::string> texts;
    for (const items::Item& item : container->Container()->GetItems(true)) {
      if (isHidden(item)) continue;
      // The cell is the one in the item's direct parent, which for nested items is not the
      // container being described.
      const items::Cell cell = item.Parent()->Container()->GetItemPosition(item);
      texts.insert(Describe(item) + " at " + std::to_string(cell.I) + "," + std::to_string(cell.J) +
                   (item.IsLocked() ? " in use" : ""));
    }
    std::string text = container->IsLocked() ? "in use\n" : "";
    for (const std::string& state : texts) text += state + '\n';
    return text;
  }
  // Compares both sides: the players' own items, and the content of each container that they have searched.
  void ExpectSameThings(const std::string& when) {
    // The containers are collected from the server, so one that a client lacks is still compared
    // and shows up as unknown there.
    std::vector<const items::Item*> containers{crate.get()};
    for (const auto& [slotIndex, item] : Body().GetEquippedItems()) containers.push_back(&item);
    const engine::EntityQuery lying = World().NewQuery().All<DroppedItem, ItemLink>();
    Each(lying, [&](Entity entity) { containers.push_back(World().Get<ItemLink>(entity)->Item.get()); });
    for (const items::Item* container : containers)
      for (const auto& each : workers) {
        const items::IItemStatusProvider* statuses = Session().GetItemStatusProvider(each->player.playerIds[0]);
        // A client isn't expected to know the content of a container that its player hasn't
        // searched, so such pairs are skipped.
        if (!container->IsContainer() || !items::ItemUtils::IsInspected(*container, statuses)) continue;
        EXPECT_EQ(DescribeContent(container, *each),
                  DescribeContent(each->client.session.ItemsManager().Find(container->Id()), *each))
            << when << ": player " << each->player.playerIds[0];
      }
    for (const auto& each : workers) {
      const items::Equipment &real = each->onServer, &seen = *each->client.equipment;
      for (int32_t slot = 0; slot < real.SlotsCount(); ++slot) {
        // An empty slot gives an empty text on either side. An item that just one side has
        // therefore fails the comparison, and so does a different item in the same slot.
        const items::Item *item = real.GetItemFromSlot(slot), *copy = seen.GetItemFromSlot(slot);
        EXPECT_EQ(item ? Describe(*item) : "", copy ? Describe(*copy) : "") << when;
        if (!item || !item->IsContainer()) continue;
        EXPECT_EQ(DescribeContent(item, *each), DescribeContent(copy, *each))
            << when << ": player " << each->player.playerIds[0] << ", own items";
      }
    }
  }
  // Looks at the server's entities and not at the item, which may live on in a container or be
  // gone altogether.
  bool IsLying(const UniqueId& itemId) {
    const engine::EntityQuery lying = World().NewQuery().All<DroppedItem>();
    return std::ranges::any_of(lying.ToList(),
                               [&](Entity each) { return World().Get<DroppedItem>(each)->Id == itemId; });
  }
  // Adds the interaction to the server's entity directly, so the client takes no part in the
  // request and learns of the pickup afterwards. If the item no longer lies in the world nothing
  // happens, which the random test needs because its clients may choose from an old view.
  void Pick(Worker& who, const UniqueId& itemId) {
    const Entity entity = Session().SceneObjectManager().FindItemEntity(itemId);
    if (World().Has<DroppedItem>(entity))
      World().Add(entity, Interaction{.CharacterEntity = CharacterOf(who.player),
                                      .PlayerId = who.player.playerIds[0],
                                      .Action = InteractionAction::kPickUp});
  }
  // Expects the worker's client to accept the operation, and then lets the given time pass. Work
  // that goes on for a while needs enough seconds to finish, while 0 lets the next step begin
  // before the server has answered.
  void Do(Worker& who, const items::ItemOperationPtr& operation, float seconds = 1) {
    EXPECT_TRUE(who.Start(operation)) << operation->ToString() << "\n" << log.Text();
    Wait(seconds);
  }

  Player& victim;
  // Keeps the crate at hand for the whole test, as most tests refer to it by id or look inside.
  items::ItemPtr crate;
  // Counts the network problems that the clients have reported. Tests expect 0 at the end, since a
  // client whose view has drifted from the server's counts as a failure even if it recovers.
  int problems = 0;
};

// Takes one set of items through splitting, stacking, loading, dropping and picking up, and
// compares both sides after these steps, so that a failure names the step that caused it.
TEST_F(LootingTogetherTest, AllClientsSeeTheSameLoot) {
  Worker &one = *workers[0], &other = *workers[1];
  const UniqueId cartridges = PutInto(*crate, kCartridges, 25), magazine = PutInto(*crate, kMagazine);
  Search(crate->Id());
  ExpectSameThings("searched");

  // Ten of the 25 cartridges become a stack of their own and 15 stay under the old id, which the
  // next steps go on using.
  Do(one, std::make_shared<items::SplitItemOperationRequest>(*Session().ItemsManager().Find(cartridges), 10));
  ExpectSameThings("split");
  Do(one, std::make_shared<items::StackItemsOperation>(Put(kCartridges, 30), cartridges));
  ExpectSameThings("stacked");
  // Loading goes on cartridge by cartridge, so it gets 30 seconds instead of the usual one.
  Do(one, std::make_shared<items::LoadCartridgesContinuousOperation>(cartridges, magazine), 30);
  ExpectSameThings("loaded");

  // One player drops this and the other puts it into the crate, so it passes from one client's own
  // items to the other's without being handed over directly.
  const UniqueId scrap = Put(kScrap);
  Do(one, std::make_shared<items::DropItemOperation>(scrap));
  Do(other, std::make_shared<items::AddItemOperation>(scrap, crate->Id()));
  ExpectSameThings("dropped and put away");

  // The player drops a bag with a magazine, as a gift for the other player.
  const UniqueId bag = Bag(one.onServer).OwnerId(), gift = magazine;
  Do(one, std::make_shared<items::DropItemOperation>(bag));
  // The other player has to search the bag first. Without that its content would stay hidden from
  // this player, and the comparison would skip it.
  Do(other, std::make_shared<items::InspectItemsContainerContinuousOperation>(bag), 20);
  Do(other, std::make_shared<items::AddItemOperation>(gift, bag));
  ExpectSameThings("given");
  Pick(one, bag);
  Wait(1);
  // The magazine was put in while the bag lay on the ground, and picking up the bag has to bring
  // it along.
  EXPECT_TRUE(one.onServer.ContainsItem(gift)) << log.Text();
  ExpectSameThings("picked up");
  EXPECT_EQ(problems, 0);
}

// Starts new operations before the answers to earlier ones are back, in three situations where the
// client's view is already out of date.
TEST_F(LootingTogetherTest, FastLootingLosesNoItems) {
  Worker& one = *workers[0];
  const UniqueId magazine = PutInto(*crate, kMagazine), scrap = PutInto(*crate, kScrap);
  Search(crate->Id());
  Search(Body().Id());
  const auto take = [&](const UniqueId& itemId) {
    // With 0.03 seconds between the thefts and a round trip of 0.1, the second begins before the
    // client can know how the first one ended.
    Do(one, std::make_shared<items::AddItemOperation>(itemId, Bag(one.onServer).OwnerId()), 0.03f);
  };
  // The player robs a body. All clients are told of its new look after each theft.
  for (const auto slotType : {items::EquipmentSlotType::PrimaryWeapon, items::EquipmentSlotType::Helmet})
    if (const items::Item* item = Body().GetItemFromSlot(slotType)) take(item->Id());
  Wait(1);
  ExpectSameThings("robbed");

  // The player takes an item from a crate before the server has sent its new content.
  events.Publish(items::ContainerChangedEventArgs(crate->Id()));
  Wait(0.1f);
  // The answer to this request needs a full round trip. The magazine is taken 0.03 seconds later,
  // so content from before the theft may arrive after the client has already moved it.
  one.player.channel.Processor().Send(RefreshItemsContainerRequest(crate->Id()), nullptr);
  Wait(0.03f);
  take(magazine);
  Wait(1);
  ExpectSameThings("taken at once");

  // The server puts an item into the backpack that the player is dropping.
  const items::ItemPtr found = MakeItem(kMagazine);
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = found->Id();
  spawn.SpawnSourceId = Session().GetCharacterItemId(victim.playerIds[0]);
  events.Publish(spawn);
  Wait(1);
  // No wait follows, so the server is still giving the found magazine to the player while the
  // client moves the scrap and drops the bag.
  Pick(one, found->Id());
  Do(one, std::make_shared<items::AddItemOperation>(scrap, Bag(one.onServer).OwnerId()), 0);
  Do(one, std::make_shared<items::DropItemOperation>(Bag(one.onServer).OwnerId()));
  ExpectSameThings("dropped");
  EXPECT_EQ(problems, 0);
}

// Checks that the entity on the ground goes away when its item is merged into another stack, and
// when a falling item is moved into a bag.
TEST_F(LootingTogetherTest, NothingThatIsTakenStaysOnTheGround) {
  const UniqueId heap = PutInto(*crate, kCartridges, 20);
  Search(crate->Id());
  // Spawns the item beside the body and makes sure that it lies there. Without this check the
  // later expectation that it is gone could hold for an item that never appeared.
  const auto drop = [&](const items::ItemPtr& item, bool isFalling) {
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = item->Id();
    spawn.SpawnSourceId = Session().GetCharacterItemId(victim.playerIds[0]);
    spawn.IsDynamic = isFalling;
    events.Publish(spawn);
    Wait(0.5f);
    EXPECT_TRUE(IsLying(item->Id()));
    return item->Id();
  };
  const UniqueId found = drop(MakeItem(kCartridges, 9), false);
  // The nine cartridges merge into the heap of 20, so their own item is used up, and its entity
  // has to go with it.
  Do(worker, std::make_shared<items::StackItemsOperation>(found, heap));
  EXPECT_FALSE(IsLying(found));
  const UniqueId falling = drop(MakeItem(kMagazine), true);
  Do(worker, std::make_shared<items::AddItemOperation>(falling, Bag(worker.onServer).OwnerId()));
  EXPECT_FALSE(IsLying(falling));
}

// The client's view falls behind during the unloading, and the player moves a neighbouring item in
// the same crate meanwhile. Both operations have to succeed.
TEST_F(LootingTogetherTest, ASlowClientUnloadsAMagazineInACrate) {
  const UniqueId magazine = PutInto(*crate, kMagazine), neighbour = PutInto(*crate, kScrap);
  const items::ItemPtr cartridges = MakeItem(kCartridges, 9);
  // The cartridges are loaded on the server before the search, so the clients see the magazine
  // with its nine cartridges from the start.
  Session().ItemsManager().Find(magazine)->GetComponent<items::MagazineComponent>()->Load(*cartridges);
  Search(crate->Id());
  // The search has left its own result here. After clearing, the list holds just the unloading and
  // the move, which is why two entries are expected.
  worker.results.clear();
  EXPECT_TRUE(worker.Start(std::make_shared<items::UnloadCartridgesContinuousOperation>(magazine)));
  Wait(0.1f);
  Run(60);  // the server has already made the stack of cartridges
  Do(worker, std::make_shared<items::AddItemOperation>(neighbour, crate->Id(), items::Cell{3, 3}, false));
  Wait(25);
  EXPECT_EQ(worker.results, (std::vector{true, true})) << log.Text();
  ExpectSameThings("unloaded");
}

// The magazine that one player is loading changes its place in the world, because the bag around
// it is picked up by its owner.
TEST_F(LootingTogetherTest, ABagIsTakenWhileAnotherPlayerLoadsAMagazineInIt) {
  Worker &one = *workers[0], &other = *workers[1];
  const UniqueId cartridges = Put(kCartridges, 5), magazine = Put(kMagazine), bag = Bag(one.onServer).OwnerId();
  Do(one, std::make_shared<items::DropItemOperation>(bag));
  Do(other, std::make_shared<items::InspectItemsContainerContinuousOperation>(bag), 20);
  // Half a second isn't enough for five cartridges, so the loading is still going on when the bag
  // is picked up.
  Do(other, std::make_shared<items::LoadCartridgesContinuousOperation>(cartridges, magazine), 0.5f);
  Pick(one, bag);
  Wait(20);
  EXPECT_TRUE(one.onServer.ContainsItem(magazine)) << log.Text();
  // The stack disappears once its last cartridge is in the magazine, so its absence shows that the
  // loading wasn't cut short by the pickup.
  EXPECT_FALSE(one.onServer.ContainsItem(cartridges)) << "all are loaded";
  ExpectSameThings("taken");
  EXPECT_EQ(problems, 0);
}

// Neither client knows of the other's work when it starts, so both accept the operation. The
// server decides, and the one that asked first wins.
TEST_F(LootingTogetherTest, OnePlayerAtATimeWorksOnAMagazine) {
  const UniqueId magazine = PutInto(*crate, kMagazine);
  Session().ItemsManager().Find(magazine)->GetComponent<items::MagazineComponent>()->Load(*MakeItem(kCartridges, 9));
  Search(crate->Id());
  for (const auto& each : workers) {
    each->results.clear();
    // There is no wait inside the loop, so the second player starts before any news of the first
    // can arrive.
    EXPECT_TRUE(each->Start(std::make_shared<items::UnloadCartridgesContinuousOperation>(magazine)));
  }
  Wait(20);
  EXPECT_EQ(workers[0]->results, std::vector{true});
  EXPECT_EQ(workers[1]->results, std::vector{false});
  ExpectSameThings("unloaded");
}

// The character leaves the raid while its client still takes part. The client's operation must
// start as usual, and neither its answer nor the other player's work may cause a network problem.
TEST_F(LootingTogetherTest, APlayerGetsOutWhileAnAnswerIsOnItsWay) {
  Worker &one = *workers[0], &other = *workers[1];
  const UniqueId scrap = PutInto(*crate, kScrap), magazine = PutInto(*crate, kMagazine);
  Search(crate->Id());
  World().Create(GotOutEvent{CharacterOf(one.player)});
  Wait(0.05f);
  // The wait of 0 lets the other player take the magazine while this operation is still on its
  // way.
  Do(one, std::make_shared<items::AddItemOperation>(scrap, Bag(one.onServer).OwnerId()), 0);
  Do(other, std::make_shared<items::AddItemOperation>(magazine, Bag(other.onServer).OwnerId()));
  EXPECT_EQ(problems, 0) << log.Text();
}

// The pickup comes 0.1 seconds after the spawn, when the client has hardly heard of the item. The
// stack then merges into the player's own, and 20 and 9 have to give 29 on both sides.
TEST_F(LootingTogetherTest, AStackIsPickedUpBeforeTheClientKnowsItsSize) {
  const UniqueId own = Put(kCartridges, 20);
  const items::ItemPtr found = MakeItem(kCartridges, 9);
  items::SpawnItemEventArgs spawn;
  spawn.ItemId = found->Id();
  spawn.SpawnSourceId = Session().GetCharacterItemId(victim.playerIds[0]);
  events.Publish(spawn);
  Wait(0.1f);
  Pick(worker, found->Id());
  Wait(1);
  EXPECT_EQ(items::ItemUtils::GetQuantity(*Session().ItemsManager().Find(own)), 29);
  ExpectSameThings("picked up");
}

// Splitting creates an item with a new id that wasn't in the initial equipment. It must not count
// as loot, as its units were the player's before.
TEST_F(LootingTogetherTest, SplitOwnStacksAreNoLoot) {
  const UniqueId cartridges = Put(kCartridges, 30);
  meta::BattlePlayerStatistics& statistics = *Session().GetPlayerStatistics(worker.player.playerIds[0]);
  // The initial equipment is recorded after the cartridges have been added, so that these 30
  // belong to the player from the start.
  statistics.SetInitialEquipment(worker.onServer);
  Do(worker, std::make_shared<items::SplitItemOperationRequest>(*Session().ItemsManager().Find(cartridges), 10));
  ASSERT_EQ(Bag(worker.onServer).ItemsCount(), 2);
  statistics.SetFinalEquipment(worker.onServer, false);
  EXPECT_EQ(statistics.GetRawData().LootCollected, 0);
}

// Takes ten units, puts them back and takes ten again. Experience is due for ten and not for
// twenty, although the second ten are a new item with a new id.
TEST_F(LootingTogetherTest, UnitsOfAStackGiveExperienceOnce) {
  const UniqueId scrap = PutInto(*crate, kScrap, 30);
  Search(crate->Id());
  experience->Start();
  // Splits ten units off the heap in the crate and moves them into the bag. The new stack is found
  // as the last item of the crate, so nothing else may be added between the split and the lookup.
  const auto takeTen = [&] {
    Do(worker, std::make_shared<items::SplitItemOperationRequest>(*Session().ItemsManager().Find(scrap), 10));
    const UniqueId part = crate->Container()->GetItems(false).ToList().back()->Id();
    Do(worker, std::make_shared<items::AddItemOperation>(part, Bag(worker.onServer).OwnerId()));
    return part;
  };
  // The ten units go back onto the heap, which has 30 again. Another ten are then taken from it.
  Do(worker, std::make_shared<items::StackItemsOperation>(takeTen(), scrap));
  takeTen();
  const float each =
      Session().ItemsManager().Find(scrap)->GetComponent<items::ExperienceComponent>()->PickUpExperience();
  EXPECT_EQ(experience->GetFinalEarnedExperience(meta::FinishedBattleResult::Died, nullptr, worker.player.playerIds[0])
                .LootingExperience,
            10 * each);
  experience->Dispose();
}

// A client loses its connection in the middle of a search and comes back with the same world and
// session. It has to learn what changed meanwhile, and the search that was cut off must no longer
// block the body.
TEST_F(LootingTogetherTest, WhoComesBackKnowsTheOthersAsTheyAreNow) {
  Worker &one = *workers[0], &other = *workers[1];
  const UniqueId accountId = Session().GetPlayerAccount(one.player.playerIds[0])->GetId();
  Body().RemoveItem(*Body().GetItemFromSlot(items::EquipmentSlotType::Backpack));  // one other bag is left to search
  Wait(1);
  const auto search = [&] { return std::make_shared<items::InspectItemsContainerContinuousOperation>(Body().Id()); };
  // Half a second leaves the search unfinished, so the body is in use at the moment when the
  // connection breaks.
  Do(one, search(), 0.5f);
  engine::World& world = one.player.client.GetWorld();
  world.Net().Disconnect(one.player.client.Connection());
  // The client keeps its world, so the old connection's entity is removed by hand, and the
  // operation that was running is aborted on the client as well.
  world.Destroy(one.player.client.Connection());
  one.client.session.ItemsOperationProcessor().Abort({});
  const items::ItemPtr rifle = MakeItem(kRifle);
  // The other player changes the item in slot 0 while this one is away, so the returning client
  // can know of the rifle only from what the server sends after it is back.
  other.onServer.RemoveItemFromSlot(0);
  EXPECT_TRUE(other.onServer.EquipItem(*rifle));
  Wait(1);

  // Connecting, marking the connection as in game, giving the account, asking to go in and
  // reporting ready follow in this order. The waits let each step reach the other side before the
  // next builds on it.
  const Entity connection = world.Net().Connect("127.0.0.1", bench->Port());
  Wait(1);
  world.Add(connection, engine::InGame());
  SayWhoItIs(one.player, accountId);
  Wait(1);
  one.player.AskToGoIn(accountId);
  Wait(1);
  engine::Call(world, net::ReadyForBattleRequest(), engine::ToServer());
  Wait(1);
  EXPECT_TRUE(one.client.session.GetPlayerEquipment(other.player.playerIds[0])->ContainsItem(rifle->Id()));
  EXPECT_TRUE(one.Start(search())) << "the body is no longer in use";
}

// Three players with bad connections, taking, giving, splitting, loading and dropping items at random.
class RandomLootingTest : public LootingTogetherTest {
 protected:
  // Besides the delay, the time on the way varies by 20 ms and one message in twenty is lost, so
  // the answers come late and at uneven intervals.
  RandomLootingTest() : LootingTogetherTest({.roundTripMs = 100, .spreadMs = 20, .loss = 0.05f}, 3) {}

  // Pauses between the steps take that many seconds on average.
  void Play(uint32_t seed, int steps, float pause) {
    // The same seed gives the same sequence of numbers, though what they pick also depends on what
    // the client knows at that moment.
    random.seed(seed);
    // The body must have a backpack. It is emptied, so both containers start with the same known
    // content of two stacks and four single items.
    items::Item& pocket = *Body().GetItemFromSlot(items::EquipmentSlotType::Backpack);
    pocket.Container()->RemoveAllItems();
    for (const items::Item* container : std::vector<const items::Item*>{crate.get(), &pocket}) {
      for (const int32_t count : {20, 50}) PutInto(*container, kCartridges, count);
      for (const char* number : {kMagazine, kMagazine, kScrap, kRifle}) PutInto(*container, number);
    }
    Search(crate->Id());
    Search(Body().Id());
    ExpectSameThings("searched");
    // Counted before the first random step and compared at the end. Items may change hands or lie
    // anywhere, but the totals must stay the same.
    const std::map<UniqueId, int64_t> units = CountUnits();
    // Stops at the first network problem, so the log ends close to its cause.
    for (int i = 0; i < steps && problems == 0; ++i) {
      Act(*workers[Next(workers.size())]);
      // The factor runs from 0 to 1.98. A pause of 0.05 thus gives waits of up to 0.099 seconds,
      // less than the round trip, so most steps begin before earlier answers are back.
      Wait(pause * static_cast<float>(Next(100)) / 50);
    }
    // Lets searches and loading that are still going on come to an end, as both sides can agree
    // only when nothing is on its way.
    Wait(40);
    EXPECT_EQ(problems, 0);
    EXPECT_EQ(CountUnits(), units) << "no unit is lost or doubled";
    ExpectSameThings("in the end");
    // Clients may refuse some of the random operations. At 200 steps more than 40 have to be
    // accepted, or the run would prove little.
    EXPECT_GT(done, steps / 5);
  }

 private:
  // The count must not be 0, because the remainder of a division by zero is undefined. Any()
  // therefore needs a list that isn't empty.
  size_t Next(size_t count) { return random() % count; }
  template <class T>
  const T& Any(const std::vector<T>& list) {
    return list[Next(list.size())];
  }

  // Starts a random operation on the items that the player knows.
  void Act(Worker& who) {
    // The choice rests on what this client knows, not on the server's state. Some operations
    // therefore concern items that another player has already taken, which is the case under test.
    const items::IItemsManager& known = who.client.session.ItemsManager();
    std::vector<const items::Item*> containers, things, lying;
    // Leaves out unknown items, those that aren't containers and those that have slots in place of
    // cells.
    const auto look = [&](const items::Item* item) {
      if (item && item->IsContainer() && !items::GetSlots(*item)) containers.push_back(item);
    };
    look(known.Find(crate->Id()));
    if (const items::Equipment* body = who.client.session.GetPlayerEquipment(victim.playerIds[0]))
      for (const auto& [slotIndex, item] : body->GetEquippedItems()) look(&item);
    const engine::World& world = who.player.client.GetWorld();
    const engine::EntityQuery seen = who.player.client.GetWorld().NewQuery().All<DroppedItem, ItemLink, Pickable>();
    Each(seen, [&](Entity entity) { lying.push_back(world.Get<ItemLink>(entity)->Item.get()); });
    for (const items::Item* item : lying) look(item);
    // The player's own bag is entered three times. It is chosen as a target more often, and its
    // things also appear three times in the list below.
    if (const items::Item* bag = who.client.equipment->GetItemFromSlot(items::EquipmentSlotType::Backpack))
      containers.insert(containers.end(), 3, bag);
    for (const items::Item* container : containers)
      for (const items::Item& item : container->Container()->GetItems(false)) things.push_back(&item);
    // Any() can't choose from an empty list. If there is a thing, there is also the container it
    // came from, so this check covers both lists.
    if (things.empty()) return;
    // Ids are copied out before anything starts, since an operation may remove the items
    // themselves. Both things may turn out to be the same item, and the client then has to cope
    // with it.
    const UniqueId thing = Any(things)->Id(), other = Any(things)->Id(), container = Any(containers)->Id();
    // An operation that the client refuses adds 0, so done counts the accepted ones.
    const auto start = [&](const items::ItemOperationPtr& operation) { done += who.Start(operation); };
    // Numbers from 11 to 13 reach the default case, so moving an item into a container has three
    // chances in fourteen. Picking up has two, and each other action has one.
    switch (Next(14)) {
      case 0:
        // Asks for one to nine units, which may be more than the stack has.
        return start(std::make_shared<items::SplitItemOperationRequest>(*known.Find(thing), 1 + Next(9)));
      case 1:
        return start(std::make_shared<items::StackItemsOperation>(thing, other));
      case 2:
        return start(std::make_shared<items::LoadCartridgesContinuousOperation>(thing, other));
      case 3:
        return start(std::make_shared<items::UnloadCartridgesContinuousOperation>(thing));
      case 4:
        return who.client.session.ItemsOperationProcessor().Cancel(0, nullptr);
      case 5:
        // In two of three cases a thing is dropped, otherwise a whole container with what is in
        // it.
        return start(std::make_shared<items::DropItemOperation>(Next(3) ? thing : container));
      case 6:
      case 7:
        return lying.empty() ? void() : Pick(who, Any(lying)->Id());
      case 8:
        return start(std::make_shared<items::InspectItemsContainerContinuousOperation>(container));
      case 9:
        return who.player.channel.Processor().Send(RefreshItemsContainerRequest(container), nullptr);
      case 10:
        return start(std::make_shared<items::SwapItemsOperation>(
            thing, who.client.equipment->GetEquippedItems().front().item.Id(), false));
      default:
        return start(std::make_shared<items::AddItemOperation>(thing, container));
    }
  }

  // The number of units of each template, wherever the items are.
  std::map<UniqueId, int64_t> CountUnits() {
    // Counts on the server and by template, because splitting and stacking change the ids of items
    // but not their number of units.
    std::map<UniqueId, int64_t> units;
    const auto count = [&](const items::Item& item) {
      units[item.TemplateId()] += items::ItemUtils::GetQuantity(item);
      // Loaded cartridges are no items of their own, so they are added from the magazine's data. A
      // magazine with nine of them counts as one magazine and nine cartridges, and loading or
      // unloading leaves the totals unchanged.
      const auto* magazine = item.GetComponent<items::MagazineComponent>();
      if (magazine && !magazine->IsEmpty())
        for (const auto& loaded : magazine->GetCartridgesData()) units[loaded.Id] += loaded.Count;
    };
    // Each item has to be gathered exactly once: from the players' equipment, from the body, or
    // from what lies in the world. The crate comes in through the last of these, because it was
    // spawned as an entity.
    std::vector<items::Item*> all;
    for (const auto& each : workers) each->onServer.GatherItems(all, true);
    Body().GatherItems(all, true);
    const engine::EntityQuery lying = World().NewQuery().All<DroppedItem, ItemLink>();
    Each(lying, [&](Entity entity) {
      items::Item& item = *World().Get<ItemLink>(entity)->Item;
      all.push_back(&item);
      if (item.IsContainer())
        for (items::Item& inside : item.Container()->GetItems(true)) all.push_back(&inside);
    });
    for (const items::Item* item : all) count(*item);
    return units;
  }

  // Play() seeds this before its first use, so a run doesn't depend on what was drawn before.
  std::mt19937 random;
  int done = 0;
};

// With 200 steps and 0.05 seconds between them on average, the three players act for about ten
// seconds before everything has to settle.
TEST_F(RandomLootingTest, AllClientsEndWithTheSameItems) {
  Play(3, 200, 0.05f);
}

}  // namespace battle
