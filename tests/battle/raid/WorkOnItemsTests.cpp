/*
 * Checks that items and money match on server and client after continuous work, purchases and
 * refusals. A test prepares both sides, starts operations through a Worker, waits for the round
 * trip and then compares the answers, the item descriptions and the balances. The answers pile up
 * in results, so each step takes them out with std::exchange before the next one starts. Cases
 * that the client would stop by itself are made by changing the server behind its back or by
 * sending a request straight through the channel.
 */
#include "WorkOnItemsFixture.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "engine/entity/Transforms.h"
#include "items/components/EconomicComponents.h"
#include "items/events/CurrencyEvents.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/OpenShopContinuousOperation.h"

namespace battle {

using core::UniqueId;

// Takes loading, unloading and repairing through three endings each: refused by the server,
// cancelled by the client, and finished. The order counts, since unloading needs the cartridges
// that the finished loading has left in the magazine.
TEST_F(WorkOnItemsTest, BothSidesAgreeHoweverTheWorkEnds) {
  const UniqueId magazine = Put("004"), cartridges = Put("003", 20), rifle = Put("005"), kit = Put("025");
  // The rifle is worn down on both sides alike, so that the repair has something to restore.
  for (const items::IItemsManager* side :
       {&raid->BattleSession().ItemsManager(), &worker.client.session.ItemsManager()})
    side->Find(rifle)->GetComponent<items::ConditionComponent>()->SetValue(1);
  struct {
    const char* name;
    UniqueId needed;
    // Makes a new operation at each call, as each of the three endings needs its own.
    std::function<std::shared_ptr<items::AbstractContinuousItemOperation>()> begin;
  } const works[] = {
      {"load", cartridges,
       [&] { return std::make_shared<items::LoadCartridgesContinuousOperation>(cartridges, magazine); }},
      {"unload", magazine, [&] { return std::make_shared<items::UnloadCartridgesContinuousOperation>(magazine); }},
      {"repair", kit, [&] { return std::make_shared<items::RestoreConditionContinuousOperation>(rifle, kit); }}};
  items::IItemsManager& itemsOnServer = raid->BattleSession().ItemsManager();
  ExpectSameItems("before");
  for (const auto& [name, needed, begin] : works) {
    std::string before = Describe(worker.onServer);
    // This pointer keeps the item alive while the manager doesn't know it, so that it can be put
    // back below.
    const items::ItemPtr item = itemsOnServer.Find(needed)->shared_from_this();
    itemsOnServer.Remove(needed);  // the client doesn't know yet that the item is gone
    ASSERT_TRUE(worker.Start(begin())) << name << log.Text();
    Wait(2);
    // The client took the work on, so this refusal came from the server, and the client has to
    // undo whatever it did ahead of the answer.
    EXPECT_EQ(std::exchange(worker.results, {}), std::vector{false}) << name << " refused";
    EXPECT_TRUE(itemsOnServer.AddPreviouslyRemovedItem(*item));
    ExpectSameItems(name);
    EXPECT_EQ(Describe(worker.onServer), before) << name;

    // Kept in a variable because Cancel needs its OperationId.
    const auto stopped = begin();
    ASSERT_TRUE(worker.Start(stopped)) << name << log.Text();
    Wait(1);
    worker.client.session.ItemsOperationProcessor().Cancel(stopped->OperationId, nullptr);
    Wait(2);
    // Only the number of answers is fixed here, not whether the stopped work counts as a success.
    EXPECT_EQ(std::exchange(worker.results, {}).size(), 1u) << name << " stopped";
    ExpectSameItems(name);

    // Taken anew, since the stopped work may have got part of the way.
    before = Describe(worker.onServer);
    ASSERT_TRUE(worker.Start(begin())) << name << log.Text();
    Wait(30);
    EXPECT_EQ(std::exchange(worker.results, {}), std::vector{true}) << name << " finished";
    ExpectSameItems(name);
    // Work that reports success must also have changed something.
    EXPECT_NE(Describe(worker.onServer), before) << name;
  }
}

// Two players open the shop at one spawn point and buy more than one trader holds, which works
// only if each is served from a stock of his own. At the end, a purchase without room for the
// goods is tried.
TEST_F(WorkOnItemsTest, TradersServeEachPlayerSeparately) {
  const UniqueId cartridges = TemplateId("003");
  AddWorker();
  World().Create(engine::Position{{1, 0, 0}}, engine::Rotation(),
                 DroppedItemSpawnPoint{.ItemSpawnPointName = "Trader",
                                       .ItemSpawnPointId = *UniqueId::Parse("10070000-0000-4000-8000-000000000041")});
  Wait(2);

  // Searches the customer's own client world and expects a single trader there, although two
  // players are being served.
  const auto findTrader = [](const Worker& customer) -> const items::Item& {
    engine::World& world = customer.player.client.GetWorld();
    const engine::EntityQuery seen = world.NewQuery().All<DroppedItem, ItemLink>();
    EXPECT_EQ(seen.Count(), 1);
    return *world.Get<ItemLink>(seen.First())->Item;
  };
  for (const auto& customer : workers) {
    GiveMoney(*customer);
    ASSERT_TRUE(customer->Start(std::make_shared<meta::OpenShopContinuousOperation>(findTrader(*customer).Id())))
        << log.Text();
  }
  Wait(30);
  // Buys from the first offer of the cartridges and returns whether exactly one answer came and
  // was a success. Older answers must be taken out of results first, or the comparison fails;
  // without an offer it returns false.
  const auto buy = [&](Worker& customer, int32_t count) {
    const items::Item& trader = findTrader(customer);
    for (const items::Item& item : trader.Container()->GetItems(false))
      if (item.TemplateId() == cartridges) {
        auto request = std::make_shared<meta::BuyItemInSessionOperationRequest>();
        request->ShopId = trader.Id();
        request->BuyingItems = {{item.Id(), count}};
        EXPECT_TRUE(customer.Start(request)) << log.Text();
        Wait(1);
        return std::exchange(customer.results, {}) == std::vector{true};
      }
    return false;
  };
  std::vector<UniqueId> merchants;
  // Subscribed before the first purchase, so that both are recorded.
  events.Subscribe<items::CurrencySpentEventArgs>([&](const auto& spent) { merchants.push_back(spent.NpcId); }, this);
  for (const auto& customer : workers) {
    // This is the answer to opening the shop. Taking it out also clears results for buy.
    ASSERT_EQ(std::exchange(customer->results, {}), std::vector{true}) << log.Text();
    const int32_t count = customer.get() == &worker ? 10 : 85;  // more than a single trader has for both players
    EXPECT_TRUE(buy(*customer, count)) << log.Text();
    const items::Item& vest = *customer->onServer.GetItemFromSlot(items::EquipmentSlotType::AssaultVest);
    EXPECT_EQ(CountIn(*vest.Container(), cartridges), count) << "cartridges are at hand there";
    EXPECT_LT(MoneyOf(*customer, raid->BattleSession()), kMoney);
    // The client's books must show the same payment as the server's.
    EXPECT_EQ(MoneyOf(*customer, raid->BattleSession()), MoneyOf(*customer, customer->client.session));
  }
  ExpectSameItems("bought");
  const UniqueId merchant = *UniqueId::Parse("b1050000-0000-4000-8000-000000000002");
  EXPECT_EQ(merchants, std::vector(2, merchant)) << "the server finds the merchant though the clients don't name it";

  // With the containers gone on both sides, the next goods have no place to go.
  for (items::Equipment* equipment : {&worker.onServer, worker.client.equipment.get()})
    for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
      if (item.IsContainer()) equipment->RemoveItemFromSlot(slotIndex);
  const engine::EntityQuery lying = World().NewQuery().All<DroppedItem>();
  // The traders carry DroppedItem as well, so the number is compared with the one before the
  // purchase. The query counts afresh at each call, and five cartridges make one more entity.
  const int count = lying.Count();
  EXPECT_TRUE(buy(worker, 5)) << log.Text();
  EXPECT_EQ(lying.Count(), count + 1) << "items that find no room lie before the player";
}

// Rules out the other grounds for a refusal, so that the missing trader alone is left: the
// cartridges have a price, the buyer has 5000 for a price of 1, and the bag counts as inspected by
// him.
TEST_F(WorkOnItemsTest, ItemsInADeadPlayersBagCantBeBought) {
  const Worker& victim = AddWorker();
  GiveMoney(worker);
  const UniqueId cartridges = TemplateId("003");
  const items::ItemPtr priced = raid->BattleSession().ItemsManager().Create(cartridges);
  // The price is in the currency that GiveMoney hands out.
  priced->AddComponent(std::make_unique<items::CommodityComponent>(items::PriceDto{{{TemplateId("001"), 1}}}, 5));
  ASSERT_TRUE(Bag(victim.onServer).AddItem(*priced));
  World().Create(DamageEvent{.Target = CharacterOf(victim.player),
                             .RandomSeed = 1,
                             .Tick = World().Tick(),
                             .Direction = {0, 0, 1},
                             .DamageData = {.InstantKill = true, .Damage = 500}});
  Wait(1);
  const UniqueId bagId = Bag(victim.onServer).OwnerId();
  raid->BattleSession().GetItemStatusProvider(worker.player.playerIds[0])->SetIsInspected(bagId, true);

  // The player's own client would refuse the purchase, too.
  meta::BuyItemInSessionOperationRequest request;
  // The dead player's backpack stands in for a shop.
  request.ShopId = bagId;
  request.BuyingItems = {{priced->Id(), 1}};
  // No callback is given, so the outcome is read from the log, the bag and the balance.
  worker.player.channel.Processor().Send(request, nullptr);
  Wait(1);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "The player has no open trader before him"), 1) << log.Text();
  EXPECT_EQ(CountIn(Bag(worker.onServer), cartridges), 0);
  EXPECT_EQ(MoneyOf(worker, raid->BattleSession()), kMoney);
}

}  // namespace battle
