/*
 * Sets up a running raid in which players change items through a distant server, and compares the
 * two sides afterwards. Each Worker joins a server-side player to a client session with its own
 * items; operations start in the client's processor, and their answers gather in results. Time
 * moves on through Wait, which steps the raid and then updates each worker, so an answer shows up
 * only after enough waiting. Direct changes to the server's items have to be repeated on the
 * client, as Put and GiveMoney do, or ExpectSameItems fails.
 */
#pragma once

#include <list>
#include <map>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "engine/replication/RemoteCall.h"
#include "items/components/ConditionComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

// The number must have three digits: the last group of the id holds twelve, and nine are given
// here. "003" ends it in 000000000003; another length would leave Parse without a result to
// dereference.
inline core::UniqueId TemplateId(const std::string& number) {
  return *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number);
}

// The backpack slot must be filled, as nothing is checked here.
inline items::IItemsContainer& Bag(const items::Equipment& equipment) {
  return *equipment.GetItemFromSlot(items::EquipmentSlotType::Backpack)->Container();
}

// Sums quantities rather than stacks, also in nested containers: two stacks of 20 give 40.
// Cartridges loaded into a magazine are not items and don't count.
inline int32_t CountIn(const items::IItemsContainer& container, const core::UniqueId& templateId) {
  int32_t count = 0;
  for (const items::Item& item : container.GetItems(true))
    if (item.TemplateId() == templateId) count += items::ItemUtils::GetQuantity(item);
  return count;
}

// A player with an empty bag, and the player's client.
struct Worker {
  Worker(Player& player, items::Equipment& onServer, const ProgramRepositories& repositories, engine::Scope& scope,
         core::EventManager& events)
      : player(player),
        onServer(onServer),
        events(events),
        client(player, repositories, events),
        receiver(player.channel.Processor(), client.session.ItemsOperationProcessor()) {
    // The server's bag is emptied before the client copies the equipment; the other way round, the
    // client would keep items that the server no longer has.
    client.EnterWorld(scope);
    Bag(onServer).RemoveAllItems();
    client.Equip(onServer);
    receiver.Subscribe();
  }
  // One call stands for 1/60 s, which matches the 60 steps that Wait makes for a second.
  void Update() {
    client.session.ItemsOperationProcessor().Update(1 / 60.0f);
    events.ProcessEvents(0);
  }
  // Returns whether the client's processor took the operation on, not how it ended; that comes
  // later in results. The callback keeps this pointer, so a Worker must not move in memory.
  bool Start(const items::ItemOperationPtr& operation) {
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

// An event manager for each client. The managers outlive the worlds, where systems end their subscriptions last.
struct ClientEventManagers {
  // A list keeps its elements in place as it grows, and each Worker holds a reference to its
  // manager.
  std::list<core::EventManager> eventManagers;
};

// Players working on items in a raid. The server is 0.15 s away.
class WorkOnItemsTest : private ClientEventManagers, public RunningRaidTest {
 protected:
  explicit WorkOnItemsTest(const engine::BenchSettings& settings = {.roundTripMs = 300})
      : RunningRaidTest(settings), worker(AddWorker()) {}
  // The workers still exist here, so messages on their way can arrive before anything is taken
  // down.
  ~WorkOnItemsTest() override { Wait(0.5f); }

  Worker& AddWorker() {
    Player& player = JoinFromAfar();
    items::Equipment& onServer = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
    workers.push_back(std::make_unique<Worker>(player, onServer, *repositories, *scope, eventManagers.emplace_back()));
    Wait(1);
    return *workers.back();
  }
  // Like Join, with time for the long way to the server.
  Player& JoinFromAfar() {
    // Each pause lets the step before it get through: a round trip of 300 ms takes 18 steps of
    // 1/60 s, and the shortest pause is 40. Run is used instead of Wait, so other workers'
    // operations stand still meanwhile.
    const core::UniqueId accountId = core::UniqueId::New();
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
  // The number of steps is cut to a whole one: 1 s gives 60, and less than 1/60 s does nothing.
  void Wait(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      Run(1);
      for (const auto& each : workers) each->Update();
    }
  }

  // Puts an item into the first player's bag, on both sides.
  core::UniqueId Put(const char* number, int32_t count = 1) {
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(TemplateId(number));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    EXPECT_TRUE(Bag(worker.onServer).AddItem(*item));
    const items::ItemPtr copy = worker.client.session.ItemsManager().Create(items::ItemFactory::CreateDtoFrom(*item));
    // A copy made from the DTO may already have found its parent; it is added by hand only if it
    // hasn't.
    EXPECT_TRUE(copy->HasParent() || Bag(*worker.client.equipment).AddItem(*copy));
    return item->Id();
  }
  // All items that the player wears and carries, with the state of each item.
  static std::string Describe(const items::Equipment& equipment) {
    items::EquipmentContainerAdapter all(nullptr, const_cast<items::Equipment&>(equipment));
    // Sorted by id, so that the order of items in their containers makes no difference to the
    // text.
    std::map<std::string, std::string> texts;
    for (const items::Item& item : all.GetItems(true)) texts[item.Id().ToString()] = Describe(item);
    std::string text;
    for (const auto& [id, state] : texts) text += state + '\n';
    return text;
  }
  // Names the parent, so an item that lies in different containers on the two sides shows up as a
  // difference. Its place within the container is not part of the text.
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

  // Both sides get their own DTO of one purse, so they start from the same sum.
  void GiveMoney(Worker& to) {
    const items::ItemPtr purse = raid->BattleSession().ItemsManager().Create(TemplateId("001"));
    purse->GetComponent<items::StackableComponent>()->SetQuantity(kMoney);
    for (BattleSession* side : {&raid->BattleSession(), &to.client.session})
      side->SetSessionCurrencies(to.player.playerIds[0], std::vector{items::ItemFactory::CreateDtoFrom(*purse)});
  }
  // The side chooses between the server's and the client's books. Call GiveMoney first: its purse
  // is the item at index 0.
  static int32_t MoneyOf(const Worker& player, BattleSession& side) {
    const items::IItemsContainer* container =
        side.EnsurePlayerExist(player.player.playerIds[0]).SessionCurrenciesContainer();
    return items::ItemUtils::GetQuantity(*container->GetItemAtIndex(0));
  }

  static constexpr int32_t kMoney = 5000;
  // Declared before worker, whose initializer already adds to this vector. The pointers keep each
  // Worker in place when the vector grows, so references from AddWorker stay valid.
  std::vector<std::unique_ptr<Worker>> workers;
  Worker& worker;
};

}  // namespace battle
