/*
 * Checks on a running raid with connected clients how items come to lie in the world, who gets to
 * see them and how they leave it again. Spawn points, events and operations go in on one side,
 * Run() lets frames pass, and the assertions then compare the server's world with the client's
 * copies, so a check placed before its Run() would still look at the old state. The last test
 * needs no frames, because it asks the group manager directly which points yield loot.
 */
#include <set>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/raid/loot/DroppedItemSpawnPointGroupManager.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/Net.h"
#include "engine/replication/RemoteCall.h"
#include "engine/serial/TypeNames.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/spawn/ItemByTemplateId.h"
#include "items/spawn/LootGenerators.h"
#include "items/spawn/SpawnItemResult.h"
#include "net/rpc/OperationChannel.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// The number must have exactly two digits, since the fixed part leaves the last two of the id
// open: "01" gives an id that ends in 000000000001. The test of locked loot relies on this when it
// cuts the number out again with substr(34).
UniqueId SpawnPointId(const std::string& number) {
  return UniqueId::Parse("10070000-0000-4000-8000-0000000000" + number).value();
}

// A raid on the program's map, with its design data but without its scene.
class LootTest : public RunningRaidTest {
 protected:
  LootTest() : RunningRaidTest({.overUdp = true}) {}
  // The spawn point is an entity in the server's world. Its number serves both as its name and,
  // through SpawnPointId(), as the end of its id.
  void AddPoint(const std::string& number, engine::Vec3 position) {
    World().Create(engine::Position{position}, engine::Rotation{engine::Quat::Euler(0, 0, 0)},
                   DroppedItemSpawnPoint{.ItemSpawnPointName = number, .ItemSpawnPointId = SpawnPointId(number)});
  }
  // Queries the server's world anew at each call and returns a list of its own. An index such as
  // Loot()[0] may therefore mean another item once one has been added or taken.
  std::vector<Entity> Loot() { return World().NewQuery().All<DroppedItem>().operator engine::EntityQuery().ToList(); }
};

}  // namespace

// Follows one item from its spawn point into a slot of the player's equipment, and looks at the
// server's entity and the client's copy on the way.
TEST_F(LootTest, PlayersFindTheLootOfTheMapAndTakeIt) {
  AddPoint("01", {1, 0, 0});
  for (const char* number : {"11", "12", "13", "14"}) AddPoint(number, {50, 0, 0});
  Player& player = Join();
  const std::vector<Entity> loot = Loot();
  ASSERT_EQ(loot.size(), 5u) << "four crates, and the item in the workshop\n" << log.Text();
  Entity single;
  int filledCrates = 0;
  // An entity with Pickable is taken for the single item and any other for a crate, which adds one
  // if something is inside. With five entities, four filled crates and a single item that was
  // found, exactly one of them can be pickable.
  for (const Entity entity : loot) {
    const Entity copy = player.client.CopyOf(entity);
    ASSERT_TRUE(copy);
    EXPECT_EQ(player.client.GetWorld().Get<DroppedItem>(copy)->Id, World().Get<DroppedItem>(entity)->Id);
    const items::Item& item = *World().Get<ItemLink>(entity)->Item;
    if (World().Has<Pickable>(entity))
      single = entity;
    else
      filledCrates += item.Container()->ItemsCount() > 0;
  }
  EXPECT_EQ(filledCrates, 4);

  // The client says where the item has to go.
  ASSERT_TRUE(single);
  // The id is copied now because the entity is gone after the pickup, while the equipment still
  // has to be asked for the item.
  const UniqueId itemId = World().Get<DroppedItem>(single)->Id;
  const items::Item& item = *World().Get<ItemLink>(single)->Item;
  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  items::PickupPredictedItemOperation pickUp(itemId, equipment.Id());
  pickUp.IsEquipOperation = true;
  // value() needs a slot that accepts the item, so the item at this spawn point has to be
  // something that the player can wear or hold.
  pickUp.SlotIndex = equipment.CanEquipItem(item).value();
  // The request goes straight into the channel and isn't started on the client first, so the
  // equipment changes only if the server carries it out.
  player.channel.Processor().Send(pickUp, nullptr);
  // The copy is looked up while the server's entity still exists, as the lookup starts from that
  // entity.
  const Entity copy = player.client.CopyOf(single);
  Run(30);
  EXPECT_TRUE(equipment.IsEquipped(itemId)) << log.Text();
  EXPECT_FALSE(World().Exists(single));
  EXPECT_FALSE(player.client.GetWorld().Exists(copy));
}

// Drops items with different options before and during a player's absence, then checks that a new
// connection with the same account sees those that are meant for that player.
TEST_F(LootTest, RejoiningPlayerSeesAllDroppedItems) {
  const int32_t playerId = Join().playerIds[0], otherId = Join().playerIds[0];
  items::IItemsManager& itemsManager = raid->BattleSession().ItemsManager();
  using Options = items::ItemSpawnOptions;
  std::set<UniqueId> own, others;  // the items that the player has to see, and the items only for the other player
  // Creates an item and announces its spawn at the character of the finder. An ownerId of 0 makes
  // it nobody's personal item. It is expected to be hidden from the returning player just when the
  // other player owns it.
  const auto drop = [&](int32_t finderId, Options options, int32_t ownerId) {
    const items::ItemPtr item = itemsManager.Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000002"));
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = item->Id();
    spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(finderId);
    spawn.SpawnOptions = options;
    spawn.PersonalForPlayerId = ownerId;
    events.Publish(spawn);
    (ownerId == otherId ? others : own).insert(item->Id());
  };
  drop(otherId, Options::None, 0);
  drop(playerId, Options::SpawnOnClientSide, 0);  // the player's old client had its own copy
  drop(playerId, Options::Personal, playerId);
  // The player finds this item, but it belongs to the other one. It is the single entry in others
  // and shows that the owner counts, not the finder.
  drop(playerId, Options::Personal, otherId);
  Run(10);

  const UniqueId accountId = raid->BattleSession().GetPlayerAccount(playerId)->GetId();
  players[0]->client.GetNet().Disconnect(players[0]->client.Connection());
  Run(30);
  drop(otherId, Options::None, 0);  // while the player is away
  Player& again = AddPlayer();
  // The new connection gives the account of the old one, which is how the server can return the
  // same player id instead of a new one.
  SayWhoItIs(again, accountId);
  Run(10);
  again.AskToGoIn(accountId);
  Run();
  ASSERT_EQ(again.playerIds, std::vector{playerId}) << log.Text();
  ClientItems client(again, *repositories, clientEvents);
  client.EnterWorld(*scope);
  engine::Call(again.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  // Frames and client events take turns, because ClientItems works on events that wait in a queue
  // until ProcessEvents() is called. A single Run(60) would leave them waiting until the end.
  for (int i = 0; i < 60; ++i) {
    Run(1);
    clientEvents.ProcessEvents(0);
  }

  // Asking for ItemLink and Pickable as well leaves out copies that have arrived but aren't tied
  // to an item or can't be picked up yet.
  const engine::EntityQuery seen = again.client.GetWorld().NewQuery().All<DroppedItem, ItemLink, Pickable>();
  std::set<UniqueId> found;
  Each(seen, [&](Entity entity) { found.insert(again.client.GetWorld().Get<DroppedItem>(entity)->Id); });
  EXPECT_EQ(found, own) << log.Text();
  // A negative distance is the server's answer for an item that the player has no access to, so
  // the rule is checked on the server as well as in the client's view.
  for (const UniqueId& id : own) EXPECT_GE(raid->BattleSession().CalculateDistanceToItem(playerId, id), 0);
  for (const UniqueId& id : others) EXPECT_LT(raid->BattleSession().CalculateDistanceToItem(playerId, id), 0);
}

TEST_F(LootTest, UsedObjectGivesItsItemsOneByOne) {
  Join();
  items::ItemsOperationContext& context = raid->BattleSession().ItemsOperationContext();
  const auto create = [&](const char* templateId) {
    return context.ItemsManager().Create(*UniqueId::Parse(templateId));
  };
  const items::ItemPtr crate = create("17e00000-0000-4000-8000-000000000034");
  // This entity carries the crate's id and so gives the spawn source a place. The items that come
  // out of it are expected at the same x of 7.
  World().Create(engine::Position{{7, 0, 0}}, engine::Rotation{engine::Quat::Euler(0, 0, 0)}, ItemId{crate->Id()});
  auto scrap = std::make_shared<items::ItemByTemplateId>();
  scrap->ItemTemplateId = *UniqueId::Parse("17e00000-0000-4000-8000-000000000002");
  auto content = std::make_shared<items::ItemsByList>();
  // Three entries share one generator, and each asks for one piece, so the result holds three
  // separate items and not a stack.
  content->Items.assign(3, {scrap, 1});

  const items::SpawnItemResult result(content);
  // Without a parent item there is no source to spawn from, and no operation is made.
  EXPECT_FALSE(result.CreateItemOperation(context, 1, nullptr));
  const items::ItemOperationPtr operation = result.CreateItemOperation(context, 1, crate.get());
  ASSERT_TRUE(raid->BattleSession().ItemsOperationProcessor().Execute(operation, {}, nullptr)) << log.Text();
  Run(5);
  // After five frames one item has appeared, and the other two need more time. Together with the
  // count of three below, this shows that they come one after another.
  EXPECT_EQ(Loot().size(), 1u) << log.Text();
  Run(60);
  ASSERT_EQ(Loot().size(), 3u);
  EXPECT_EQ(PoseOf(World(), Loot()[2]).position.x, 7);

  // An item that a player puts into the crate lies nowhere else, even if it was about to appear.
  const UniqueId first = World().Get<DroppedItem>(Loot()[0])->Id;
  const auto put = std::make_shared<items::AddItemOperation>(first, crate->Id());
  put->SkipCanExecute = true;
  ASSERT_TRUE(raid->BattleSession().ItemsOperationProcessor().Execute(put, {}, nullptr)) << log.Text();
  // The event is published after the item has gone into the crate. The count has to fall from
  // three to two and stay there, so the late event must not bring the item back.
  items::SpawnItemEventArgs dropped;
  dropped.ItemId = first;
  dropped.SpawnSourceId = crate->Id();
  events.Publish(dropped);
  Run(5);
  EXPECT_EQ(Loot().size(), 2u) << log.Text();
}

TEST_F(LootTest, LockedLootSpawnsForPlayersWithItsKey) {
  // These fragments begin with a comma because group() appends them to an object that is already
  // open. The names after @ aren't valid JSON until WithTypeIds() has replaced them.
  const std::string preset = R"(, "ItemAtSpawnPoint": {"$type": @ItemByTemplateId,
      "ItemItemplateId": "17e00000-0000-4000-8000-000000000002"})";
  const std::string locked = R"(, "UnlockRequirement": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 1,
      "_templateIds": ["17e00000-0000-4000-8000-000000000017"]})";
  const std::string personal = R"(, "IsPersonal": true)";
  // Builds a group with one point and one root. The argument root starts with the value of Count
  // and may go on with more fields of the root, as in 2, "IsUnique": true, while rest adds fields
  // to the group itself.
  const auto group = [&](const std::string& point, const std::string& root, const std::string& rest = "",
                         const std::string& chance = "1") {
    return R"({"Points": [{"SpawnPointId": ")" + SpawnPointId(point).ToString() + R"(", "SpawnPointName": "Depot-)" +
           point + R"("}], "Roots": [{"Chance": )" + chance + R"(, "Count": )" + root + preset + "}]" + rest + "}";
  };
  const auto load = [&](const std::string& text) {
    const std::string json = engine::WithTypeIds(R"({"Groups": [)" + text + "]}");
    return repositories->GetRepository<ItemSpawnPointGroupDataRepository>()->Load(json);
  };
  ASSERT_TRUE(load(group("01", "1" + locked) + "," + group("02", "1" + locked, personal) + "," +
                   group("03", R"(2, "IsUnique": true)")));
  items::IItemsManager& manager = raid->BattleSession().ItemsManager();
  const items::ItemPtr key = manager.Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000017"));
  std::vector<items::Item*> playerItems;
  DroppedItemSpawnPointGroupManager groups;
  // Returns the points that yielded loot as text: "02p " stands for point 02 with personal loot.
  // The lambda refers to playerItems, so a key added later counts from the next call on.
  const auto spawn = [&](bool forPlayer) {
    std::string points;
    for (const auto& [id, loot] : groups.SpawnGroups({*repositories->GetRepository<items::IItemPresetDataRepository>(),
                                                      *repositories->GetRepository<items::IItemTemplatesRepository>(),
                                                      {},
                                                      manager,
                                                      playerItems},
                                                     forPlayer))
      points += id.ToString().substr(34) + (loot.IsPersonal ? "p " : " ");
    return points;
  };
  // The points are called Depot-01 to Depot-03, so a raid at another place gets none of them.
  groups.InitializeFrom(*repositories, "Harbour");
  EXPECT_EQ(spawn(true), "");
  groups.InitializeFrom(*repositories, "Depot");
  // Without the key, just point 03 yields loot. It asks for two unique roots but has a single
  // template, so one is spawned and the second ends in the logged error.
  EXPECT_EQ(spawn(true), "03 ");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't generate unique root"), 1) << log.Text();
  playerItems = {key.get()};
  EXPECT_EQ(spawn(false), "01 ") << "personal loot isn't spawned for the whole raid";
  // Points 01 and 03 have been used up by the earlier calls, while the personal point 02 yields
  // its loot again for each player.
  EXPECT_EQ(spawn(true), "02p ");
  EXPECT_EQ(spawn(true), "02p ");

  ASSERT_TRUE(load(group("02", "1" + locked, personal, "0.5")));
  groups.InitializeFrom(*repositories, "Depot");
  int luckyPlayers = 0;
  // With a chance of 0.5, 64 draws give 32 hits on average with a standard deviation of 4. The
  // limit of 8 lies six deviations below that, so bad luck practically can't fail the test.
  for (int i = 0; i < 64; ++i) luckyPlayers += !spawn(true).empty();
  EXPECT_GT(luckyPlayers, 8) << "each player draws anew";
}

}  // namespace battle
