#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/serial/Serializer.h"
#include "core/wire/ITransport.h"
#include "core/wire/OperationProcessor.h"
#include "items/account/AccountCounters.h"
#include "items/account/IAccount.h"
#include "items/attributes/IAttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/containers/ItemsUsedCache.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/SessionAccountItemsProvider.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/IItemsContainer.h"
#include "items/model/MetaItemsManager.h"
#include "items/operations/processing/AuthoritativeItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"

// The fixture of all tests of operations: a battle of two players in one process. Player 1 has a client with items of
// its own, joined to the server by real messages with a delay that the test sets.
//
//   TEST_F(OperationsTest, ...) {
//     const core::UniqueId bag = PutIntoWorld(Bag);
//     const core::UniqueId stones = Put(Stones, bag, {0, 0}, 30);
//     EXPECT_TRUE(Execute(std::make_shared<RemoveFromParentOperation>(stones)).Success);
//     ExpectSameItems();
//   }
namespace items {

inline constexpr int32_t kMe = 1;
inline constexpr int32_t kOther = 2;

// Templates of the test items. To add a template, add its data in the source, too.
enum TestTemplate : uint8_t {
  Bag = 1,          // 4 x 6
  Stones = 2,       // stacks of 60
  Plank = 3,        // 1 x 2
  Trader = 4,       // a bag that is a shop
  Rifle = 5,        // 2 x 1; needs a magazine in slot 0, and can have a suppressor in slot 1
  Magazine = 6,     // for 30 cartridges
  Cartridges = 7,   // stacks of 60, for the magazine
  Suppressor = 8,   // makes the rifle a cell longer
  Tracers = 9,      // stacks of 4, for the magazine
  Coins = 10,       // money
  Character = 11,   // its default torso is the plain torso
  PlainTorso = 12,  // leaves no room for a primary weapon
  SteelTorso = 13,
  HeavyTorso = 14,  // leaves no room for a backpack
  Plate = 15,       // armor
  Vest = 16,        // armor that leaves no room for a backpack
  FrameTorso = 17,  // belongs to the body itself
  Rig = 18,         // two grids of 2 x 6, side by side
  Grinder = 19      // a tool with room for one disk
};
core::UniqueId IdOf(TestTemplate itemTemplate);

// Slots of the players' equipments, by index. The last three slots take only armor and tools.
enum TestSlot : int32_t {
  WeaponSlot = 0,
  BackpackSlot = 1,
  SafeStashSlot = 2,
  TorsoSlot = 3,
  VestSlot = 4,
  ArmorSlot = 5,
  ToolSlot = 6
};

// The attributes of both players, as set by the test.
struct TestAttributes final : IAttributesDataProvider, IReadOnlyAttributeHost {
  std::map<AttributeId, float> Values;

  const IReadOnlyAttributeHost& GetAttributeHost() const override { return *this; }
  float GetCarryingWeightLimit() const override { return 100; }
  float GetCarryingWeight() const override { return 0; }
  int32_t GetOverweightLevel() const override { return 0; }
  std::optional<float> TryGetFloatValue(AttributeId attributeId) const override {
    const auto found = Values.find(attributeId);
    return found == Values.end() ? std::nullopt : std::optional(found->second);
  }
  std::optional<float> TryGetFloatBaseValue(AttributeId attributeId) const override {
    return TryGetFloatValue(attributeId);
  }
  std::optional<bool> TryGetBooleanValue(AttributeId attributeId) const override {
    return Values.contains(attributeId) ? std::optional(Values.at(attributeId) != 0) : std::nullopt;
  }
  void GatherAllAttributeModificationSources(AttributeModificationsSourceGroup&) const override {}
};

// The world around the players, the same for client and server.
struct TestWorld {
  std::map<core::UniqueId, float> Distances;  // from both players to an item; 0 if not listed
  std::set<core::UniqueId> PickedUpByClients;
  std::set<int32_t> DeadPlayers;
  bool HasStartedContinuousOperations = true;  // whether characters have begun the work that they show
  bool IsBattleSession = true;
  TestAttributes Attributes;
};

struct TestStatuses final : IItemStatusProvider {
  std::set<core::UniqueId> Inspected;
  void SetIsInspected(const core::UniqueId& itemId, bool value) override {
    value ? void(Inspected.insert(itemId)) : void(Inspected.erase(itemId));
  }
  bool IsInspected(const core::UniqueId& itemId) const override { return Inspected.contains(itemId); }
  ItemStatusId GetItemStatusId(const core::UniqueId&) const override { return ItemStatusId::None; }
};

class TestPlayer final : public IAccount {
 public:
  explicit TestPlayer(int32_t playerId);

  int32_t PlayerId;
  core::ConnectionIdPtr Connection;
  std::unique_ptr<Equipment> Loadout;
  mutable ItemsUsedCache UsedItems;
  TestStatuses Statuses;
  IHealthDataProvider* Health = nullptr;  // this and the fields below are set by tests
  RepairScheduler* Repairs = nullptr;
  core::UniqueId CharacterTemplateId;
  Item* Inventory = nullptr;  // the stash, between raids

  const core::UniqueId& GetId() const override { return _id; }
  const core::UniqueId& GetInventoryId() const override { return Inventory ? Inventory->Id() : core::UniqueId::Empty; }
  const core::UniqueId& GetCharacterTemplateId() const override { return CharacterTemplateId; }
  int32_t GetLevel() const override { return 1; }
  const AccountCounters& GetCounters() const override { return _counters; }
  IAccountItemsProvider& GetItemsProvider() const override { return *_items; }
  Equipment* GetEquipment() const override { return Loadout.get(); }
  IItemsContainer* GetInventory() const override { return Inventory ? Inventory->Container() : nullptr; }

 private:
  core::UniqueId _id;
  AccountCounters _counters;
  std::unique_ptr<SessionAccountItemsProvider> _items;
};

// The client or the server, with its own items and its own view of the players.
class TestSide final : public ItemsOperationContext::IDataProvider, public core::ILoadableRepositoryManager {
 public:
  TestSide(TestWorld& world, core::IOperationSender& sender);

  MetaItemsManager Items;
  core::EventManager Events;
  std::deque<TestPlayer> Players;
  std::vector<core::UniqueId> WorldItems;  // items that lie in no container and no slot
  Mailbox Letters;
  ItemsOperationContext Context;
  int ConfirmedMoves = 0;  // moves of items that were reported to quests

  TestPlayer& Player(int32_t playerId) const;

  // Every item with all its data and its place, by id.
  std::map<std::string, std::string> Describe() const;

  bool IsBattleSession() const override { return _world.IsBattleSession; }
  uint32_t GetSessionTick() const override { return 0; }
  core::ILoadableRepositoryManager& GetLoadableRepositoryManager() const override;
  std::optional<int32_t> FindPlayerIdByConnectionId(const core::ConnectionIdPtr& connection) const override;
  IAccount* GetAccount(const core::ConnectionIdPtr& connection) const override { return Find(connection); }
  meta::AccountContext* GetAccountContext(const core::ConnectionIdPtr&) const override { return nullptr; }
  bool IsPlayerDead(std::optional<int32_t> playerId) const override;
  core::UniqueId GetCharacterItemId(int32_t) const override { return {}; }
  std::vector<Item*> GetPlayerAccountItems(int32_t) const override { return {}; }
  ItemsUsedCache& GetPlayerItemsUsedCache(int32_t playerId) const override { return Player(playerId).UsedItems; }
  IItemStatusProvider* GetItemStatusProvider(const core::ConnectionIdPtr& connection) const override;
  IItemStatusProvider* GetItemStatusProvider(int32_t playerId) const override { return &Player(playerId).Statuses; }
  IItemsContainer* GetSessionCurrencies(const core::ConnectionIdPtr&) const override { return nullptr; }
  IAttributesDataProvider* GetPlayerAttributesDataProvider(const core::ConnectionIdPtr&) const override {
    return &_world.Attributes;
  }
  IHealthDataProvider* GetPlayerHealthDataProvider(const core::ConnectionIdPtr& connection) const override {
    return Find(connection)->Health;
  }
  RepairScheduler* GetPlayerRepairScheduler(const core::ConnectionIdPtr& connection) const override {
    return Find(connection)->Repairs;
  }
  Mailbox* GetMailbox() const override { return const_cast<Mailbox*>(&Letters); }
  core::ConnectionIdPtr GetLocalConnectionIdHackReplaceWithAccountContext() const override {
    return Player(kMe).Connection;
  }
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr&) const override {
    return _world.HasStartedContinuousOperations;
  }
  bool HasStartedContinuousOperation(const core::ConnectionIdPtr&, int32_t) const override {
    return _world.HasStartedContinuousOperations;
  }
  Equipment* FindEquipment(const core::UniqueId& id) const override;
  Equipment* FindEquipmentContainingItem(const core::UniqueId& itemId) const override;
  Equipment* FindEquipmentByPlayerId(int32_t playerId) const override { return Player(playerId).Loadout.get(); }
  std::optional<int32_t> FindPlayerIdByEquipment(const Equipment& equipment) const override;
  std::optional<int32_t> FindOwnerPlayerId(const core::UniqueId& itemId) const override;
  float CalculateDistanceToItem(int32_t playerId, const core::UniqueId& itemId) const override;
  bool IsPickedUpByClient(const core::UniqueId& itemId) const override {
    return _world.PickedUpByClients.contains(itemId);
  }
  bool CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const override;

  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  void* Find(const std::type_info& type, void* (*cast)(core::ILoadableRepository&)) const override;

 private:
  TestPlayer* Find(const core::ConnectionIdPtr& connection) const;
  void DescribeItem(const std::string& place, const Item& item, std::map<std::string, std::string>& items) const;

  TestWorld& _world;
};

// An end of a connection that delivers messages with a delay.
class TestTransport final : public core::ITransport {
 public:
  // Sets the receiver of the messages, and the sender that it sees.
  void Connect(TestTransport& peer, core::ConnectionIdPtr self) {
    _peer = &peer;
    _self = std::move(self);
  }
  void SetDelay(float seconds) { _delay = seconds; }
  void Pass(float seconds) { _now += seconds; }
  int SentCount() const { return _sentCount; }

  void Send(std::span<const uint8_t> data, const core::ConnectionIdPtr& receiver) override;
  bool Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr& sender) override;

 private:
  struct Message {
    std::vector<uint8_t> data;
    core::ConnectionIdPtr sender;
    double arrival;
  };

  TestTransport* _peer = nullptr;
  core::ConnectionIdPtr _self;
  float _delay = 0;
  double _now = 0;
  int _sentCount = 0;
  std::deque<Message> _inbox;
};

class OperationsTest : public testing::Test {
 protected:
  using Result = IItemsOperationProcessor::OperationResult;

  // Some operations between raids have only a JSON form: their tests pass a JSON serializer.
  explicit OperationsTest(
      std::unique_ptr<core::ISerializer> serializer = std::make_unique<core::MessagePackSerializer>());
  ~OperationsTest() override;

  // --- Items, the same on both sides

  core::UniqueId PutIntoWorld(TestTemplate itemTemplate, int32_t quantity = 1);
  core::UniqueId Put(TestTemplate itemTemplate, const core::UniqueId& container, Cell position, int32_t quantity = 1);
  core::UniqueId Equip(TestTemplate itemTemplate, int32_t playerId, TestSlot slot, int32_t quantity = 1);

  // --- Operations of player 1

  // Executes an operation on the client and waits for its end. Fails the test if the operation never ends.
  Result Execute(const ItemOperationPtr& operation);
  // Sends a request as a hostile client would, past the client's own processor, and returns the server's answer.
  ItemOperationPtr SendToServer(AbstractItemOperation& request);

  // Lets time pass on both sides, in updates of 0.1 s that also deliver events.
  void Pass(float seconds);
  // Sets how long each message takes, one way.
  void SetDelay(float seconds);

  // Expects the same items with the same data in the same places on client and server.
  void ExpectSameItems();

  TestWorld world;
  core::ConfigVarManager configVars;

 private:
  std::unique_ptr<core::ISerializer> _serializer;
  TestTransport _clientTransport;
  TestTransport _serverTransport;

 protected:
  core::OperationProcessor clientChannel;
  core::OperationProcessor serverChannel;
  TestSide client;
  TestSide server;
  NonAuthoritativeItemsOperationProcessor clientProcessor;
  AuthoritativeItemsOperationProcessor serverProcessor;

 private:
  template <class PutIt>
  core::UniqueId OnBothSides(TestTemplate itemTemplate, int32_t quantity, PutIt put);

  ItemsOperationReceiver _clientReceiver;
  ItemsOperationReceiver _serverReceiver;
};

}  // namespace items
