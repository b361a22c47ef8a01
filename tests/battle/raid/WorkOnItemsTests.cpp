#include <list>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/DamageEvent.h"
#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/RemoteCall.h"
#include "items/components/ConditionComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/IItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/OpenShopContinuousOperation.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

using core::UniqueId;
using items::EquipmentSlotType;
using items::ItemOperationPtr;

namespace {

UniqueId TemplateId(const std::string& number) {
  return *UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number);
}

items::IItemsContainer& Bag(const items::Equipment& equipment) {
  return *equipment.GetItemFromSlot(EquipmentSlotType::Backpack)->Container();
}

int32_t CountIn(const items::IItemsContainer& container, const UniqueId& templateId) {
  int32_t count = 0;
  for (const items::Item& item : container.GetItems(true))
    if (item.TemplateId() == templateId) count += items::ItemUtils::GetQuantity(item);
  return count;
}

// A player with an empty bag, and his client.
struct Worker {
  Worker(Player& player, items::Equipment& onServer, const ProgramRepositories& repositories, engine::Scope& scope,
         core::EventManager& events)
      : player(player),
        onServer(onServer),
        events(events),
        client(player, repositories, events),
        receiver(player.channel.Processor(), client.session.ItemsOperationProcessor()) {
    client.EnterWorld(scope);
    Bag(onServer).RemoveAllItems();
    client.Equip(onServer);
    receiver.Subscribe();
  }
  void Update() {
    client.session.ItemsOperationProcessor().Update(1 / 60.0f);
    events.ProcessEvents(0);
  }
  bool Start(const ItemOperationPtr& operation) {
    return client.session.ItemsOperationProcessor().Execute(
        operation, [this](const auto& result) { results.push_back(result.Success); });
  }

  Player& player;
  items::Equipment& onServer;
  core::EventManager& events;
  ClientItems client;
  items::ItemsOperationReceiver receiver;
  std::vector<bool> results;  // the answers that the player got: true for success
};

}  // namespace

// One for each client. They outlive the worlds, whose systems end their subscriptions last.
struct ClientEventManagers {
  std::list<core::EventManager> eventManagers;
};

// Players in a raid who work on items; the server is 0.15 s away.
class WorkOnItemsTest : private ClientEventManagers, public RunningRaidTest {
 protected:
  WorkOnItemsTest() : RunningRaidTest({.roundTripMs = 300}), worker(AddWorker()) {}
  ~WorkOnItemsTest() override { Wait(0.5f); }

  Worker& AddWorker() {
    Player& player = JoinFromAfar();
    items::Equipment& onServer = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
    workers.push_back(std::make_unique<Worker>(player, onServer, *repositories, *scope, eventManagers.emplace_back()));
    Wait(1);
    return *workers.back();
  }
  // As Join, with time for the way.
  Player& JoinFromAfar() {
    const UniqueId accountId = UniqueId::New();
    Player& newPlayer = AddPlayer();
    SayWhoItIs(newPlayer, accountId);
    Run(40);
    metaServices.Answer<Started>(MakeAccount(accountId));
    newPlayer.AskToGoIn(accountId);
    Run(90);
    metaServices.Answer<Connected>({});
    engine::Call(newPlayer.client.GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
    Run(60);
    return newPlayer;
  }
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      Run(1);
      for (const auto& each : workers) each->Update();
    }
  }

  // Puts an item into the first player's bag, on both sides.
  UniqueId Put(const char* number, int32_t count = 1) {
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(TemplateId(number));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    EXPECT_TRUE(Bag(worker.onServer).AddItem(*item));
    const items::ItemPtr copy = worker.client.session.ItemsManager().Create(items::ItemFactory::CreateDtoFrom(*item));
    EXPECT_TRUE(copy->HasParent() || Bag(*worker.client.equipment).AddItem(*copy));
    return item->Id();
  }
  // All that the player wears and carries, with the state of each item.
  static std::string Describe(const items::Equipment& equipment) {
    items::EquipmentContainerAdapter all(nullptr, const_cast<items::Equipment&>(equipment));
    std::map<std::string, std::string> texts;
    for (const items::Item& item : all.GetItems(true)) texts[item.Id().ToString()] = Describe(item);
    std::string text;
    for (const auto& [id, state] : texts) text += state + '\n';
    return text;
  }
  static std::string Describe(const items::Item& item) {
    std::string text = item.Id().ToString() + " in " + (item.HasParent() ? item.Parent()->Id().ToString() : "") + " x" +
                       std::to_string(items::ItemUtils::GetQuantity(item));
    if (const auto* magazine = item.GetComponent<items::MagazineComponent>())
      text += " loaded " + std::to_string(magazine->CartridgesLeft());
    if (const auto* condition = item.GetComponent<items::ConditionComponent>())
      text += " condition " + std::to_string(condition->Value());
    return text;
  }
  void ExpectSameItems(const char* when) {
    for (const auto& each : workers) EXPECT_EQ(Describe(each->onServer), Describe(*each->client.equipment)) << when;
  }

  void GiveMoney(Worker& to) {
    const items::ItemPtr purse = raid->BattleSession().ItemsManager().Create(TemplateId("001"));
    purse->GetComponent<items::StackableComponent>()->SetQuantity(kMoney);
    for (BattleSession* side : {&raid->BattleSession(), &to.client.session})
      side->SetSessionCurrencies(to.player.playerIds[0], std::vector{items::ItemFactory::CreateDtoFrom(*purse)});
  }
  static int32_t MoneyOf(const Worker& player, BattleSession& side) {
    const items::IItemsContainer* container =
        side.EnsurePlayerExist(player.player.playerIds[0]).SessionCurrenciesContainer();
    return items::ItemUtils::GetQuantity(*container->GetItemAtIndex(0));
  }

  static constexpr int32_t kMoney = 5000;
  std::vector<std::unique_ptr<Worker>> workers;
  Worker& worker;
};

TEST_F(WorkOnItemsTest, BothSidesAgreeHoweverTheWorkEnds) {
  const UniqueId magazine = Put("004"), cartridges = Put("003", 20), rifle = Put("005"), kit = Put("025");
  for (const items::IItemsManager* side :
       {&raid->BattleSession().ItemsManager(), &worker.client.session.ItemsManager()})
    side->Find(rifle)->GetComponent<items::ConditionComponent>()->SetValue(1);
  struct {
    const char* name;
    UniqueId needed;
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
    const items::ItemPtr item = itemsOnServer.Find(needed)->shared_from_this();
    itemsOnServer.Remove(needed);  // the client doesn't know it yet
    ASSERT_TRUE(worker.Start(begin())) << name << log.Text();
    Wait(2);
    EXPECT_EQ(std::exchange(worker.results, {}), std::vector{false}) << name << " refused";
    EXPECT_TRUE(itemsOnServer.AddPreviouslyRemovedItem(*item));
    ExpectSameItems(name);
    EXPECT_EQ(Describe(worker.onServer), before) << name;

    const auto stopped = begin();
    ASSERT_TRUE(worker.Start(stopped)) << name << log.Text();
    Wait(1);
    worker.client.session.ItemsOperationProcessor().Cancel(stopped->OperationId, nullptr);
    Wait(2);
    EXPECT_EQ(std::exchange(worker.results, {}).size(), 1u) << name << " stopped";
    ExpectSameItems(name);

    before = Describe(worker.onServer);
    ASSERT_TRUE(worker.Start(begin())) << name << log.Text();
    Wait(30);
    EXPECT_EQ(std::exchange(worker.results, {}), std::vector{true}) << name << " finished";
    ExpectSameItems(name);
    EXPECT_NE(Describe(worker.onServer), before) << name;
  }
}

TEST_F(WorkOnItemsTest, EachPlayerHasATraderOfHisOwn) {
  const UniqueId cartridges = TemplateId("003");
  AddWorker();
  World().Create(engine::Position{{1, 0, 0}}, engine::Rotation(),
                 DroppedItemSpawnPoint{.ItemSpawnPointName = "Trader",
                                       .ItemSpawnPointId = *UniqueId::Parse("10070000-0000-4000-8000-000000000041")});
  Wait(2);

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
  for (const auto& customer : workers) {
    ASSERT_EQ(std::exchange(customer->results, {}), std::vector{true}) << log.Text();
    const int32_t count = customer.get() == &worker ? 10 : 85;  // more than one trader has for both
    EXPECT_TRUE(buy(*customer, count)) << log.Text();
    EXPECT_EQ(CountIn(Bag(customer->onServer), cartridges), count);
    EXPECT_LT(MoneyOf(*customer, raid->BattleSession()), kMoney);
    EXPECT_EQ(MoneyOf(*customer, raid->BattleSession()), MoneyOf(*customer, customer->client.session));
  }
  ExpectSameItems("bought");

  for (items::Equipment* equipment : {&worker.onServer, worker.client.equipment.get()})
    for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
      if (item.IsContainer()) equipment->RemoveItemFromSlot(slotIndex);
  const engine::EntityQuery lying = World().NewQuery().All<DroppedItem>();
  const int count = lying.Count();
  EXPECT_TRUE(buy(worker, 5)) << log.Text();
  EXPECT_EQ(lying.Count(), count + 1) << "what finds no room lies before him";
}

TEST_F(WorkOnItemsTest, NobodyBuysOutOfADeadPlayersBag) {
  const Worker& victim = AddWorker();
  GiveMoney(worker);
  const UniqueId cartridges = TemplateId("003");
  const items::ItemPtr priced = raid->BattleSession().ItemsManager().Create(cartridges);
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

  // His own client would refuse it, too.
  meta::BuyItemInSessionOperationRequest request;
  request.ShopId = bagId;
  request.BuyingItems = {{priced->Id(), 1}};
  worker.player.channel.Processor().Send(request, nullptr);
  Wait(1);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "The player has no open trader before him"), 1) << log.Text();
  EXPECT_EQ(CountIn(Bag(worker.onServer), cartridges), 0);
  EXPECT_EQ(MoneyOf(worker, raid->BattleSession()), kMoney);
}

}  // namespace battle
