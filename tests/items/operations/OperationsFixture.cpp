/*
 * Builds the small world that the operation tests run in: a client and a server, each with its own
 * items, players and events, joined by two in-memory transports. Both sides read the same design
 * data, which is loaded once. Nothing moves by itself: Pass advances the clocks and updates
 * channels, processors and events in a fixed order. Tests set items up on both sides behind the
 * operations' backs, run an operation, and compare the text descriptions of the sides.
 */
#include "OperationsFixture.h"

#include <algorithm>
#include <utility>

#include "IdleProcessor.h"
#include "core/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "items/Register.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/ItemEvents.h"
#include "items/filters/ItemComponentFilter.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace items {

namespace {

// IdOf finds a template by its place in this list, not by its id, so new templates belong at the
// end. The names after @ aren't valid JSON; WithTypeIds replaces them before loading.
constexpr std::string_view kTemplates = R"([
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 6}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [{"$type": @BaseComponent},
    {"$type": @StatusesComponent}, {"$type": @IsPickableComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 60}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000003", "_components": [{"$type": @IsPickableComponent},
    {"$type": @BaseComponent, "_data": {"Size": {"Width": 1, "Height": 2}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000004", "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 6}}},
    {"$type": @ShopTemplateComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000005", "_components": [
    {"$type": @BaseComponent, "_data": {"Size": {"Width": 2, "Height": 1}, "IsResizable": true,
                                        "MaxSize": {"Width": 4, "Height": 1}}},
    {"$type": @FirearmComponent, "_data": {"CaliberType": 1, "ModificationSlots": [
      {"Type": 1, "IsRequiredToEquip": true,
       "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["MagazineComponent"]}},
      {"Type": 3, "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["SilencerComponent"]}}]}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000006", "_components": [{"$type": @BaseComponent},
    {"$type": @MagazineComponent, "_data": {"CaliberType": 1, "Capacity": 30}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000007", "_components": [{"$type": @BaseComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 60}},
    {"$type": @CartridgeComponent, "_data": {"CaliberType": 1}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000008", "_components": [{"$type": @BaseComponent},
    {"$type": @SilencerComponent}, {"$type": @ParentResizeComponent, "_data": {"Resize": {"Width": 1}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000009", "_components": [{"$type": @BaseComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 4}},
    {"$type": @CartridgeComponent, "_data": {"CaliberType": 1}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000010", "_components": [{"$type": @BaseComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 1000}}, {"$type": @CurrencyComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000011", "_components": [{"$type": @BaseComponent},
    {"$type": @EquipmentComponent, "_data": {"DefaultBodyPartTemplateIds": ["00000000-0000-0000-0000-000000000012"]}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000012", "_components": [{"$type": @BaseComponent},
    {"$type": @BodyPartComponent, "_data": {"BodyPartId": 1, "MaxHealth": 100}},
    {"$type": @EquipmentSlotModifierComponent, "_data": {"SlotsLockState": {"1": 1}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000013", "_components": [{"$type": @BaseComponent},
    {"$type": @BodyPartComponent, "_data": {"BodyPartId": 1, "MaxHealth": 150}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000014", "_components": [{"$type": @BaseComponent},
    {"$type": @BodyPartComponent, "_data": {"BodyPartId": 1, "MaxHealth": 200}},
    {"$type": @EquipmentSlotModifierComponent, "_data": {"SlotsLockState": {"5": 1}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000015", "_components": [{"$type": @BaseComponent},
    {"$type": @ArmorComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000016", "_components": [{"$type": @BaseComponent},
    {"$type": @ArmorComponent}, {"$type": @EquipmentSlotModifierComponent, "_data": {"SlotsLockState": {"5": 1}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000017", "_components": [{"$type": @BaseComponent},
    {"$type": @BodyPartComponent, "_data": {"BodyPartId": 1, "MaxHealth": 100, "IsFramePart": true}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000018", "_components": [{"$type": @BaseComponent},
    {"$type": @SplittedContainerComponent, "_data": [{"Size": {"Width": 2, "Height": 6}},
      {"Size": {"Width": 2, "Height": 6}, "Position": {"I": 2, "J": 0}}]}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000019", "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 1, "Height": 1}}}, {"$type": @ToolItemComponent}]}
])";

// Tests are built on these numbers: items at distance 4 are out of the looting range of 3, and a
// bag of 24 cells takes 24 x 0.5 = 12 seconds to search.
constexpr std::string_view kConstants = R"({
  "InteractionSettings": {"ItemsLootingMaxRange": 3, "CharacterLootingMaxRange": 2},
  "ItemSettings": {"SpawnDynamicItemDelay": 0.25, "ContainerCellInspectTime": 0.5}
})";

constexpr std::string_view kWeaponAnimations = R"({
  "DefaultReloadAnimationType": 1,
  "ReloadAnimationList": [{"ReloadAnimationType": 1, "NormalReloadDuration": {"Start": 0.3, "Reload": 2, "End": 0.3}}]
})";

// The design data that operations read.
struct DesignData {
  // The types are registered first, because the JSON names them and couldn't be turned into
  // objects otherwise. Each repository then needs its serializer before it can load.
  DesignData() {
    core::RegisterTypes(engine::TypeRegistry::Shared());
    RegisterTypes(engine::TypeRegistry::Shared());
    const core::JsonAbstractionSerializer json(TypeResolver, core::JsonAbstractionSerializer::Form::DesignData);
    Templates.InitializeFrom(json);
    Constants.InitializeFrom(json);
    EXPECT_TRUE(Templates.Load(engine::WithTypeIds(std::string(kTemplates))));
    EXPECT_TRUE(Constants.Load(kConstants));
    WeaponAnimations.InitializeFrom(json);
    EXPECT_TRUE(WeaponAnimations.Load(kWeaponAnimations));
    NoSettings.InitializeFrom(json);
    EXPECT_TRUE(NoSettings.Load("[]"));
    Equipments.Id = core::UniqueId::New();
    // With the armor and tool slots below, a loadout has seven slots. These four have no filter,
    // so tests can fill them with things like stones.
    for (const EquipmentSlotType type : {EquipmentSlotType::PrimaryWeapon, EquipmentSlotType::Backpack,
                                         EquipmentSlotType::SafeStash, EquipmentSlotType::BodyPartTorso})
      Equipments.ItemSlots.emplace_back(static_cast<int32_t>(type));
    // One filter object serves both armor slots. It lets in only items with an ArmorComponent,
    // which is why stones are refused there.
    const auto armor =
        std::make_shared<ItemComponentFilter>(FilterPolicy::WithAll, std::vector<std::string>{"ArmorComponent"});
    for (const EquipmentSlotType type : {EquipmentSlotType::AssaultVest, EquipmentSlotType::Armor})
      Equipments.ItemSlots.emplace_back(static_cast<int32_t>(type), armor);
    Equipments.ItemSlots.emplace_back(
        static_cast<int32_t>(EquipmentSlotType::AngleGrinder),
        std::make_shared<ItemComponentFilter>(FilterPolicy::WithAll, std::vector<std::string>{"ToolItemComponent"}));
    Equipments.BodyPartSlots = {EquipmentSlotType::BodyPartTorso};
    // Items in these slots can't be dropped, which the drop test relies on for the stash.
    Equipments.UndroppableItemSlots = {EquipmentSlotType::SafeStash, EquipmentSlotType::BodyPartTorso};
  }

  core::TypeResolver TypeResolver;
  ItemTemplatesRepository Templates;
  GameplayConstantsDataRepository Constants;
  WeaponAnimationSettingsDataRepository WeaponAnimations;
  EquipmentSettingsData Equipments;
  EquipmentSettingsRepository NoSettings;  // without settings, the equipments of accounts have every slot
};

// Built on first use and then shared by both sides and by later tests in the same process, so
// tests must not change it. A failed expectation while loading is reported under the test that
// happens to come first.
DesignData& Data() {
  static DesignData data;
  return data;
}

// Two connection objects may stand for the same player, as in the program.
class TestConnection final : public core::IConnectionId {
 public:
  explicit TestConnection(int32_t playerId) : _playerId(playerId) {}
  // A connection of another class is simply unequal, since the cast gives null.
  bool Equals(const core::IConnectionId& other) const override {
    const auto* connection = dynamic_cast<const TestConnection*>(&other);
    return connection && connection->_playerId == _playerId;
  }
  // Uses the same number as Equals, so that equal connections have equal hashes.
  size_t GetHash() const override { return static_cast<size_t>(_playerId); }

 private:
  int32_t _playerId;
};

// Makes the same id on every call, so client and server agree on players and loadouts without
// exchanging them. The kind, 1 for players and 2 for loadouts, keeps the two apart when their
// numbers are equal.
core::UniqueId IdFrom(uint32_t kind, uint32_t number) {
  return core::UniqueId::FromWords({0, 0, kind, number});
}

}  // namespace

// Templates count from 1 and the list from 0, so template 1 is the entry at index 0.
core::UniqueId IdOf(TestTemplate itemTemplate) {
  return Data().Templates.GetAllData()[itemTemplate - 1]->Id();
}

// The items provider receives the address of UsedItems and the bare loadout pointer. A player must
// therefore stay where it was built and keep its loadout.
TestPlayer::TestPlayer(int32_t playerId)
    : PlayerId(playerId),
      Connection(std::make_shared<TestConnection>(playerId)),
      Loadout(std::make_unique<Equipment>(IdFrom(2, static_cast<uint32_t>(playerId)), Data().Equipments)),
      _id(IdFrom(1, static_cast<uint32_t>(playerId))),
      _items(std::make_unique<SessionAccountItemsProvider>(Statuses, Loadout.get(), &UsedItems)) {}

// --- A side

TestSide::TestSide(TestWorld& world, core::IOperationSender& sender)
    : Items(Data().Templates), Context(*this, Items, sender, Events), _world(world) {
  // Each side knows both players, so a test can also equip the other player and compare that
  // equipment.
  Players.emplace_back(kMe);
  Players.emplace_back(kOther);
  Events.Subscribe<HackConfirmedItemMoveEventArgs>([this](const auto&) { ++ConfirmedMoves; }, this);
}

// The id must belong to one of the two players, since the search result is used without a check.
TestPlayer& TestSide::Player(int32_t playerId) const {
  return const_cast<TestPlayer&>(*std::ranges::find(Players, playerId, &TestPlayer::PlayerId));
}

// Compares with Equals and not by pointer, because the connection that arrives with a message is a
// different object from the player's own. A null connection belongs to nobody.
TestPlayer* TestSide::Find(const core::ConnectionIdPtr& connection) const {
  for (const TestPlayer& player : Players)
    if (connection && player.Connection->Equals(*connection)) return &Player(player.PlayerId);
  return nullptr;
}

// The side is its own repository manager; the const_cast is needed because the interface returns a
// mutable reference from a const function.
core::ILoadableRepositoryManager& TestSide::GetLoadableRepositoryManager() const {
  return const_cast<TestSide&>(*this);
}

// Offers each repository to the caller's cast and returns the first that it accepts, or null if
// none fits. The type itself isn't needed for this.
void* TestSide::Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const {
  for (core::ILoadableRepository* repository : std::initializer_list<core::ILoadableRepository*>{
           &Data().Templates, &Data().Constants, &Data().WeaponAnimations, &Data().NoSettings})
    if (void* found = cast(*repository)) return found;
  return nullptr;
}

std::optional<int32_t> TestSide::FindPlayerIdByConnectionId(const core::ConnectionIdPtr& connection) const {
  const TestPlayer* player = Find(connection);
  return player ? std::optional(player->PlayerId) : std::nullopt;
}

IItemStatusProvider* TestSide::GetItemStatusProvider(const core::ConnectionIdPtr& connection) const {
  TestPlayer* player = Find(connection);
  return player ? &player->Statuses : nullptr;
}

// An unknown player counts as alive.
bool TestSide::IsPlayerDead(std::optional<int32_t> playerId) const {
  return playerId && _world.DeadPlayers.contains(*playerId);
}

Equipment* TestSide::FindEquipment(const core::UniqueId& id) const {
  for (const TestPlayer& player : Players)
    if (player.Loadout->Id() == id) return player.Loadout.get();
  return nullptr;
}

Equipment* TestSide::FindEquipmentContainingItem(const core::UniqueId& itemId) const {
  for (const TestPlayer& player : Players)
    if (player.Loadout->ContainsItem(itemId)) return player.Loadout.get();
  return nullptr;
}

std::optional<int32_t> TestSide::FindPlayerIdByEquipment(const Equipment& equipment) const {
  for (const TestPlayer& player : Players)
    if (player.Loadout.get() == &equipment) return player.PlayerId;
  return {};
}

// Goes from the item to the loadout holding it, and from there to the player. Items on the ground
// have no owner and give nullopt.
std::optional<int32_t> TestSide::FindOwnerPlayerId(const core::UniqueId& itemId) const {
  const Equipment* equipment = FindEquipmentContainingItem(itemId);
  return equipment ? FindPlayerIdByEquipment(*equipment) : std::nullopt;
}

// Items without an entry are at distance 0, so tests need to set a distance only where range
// matters. The player makes no difference.
float TestSide::CalculateDistanceToItem(int32_t, const core::UniqueId& itemId) const {
  const auto found = _world.Distances.find(itemId);
  return found == _world.Distances.end() ? 0 : found->second;
}

// True if exactly one of the two is dead, so two living players can't loot each other.
bool TestSide::CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const {
  return IsPlayerDead(playerId) != IsPlayerDead(anotherPlayerId);
}

// Maps each item's id to its place and its data as JSON, so that two states can be compared as a
// whole. WorldItems keeps the ids of items picked up later; those are skipped here and described
// where they are now. A dropped item appears only if its id is in that list.
std::map<std::string, std::string> TestSide::Describe() const {
  std::map<std::string, std::string> items;
  for (const core::UniqueId& id : WorldItems)
    if (const Item* item = Items.Find(id); item && !item->HasParent() && !FindEquipmentContainingItem(id))
      DescribeItem("world", *item, items);
  for (const TestPlayer& player : Players) {
    for (int32_t i = 0; i < player.Loadout->SlotsCount(); ++i) {
      if (const Item* item = player.Loadout->GetItemFromSlot(i))
        DescribeItem("player " + std::to_string(player.PlayerId) + " slot " + std::to_string(i), *item, items);
    }
  }
  return items;
}

void TestSide::DescribeItem(const std::string& place, const Item& item,
                            std::map<std::string, std::string>& items) const {
  const std::string id = item.Id().ToString();
  // The registry must hold this very object. A copy with the same id would pass the text
  // comparison, but operations would change the wrong one.
  EXPECT_EQ(Items.Find(item.Id()), &item) << "Not registered: " << id;
  const core::JsonAbstractionSerializer json(Data().TypeResolver);
  ItemDto dto = ItemFactory::CreateDtoFrom(item);
  // An empty magazine still names its last cartridges, at times only on the client or only on the server.
  const auto* magazine = item.GetComponent<MagazineComponent>();
  if (magazine && magazine->IsEmpty()) dto.AdditionalData.reset();
  // An id that is already present isn't inserted again, which exposes an item that is in two
  // places at once.
  const bool isNew = items.emplace(id, place + " " + json.SerializeObject(dto)).second;
  EXPECT_TRUE(isNew) << "In two places: " << id;
  if (!item.IsContainer()) return;
  // Contents are listed under the id of their container, so an item that moves to another
  // container gets a different text even if its data stays the same.
  for (const Item& inside : item.Container()->GetItems(false)) DescribeItem("in " + id, inside, items);
}

// --- The connection

void TestTransport::Send(std::span<const uint8_t> data, const core::ConnectionIdPtr&) {
  ++_sentCount;
  // Copies the bytes, as the span belongs to the sender. The arrival is reckoned by the receiver's
  // clock, since Receive compares it with that one.
  _peer->_inbox.push_back({{data.begin(), data.end()}, _self, _peer->_now + _delay});
}

// Looks only at the oldest message, so messages arrive in the order sent, even if a later one has
// a shorter delay.
bool TestTransport::Receive(std::vector<uint8_t>& data, core::ConnectionIdPtr& sender) {
  if (_inbox.empty() || _inbox.front().arrival > _now) return false;
  data = std::move(_inbox.front().data);
  sender = _inbox.front().sender;
  _inbox.pop_front();
  return true;
}

// --- The test

OperationsTest::OperationsTest(std::unique_ptr<core::ISerializer> serializer)
    : _serializer(std::move(serializer)),
      clientChannel(_clientTransport, *_serializer),
      serverChannel(_serverTransport, *_serializer),
      client(world, clientChannel),
      server(world, serverChannel),
      clientProcessor(client.Context),
      serverProcessor(server.Context),
      _clientReceiver(clientChannel, clientProcessor),
      _serverReceiver(serverChannel, serverProcessor) {
  items::RegisterConfigVars(configVars);
  // A message carries the id of the transport that sent it. The server thus sees the client's
  // messages as coming from kMe and can find the player by it.
  _clientTransport.Connect(_serverTransport, std::make_shared<TestConnection>(kMe));
  _serverTransport.Connect(_clientTransport, std::make_shared<TestConnection>(0));
  clientProcessor.SetLocalConnectionId(client.Player(kMe).Connection);
  // From here on, arriving messages reach the processors.
  _clientReceiver.Subscribe();
  _serverReceiver.Subscribe();
}

OperationsTest::~OperationsTest() = default;

// Creates two separate objects with one id, a client's and a server's, and lets put place each on
// its side. The quantity matters only for items that stack. Containers count as inspected from the
// start, so tests that need unknown contents add them on the server alone. A failed placement is
// reported, but the id is still returned.
template <class PutIt>
core::UniqueId OperationsTest::OnBothSides(TestTemplate itemTemplate, int32_t quantity, PutIt put) {
  const core::UniqueId id = core::UniqueId::New();
  for (TestSide* side : {&client, &server}) {
    const ItemPtr item = side->Items.Create(id, IdOf(itemTemplate));
    if (auto* stack = item->GetComponent<StackableComponent>()) stack->SetQuantity(quantity);
    if (item->IsContainer()) item->Container()->SetInspected(true);
    EXPECT_TRUE(put(*side, *item));
  }
  return id;
}

// Gives the item no parent; being in WorldItems is all that places it on the ground.
core::UniqueId OperationsTest::PutIntoWorld(TestTemplate itemTemplate, int32_t quantity) {
  return OnBothSides(itemTemplate, quantity, [](TestSide& side, const Item& item) {
    side.WorldItems.push_back(item.Id());
    return true;
  });
}

// The container must already exist on both sides. The item goes in directly, without an operation,
// so none of the rules for moves by players apply.
core::UniqueId OperationsTest::Put(TestTemplate itemTemplate, const core::UniqueId& container, Cell position,
                                   int32_t quantity) {
  return OnBothSides(itemTemplate, quantity, [&](TestSide& side, Item& item) {
    return side.Items.Find(container)->Container()->AddItem(item, position);
  });
}

core::UniqueId OperationsTest::Equip(TestTemplate itemTemplate, int32_t playerId, TestSlot slot, int32_t quantity) {
  return OnBothSides(itemTemplate, quantity,
                     [&](TestSide& side, Item& item) { return side.Player(playerId).Loadout->EquipItem(item, slot); });
}

// Starts the operation on the client and lets time pass until its callback has run, for at most
// 1000 x 0.1 = 100 seconds. If the result is there at once, no time passes. A missing result fails
// the test and yields a default one.
OperationsTest::Result OperationsTest::Execute(const ItemOperationPtr& operation) {
  std::optional<Result> result;
  clientProcessor.Execute(operation, [&](const Result& given) { result = given; });
  for (int i = 0; i < 1000 && !result; ++i) Pass(0.1f);
  EXPECT_TRUE(result) << operation->ToString() << " has no end";
  return result.value_or(Result());
}

// Sends an operation past the client's processor, as a client that skips its own checks would.
// Returns the operation that the server sends back, or null if none arrives within the second.
ItemOperationPtr OperationsTest::SendToServer(AbstractItemOperation& request) {
  struct Listener final : IdleProcessor {
    ItemOperationPtr answer;
    void ReceiveOperation(const ItemOperationPtr& operation, const core::ConnectionIdPtr&) override {
      answer = operation;
    }
  } listener;
  // The normal receiver is silenced, since the client's processor never started this operation and
  // shouldn't handle its answer.
  _clientReceiver.Unsubscribe();
  {
    // The block ends this receiver's life before the normal one subscribes again, so the two don't
    // listen at the same time.
    ItemsOperationReceiver receiver(clientChannel, listener);
    receiver.Subscribe();
    // The client's processor isn't involved, so the number is set by hand here. Requests keep
    // their own.
    if (!request.IsRequest()) request.OperationId = 1000;
    clientChannel.Send(request, nullptr);
    Pass(1);
  }
  _clientReceiver.Subscribe();
  return listener.answer;
}

void OperationsTest::Pass(float seconds) {
  constexpr float kStep = 0.1f;
  // Stopping half a step early absorbs rounding errors in the sum. For one second the limit is
  // 0.95, so the loop runs ten times, whether ten steps add up to slightly less or more than 1.
  for (float passed = 0; passed < seconds - kStep / 2; passed += kStep) {
    _clientTransport.Pass(kStep);
    _serverTransport.Pass(kStep);
    // The client comes before the server in a step. Without a delay, the server can thus read a
    // message in the step in which the client sent it, while its answer waits for the next step.
    clientChannel.Update();
    clientProcessor.Update(kStep);
    serverChannel.Update();
    serverProcessor.Update(kStep);
    client.Events.Update();
    server.Events.Update();
  }
}

// Applies to each direction, so a request and its answer take twice this time.
void OperationsTest::SetDelay(float seconds) {
  _clientTransport.SetDelay(seconds);
  _serverTransport.SetDelay(seconds);
}

void OperationsTest::ExpectSameItems() {
  std::map<std::string, std::string> onClient = client.Describe(), onServer = server.Describe();
  // Failed tests should show only the items that differ.
  std::erase_if(onClient, [&](const auto& item) {
    const auto same = onServer.find(item.first);
    // An equal item is removed from both maps: the comma expression erases it from the server's
    // and then yields true, which erases it from the client's. Items that differ or exist on one
    // side only remain, and any such item fails the comparison.
    return same != onServer.end() && same->second == item.second && (onServer.erase(same), true);
  });
  EXPECT_EQ(onClient, onServer);
}

}  // namespace items
