#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/items/DroppedItem.h"
#include "engine/replication/RemoteCall.h"
#include "items/components/ConditionComponent.h"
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

// A player in a raid who works on items; the server is 0.15 s away.
class WorkOnItemsTest : public RunningRaidTest {
 protected:
  WorkOnItemsTest()
      : RunningRaidTest({.roundTripMs = 300}),
        player(JoinFromAfar()),
        client(player, *repositories, clientEvents),
        receiver(player.channel.Processor(), client.session.ItemsOperationProcessor()) {
    client.EnterWorld(*scope);
    Bag(OnServer()).RemoveAllItems();
    client.Equip(OnServer());
    receiver.Subscribe();
    Wait(1);
  }
  ~WorkOnItemsTest() override { Wait(0.5f); }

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
      client.session.ItemsOperationProcessor().Update(1 / 60.0f);
      clientEvents.ProcessEvents(0);
    }
  }
  items::Equipment& OnServer() { return *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]); }
  static items::IItemsContainer& Bag(const items::Equipment& equipment) {
    return *equipment.GetItemFromSlot(EquipmentSlotType::Backpack)->Container();
  }
  static UniqueId TemplateId(const std::string& number) {
    return *UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number);
  }

  // Puts an item into the player's bag, on both sides.
  UniqueId Put(const char* number, int32_t count = 1) {
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(TemplateId(number));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    EXPECT_TRUE(Bag(OnServer()).AddItem(*item));
    const items::ItemPtr copy = client.session.ItemsManager().Create(items::ItemFactory::CreateDtoFrom(*item));
    EXPECT_TRUE(copy->HasParent() || Bag(*client.equipment).AddItem(*copy));
    return item->Id();
  }
  // All that the player wears and carries, with the state of each item.
  std::string Describe(const items::Equipment& equipment) const {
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
  void ExpectSameItems(const char* when) { EXPECT_EQ(Describe(OnServer()), Describe(*client.equipment)) << when; }

  // The answers that the player got: true for success.
  std::vector<bool> results;
  bool Start(const ItemOperationPtr& operation) {
    return client.session.ItemsOperationProcessor().Execute(
        operation, [this](const auto& result) { results.push_back(result.Success); });
  }

  Player& player;
  ClientItems client;
  items::ItemsOperationReceiver receiver;
};

TEST_F(WorkOnItemsTest, BothSidesAgreeHoweverTheWorkEnds) {
  const UniqueId magazine = Put("004"), cartridges = Put("003", 20), rifle = Put("005"), kit = Put("025");
  for (const items::IItemsManager* side : {&raid->BattleSession().ItemsManager(), &client.session.ItemsManager()})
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
    std::string before = Describe(OnServer());
    const items::ItemPtr item = itemsOnServer.Find(needed)->shared_from_this();
    itemsOnServer.Remove(needed);  // the client doesn't know it yet
    ASSERT_TRUE(Start(begin())) << name << log.Text();
    Wait(2);
    EXPECT_EQ(std::exchange(results, {}), std::vector{false}) << name << " refused";
    EXPECT_TRUE(itemsOnServer.AddPreviouslyRemovedItem(*item));
    ExpectSameItems(name);
    EXPECT_EQ(Describe(OnServer()), before) << name;

    const auto stopped = begin();
    ASSERT_TRUE(Start(stopped)) << name << log.Text();
    Wait(1);
    client.session.ItemsOperationProcessor().Cancel(stopped->OperationId, nullptr);
    Wait(2);
    EXPECT_EQ(std::exchange(results, {}).size(), 1u) << name << " stopped";
    ExpectSameItems(name);

    before = Describe(OnServer());
    ASSERT_TRUE(Start(begin())) << name << log.Text();
    Wait(30);
    EXPECT_EQ(std::exchange(results, {}), std::vector{true}) << name << " finished";
    ExpectSameItems(name);
    EXPECT_NE(Describe(OnServer()), before) << name;
  }
}

TEST_F(WorkOnItemsTest, PlayersBuyFromTheTraderOfTheMap) {
  constexpr int32_t kMoney = 5000;
  const UniqueId coins = TemplateId("001");
  const items::ItemPtr purse = raid->BattleSession().ItemsManager().Create(coins);
  purse->GetComponent<items::StackableComponent>()->SetQuantity(kMoney);
  const int32_t playerId = player.playerIds[0];
  for (BattleSession* side : {&raid->BattleSession(), &client.session})
    side->SetSessionCurrencies(playerId, std::vector{items::ItemFactory::CreateDtoFrom(*purse)});
  const items::ItemPtr trader = raid->BattleSession().ItemsManager().Create(TemplateId("195"));
  World().Create(DroppedItemSpawnRequest{.ItemId = trader->Id(), .Position = {1, 0, 0}});
  Wait(2);

  ASSERT_TRUE(Start(std::make_shared<meta::OpenShopContinuousOperation>(trader->Id()))) << log.Text();
  Wait(30);
  ASSERT_EQ(std::exchange(results, {}), std::vector{true}) << log.Text();
  const items::ItemPtr seen = client.session.ItemsManager().Find(trader->Id())->shared_from_this();
  ASSERT_GT(seen->Container()->ItemsCount(), 0);
  const auto countCartridges = [](const items::Equipment& equipment) {
    int32_t count = 0;
    for (const items::Item& item : Bag(equipment).GetItems(true))
      if (item.TemplateId() == TemplateId("003")) count += items::ItemUtils::GetQuantity(item);
    return count;
  };
  const auto buy = [&](int32_t count) {
    for (const items::Item& item : seen->Container()->GetItems(false))
      if (item.TemplateId() == TemplateId("003")) {
        auto request = std::make_shared<meta::BuyItemInSessionOperationRequest>();
        request->ShopId = trader->Id();
        request->BuyingItems = {{item.Id(), count}};
        EXPECT_TRUE(Start(request)) << log.Text();
        Wait(1);
        return std::exchange(results, {}) == std::vector{true};
      }
    return false;
  };
  EXPECT_TRUE(buy(10)) << log.Text();
  EXPECT_EQ(countCartridges(OnServer()), 10);
  ExpectSameItems("bought");
  const auto money = [&](BattleSession& side) {
    const items::IItemsContainer* container = side.EnsurePlayerExist(playerId).SessionCurrenciesContainer();
    return items::ItemUtils::GetQuantity(*container->GetItemAtIndex(0));
  };
  EXPECT_LT(money(raid->BattleSession()), kMoney);
  EXPECT_EQ(money(raid->BattleSession()), money(client.session));

  for (items::Equipment* equipment : {&OnServer(), client.equipment.get()})
    for (const auto& [slotIndex, item] : equipment->GetEquippedItems())
      if (item.IsContainer()) equipment->RemoveItemFromSlot(slotIndex);
  const engine::EntityQuery lying = World().NewQuery().All<DroppedItem>();
  const int count = lying.Count();
  EXPECT_TRUE(buy(5)) << log.Text();
  EXPECT_EQ(lying.Count(), count + 1) << "what finds no room lies before him";
}

}  // namespace battle
