/*
 * Checks that items survive the trip through DTOs: state is written to JSON or MessagePack, read
 * back and applied to an items manager, and whatever the manager refuses must leave the items as
 * they were. The fixture loads three templates, and its helpers create a stash, a pouch and stones
 * from them. Creating an item registers it in the manager, while AddItem gives it a parent and a
 * place, so most tests do both before they build a DTO. Updates find their target by the DTO's id,
 * which is why tests reuse or overwrite that id. Error paths are checked through both the return
 * value and the captured log.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "core/events/GameEvents.h"
#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "items/Register.h"
#include "items/account/IAccountStorage.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/dto/ItemIdCollisionResolver.h"
#include "items/events/ItemEvents.h"
#include "items/model/IdProvider.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "items/model/SessionItemsManager.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Ids = std::vector<core::UniqueId>;

// The order matters, because the fixture's helpers pick templates by index: 0 is the stash, 1 the
// pouch, 2 the stones. The pouch covers 2x1 cells and also holds 2x1. Only the stash sets
// AllowExpand, and a stack of stones holds at most 9. The @ names must go through WithTypeIds
// before the text can be loaded.
constexpr std::string_view kTemplates = R"([
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 10, "Height": 20}, "AllowExpand": true}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [
    {"$type": @BaseComponent, "_data": {"Size": {"Width": 2, "Height": 1}}},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 1}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000003", "_components": [{"$type": @BaseComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 9}}]}
])";

class ItemDtoTest : public testing::Test {
 protected:
  // Runs once, before the first SetUp, so the item types are registered by the time the templates
  // that name them are parsed.
  static void SetUpTestSuite() { RegisterTypes(engine::TypeRegistry::Shared()); }
  void SetUp() override {
    // The serializer has to be set before Load, which parses the templates with it.
    _templates.InitializeFrom(
        core::JsonAbstractionSerializer(_typeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(_templates.Load(engine::WithTypeIds(std::string(kTemplates))));
  }
  ItemPtr MakeStash() { return _manager.Create(_templates.GetAllData()[0]->Id()); }
  ItemPtr MakePouch() { return _manager.Create(_templates.GetAllData()[1]->Id()); }
  ItemPtr MakeStones(int32_t quantity) {
    ItemPtr stones = _manager.Create(_templates.GetAllData()[2]->Id());
    stones->GetComponent<StackableComponent>()->SetQuantity(quantity);
    return stones;
  }
  // The item must have a container. The cast to a reference throws std::bad_cast if that container
  // is not an ItemsContainer.
  ItemsContainer& GridOf(const ItemPtr& item) { return dynamic_cast<ItemsContainer&>(*item->Container()); }

  core::TypeResolver _typeResolver;
  ItemTemplatesRepository _templates;
  // Declared after _templates because members are built in this order and the manager is
  // constructed from the repository.
  MetaItemsManager _manager{_templates};
};

}  // namespace

TEST_F(ItemDtoTest, TravelsWithItsStateInBothForms) {
  const ItemPtr stash = MakeStash(), stones = MakeStones(1);
  // A single, unrotated stone outside any operation has only default state, so the DTO carries no
  // additional data at all.
  EXPECT_FALSE(ItemFactory::CreateDtoFrom(*stones).AdditionalData);
  stones->GetComponent<StackableComponent>()->SetQuantity(7);
  stones->SetRotated(true);
  const ContinuousOperationDto operation{.OperationId = 5, .ActionDuration = 1.5f, .MainItemId = stash->Id()};
  stones->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(operation);
  // Stones must lie in the stash before the DTO is made, since they travel only as part of its
  // container.
  ASSERT_TRUE(stash->Container()->AddItem(*stones, {3, 4}));

  const ItemWithContainerDto sent = ItemFactory::CreateDtoWithContainerFrom(*stash);
  const core::JsonAbstractionSerializer json(_typeResolver);
  const ItemWithContainerDto fromJson = json.DeserializeObject<ItemWithContainerDto>(json.SerializeObject(sent));
  const auto fromMsgPack = engine::FromMsgPack<ItemWithContainerDto>(engine::ToMsgPack(sent));
  for (const ItemWithContainerDto& dto : {fromJson, fromMsgPack}) {
    // A new manager for each form knows none of the items, so everything checked below must have
    // come from the DTO and the shared templates.
    MetaItemsManager receiver(_templates);
    ASSERT_TRUE(ItemFactory::CreateOrUpdateInstance(receiver, dto, true));
    const Item* received = receiver.Find(stones->Id());
    ASSERT_TRUE(received);
    EXPECT_EQ(received->Parent()->Id(), stash->Id());
    EXPECT_EQ(received->Parent()->Container()->GetItemPosition(*received), (Cell{3, 4}));
    EXPECT_EQ(received->GetComponent<StackableComponent>()->Quantity, 7);
    EXPECT_TRUE(received->IsRotated());
    EXPECT_EQ(received->GetComponent<BaseComponent>()->ParticipateInOperation(), operation);
  }
}

TEST_F(ItemDtoTest, HasTheBytesThatPeersExpect) {
  auto bytes = [](const ItemDtoAdditionalDataContainer& data) { return engine::ToMsgPack(data); };
  ItemDtoAdditionalDataContainer data;
  // An empty container is still written as an outer array around an empty one. The second byte
  // then grows by three per entry: 0x90 here, 0x93 for one entry, 0x96 for two.
  EXPECT_EQ(bytes(data), (std::vector<uint8_t>{0x91, 0x90}));
  data.TryAdd("BaseComponent", "rotated", true);
  // 0xB5 is the MessagePack header of a 21 byte string: 13 for the component name, 1 for the
  // underscore that joins it to the key, and 7 for "rotated".
  std::vector<uint8_t> expected = {0x91, 0x93, 0xB5};
  for (const char c : std::string_view("BaseComponent_rotated")) expected.push_back(static_cast<uint8_t>(c));
  // After the key, a plain value has 0xFFFF, then its kind, then the value itself. Kind 2 goes
  // with a bool here, and kind 0 with the int32_t below.
  expected.insert(expected.end(), {0xCD, 0xFF, 0xFF, 0x02, 0xC3});
  EXPECT_EQ(bytes(data), expected);

  ItemDtoAdditionalDataContainer mixed;
  mixed.TryAddRecord("A", "r", ContinuousOperationDto());
  mixed.TryAdd("A", "n", int32_t{300});
  const std::vector<uint8_t> written = bytes(mixed);
  // Only the two ends are compared, which leaves out the body of the record. They also fix the
  // order: "A_r" was added first and is written first, although "A_n" sorts before it.
  EXPECT_EQ((std::vector(written.begin(), written.begin() + 8)),
            (std::vector<uint8_t>{0x91, 0x96, 0xA3, 'A', '_', 'r', 0xCD, 0xF2}));
  // The last three bytes are 300 as a big-endian 16 bit number: 1 * 256 + 44.
  EXPECT_EQ((std::vector(written.end() - 11, written.end())),
            (std::vector<uint8_t>{0xA3, 'A', '_', 'n', 0xCD, 0xFF, 0xFF, 0x00, 0xCD, 0x01, 0x2C}));

  LogCapture log;
  data.TryAdd("A", "t", engine::UtcTime());
  EXPECT_EQ(bytes(data), expected) << "a value without a network form is left out";
  EXPECT_EQ(log.Count(LogLevel::Warn, "A_t"), 1) << log.Text();
  // Reading rejects the whole container when one entry is malformed, instead of skipping that
  // entry.
  for (const std::vector<uint8_t>& bad : std::vector<std::vector<uint8_t>>{
           {0x91, 0x93, 0xA1, 'k', 0xCD, 0xFF, 0xFF, 0x04, 0xC3},  // unknown kind of value
           {0x91, 0x93, 0xC0, 0xCD, 0xFF, 0xFF, 0x02, 0xC3},       // no key
           // The same key twice.
           {0x91, 0x96, 0xA1, 'k', 0xCD, 0xFF, 0xFF, 2, 0xC3, 0xA1, 'k', 0xCD, 0xFF, 0xFF, 2, 0xC3}})
    EXPECT_THROW(engine::FromMsgPack<ItemDtoAdditionalDataContainer>(bad), engine::MsgPackError);
}

TEST_F(ItemDtoTest, GridGrowsToTheStoredSize) {
  LogCapture log;
  const ItemPtr stash = MakeStash(), copy = MakeStash();
  EXPECT_FALSE(ItemFactory::CreateDtoFrom(*stash).AdditionalData);
  GridOf(stash).Expand(0, 10);
  ItemDto dto = ItemFactory::CreateDtoFrom(*stash);
  // The DTO holds the growth and not the resulting size: 10 rows were added to the template's 20.
  // A direction that did not grow is left out.
  EXPECT_EQ(dto.AdditionalData->RetrieveInt("SimpleContainerComponent", "expandHeight"), 10);
  EXPECT_FALSE(dto.AdditionalData->TryGet("SimpleContainerComponent", "expandWidth"));
  // The second pass applies the same DTO again and must stay at 30, so the growth is counted from
  // the template's size and not from the current one. For the third, the stash has grown by 10 +
  // 5, and 20 + 15 gives 35.
  for (const int32_t height : {30, 30, 35}) {
    if (height == 35) {
      GridOf(stash).Expand(0, 5);
      dto = ItemFactory::CreateDtoFrom(*stash);
    }
    // Redirects the stash's state to the copy. This has to happen in each pass, because a DTO made
    // anew carries the stash's id again.
    dto.Id = copy->Id();
    ASSERT_TRUE(_manager.TryUpdate(dto));
    EXPECT_EQ(GridOf(copy).Width(), 10);
    EXPECT_EQ(GridOf(copy).Height(), height);
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.Text();

  // The pouch's template does not set AllowExpand. Its growth is still written to the DTO, but an
  // error is logged, whereas the stash above logged none.
  const ItemPtr pouch = MakePouch();
  GridOf(pouch).Expand(2, 0);
  EXPECT_EQ(ItemFactory::CreateDtoFrom(*pouch).AdditionalData->RetrieveInt("SimpleContainerComponent", "expandWidth"),
            2);
  EXPECT_EQ(log.Count(LogLevel::Error, "Container was expanded outside component"), 1) << log.Text();
}

TEST_F(ItemDtoTest, AnItemThatIsRefusedStaysWhereItWas) {
  LogCapture log;
  const ItemPtr stash = MakeStash(), pouch = MakePouch(), stones = MakeStones(3);
  ASSERT_TRUE(stash->Container()->AddItem(*pouch, {5, 5}));
  ASSERT_TRUE(pouch->Container()->AddItem(*stones));
  ItemDto dto = ItemFactory::CreateDtoFrom(*pouch);
  // The pouch is two cells wide, so from column 9 it would need column 10, and the stash ends at
  // column 9.
  dto.Position = {9, 0};  // the item would stick out of its container
  EXPECT_FALSE(_manager.TryUpdate(dto));
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't add item to parent"), 1) << log.Text();
  EXPECT_EQ(stash->Container()->GetItemPosition(*pouch), (Cell{5, 5}));

  // Rotated, the pouch is one cell wide and two high. It then covers {8, 0} and {8, 1}, and
  // finding it at {8, 1} proves that rotation and position were applied together.
  dto.Position = {8, 0};
  dto.AdditionalData.emplace().TryAdd("BaseComponent", "rotated", true);
  EXPECT_TRUE(_manager.TryUpdate(dto));
  EXPECT_EQ(stash->Container()->GetItemAt({8, 1}), pouch.get());
}

TEST_F(ItemDtoTest, ThingsMakeRoomOnClientsForWhatTheServerPutsThere) {
  IdProvider ids;
  // Made with false as its last argument, this manager lets an update push other items aside; the
  // fixture's own manager is not used here.
  SessionItemsManager client(_templates, ids, false);
  const auto make = [&](int number) { return client.Create(_templates.GetAllData()[number]->Id()); };
  const ItemPtr stash = make(0), pouch = make(1), stones = make(2);
  ASSERT_TRUE(stash->Container()->AddItem(*stones, {6, 5}));
  // The pouch has no parent yet, so the DTO gets its parent and place by hand. At {5, 5} it covers
  // {5, 5} and {6, 5}, where the stones are.
  ItemDto dto = ItemFactory::CreateDtoFrom(*pouch);
  dto.ParentId = stash->Id();
  dto.Position = {5, 5};
  EXPECT_TRUE(client.TryUpdate(dto)) << "the stones lie in the pouch's second cell";
  EXPECT_EQ(stash->Container()->GetItemPosition(*pouch), (Cell{5, 5}));
  // The stones must still be in the stash, but their new place is left open.
  EXPECT_TRUE(stash->Container()->ContainsItem(*stones));
}

TEST_F(ItemDtoTest, ContentsAreReplacedOnlyWhereTheyAreListed) {
  const ItemPtr stash = MakeStash(), pouch = MakePouch(), inside = MakeStones(2), beside = MakeStones(3);
  ASSERT_TRUE(stash->Container()->AddItem(*pouch));
  ASSERT_TRUE(stash->Container()->AddItem(*beside));
  ASSERT_TRUE(pouch->Container()->AddItem(*inside));
  const ItemsContainerDto topLevel = ItemsContainerFactory::CreateTopLevelOnlyDtoFrom(*stash->Container());
  ItemsContainerDto all = ItemsContainerFactory::CreateDtoFrom(*stash->Container());
  EXPECT_EQ(topLevel.Items->size(), 2u);
  // The full DTO lists a container's contents right after it: the pouch, the stones inside, then
  // the stones beside. The erase by index below relies on this order.
  EXPECT_EQ(all.Items->size(), 3u);

  // Returns the item counts of stash and pouch. Each call works on what the previous one left, so
  // the order of the expectations matters.
  auto apply = [&](const ItemsContainerDto& dto) {
    ItemsContainerFactory::ApplyChanges(_manager, *stash->Container(), dto);
    return std::pair(stash->Container()->ItemsCount(), pouch->Container()->ItemsCount());
  };
  // The pouch is listed but its contents are not, and it keeps its one item.
  EXPECT_EQ(apply(topLevel), std::pair(2, 1));
  // A missing list means no change, while the empty list in the last step clears the stash. Even
  // then the pouch keeps its stones.
  EXPECT_EQ(apply({stash->Id(), std::nullopt}), std::pair(2, 1));
  EXPECT_EQ(apply(all), std::pair(2, 1));
  all.Items->erase(all.Items->begin() + 2);  // the stones beside the pouch
  EXPECT_EQ(apply(all), std::pair(1, 1));
  EXPECT_EQ(apply({stash->Id(), std::vector<ItemDto>()}), std::pair(0, 1));
}

TEST_F(ItemDtoTest, RemovedItemsReturnWithTheirContents) {
  LogCapture log;
  const ItemPtr stash = MakeStash(), pouch = MakePouch(), stones = MakeStones(2);
  ASSERT_TRUE(stash->Container()->AddItem(*pouch));
  ASSERT_TRUE(pouch->Container()->AddItem(*stones));
  // Refused because the stash is still registered.
  EXPECT_FALSE(_manager.AddPreviouslyRemovedItem(*stash));
  _manager.Remove(stash->Id());
  for (const ItemPtr& item : {stash, pouch, stones}) EXPECT_FALSE(_manager.Has(item->Id()));
  // Remove takes the whole tree out of the manager but keeps the links between the items, so
  // adding the stash back can restore its contents too.
  EXPECT_EQ(stones->Parent(), pouch.get());
  EXPECT_TRUE(_manager.AddPreviouslyRemovedItem(*stash));
  for (const ItemPtr& item : {stash, pouch, stones}) EXPECT_EQ(_manager.Find(item->Id()), item.get());

  // Unlike Remove, Erase is final for the stash itself. The pouch from inside it can still be
  // added back.
  _manager.Erase(stash->Id());
  EXPECT_FALSE(_manager.AddPreviouslyRemovedItem(*stash));
  EXPECT_TRUE(_manager.AddPreviouslyRemovedItem(*pouch));
  // The first call names an unknown template, the second an id that the pouch has just taken
  // again. Both throw instead of returning null.
  EXPECT_THROW(_manager.Create(core::UniqueId::New()), engine::Error);
  EXPECT_THROW(_manager.Create(pouch->Id(), pouch->TemplateId()), engine::Error);
}

TEST_F(ItemDtoTest, ClonesKeepContentsAndQuantities) {
  const ItemPtr stash = MakeStash(), pouch = MakePouch(), stones = MakeStones(4);
  ASSERT_TRUE(stash->Container()->AddItem(*pouch, {3, 3}));
  ASSERT_TRUE(pouch->Container()->AddItem(*stones));
  const ItemPtr copy = ItemUtils::CloneItemRecursively(*stash, _manager);
  ASSERT_TRUE(copy);
  // With true, the contents of nested containers are included: first the copied pouch, then the
  // stones inside it.
  const std::vector<Item*> inside = copy->Container()->GetItems(true).ToList();
  ASSERT_EQ(inside.size(), 2u);
  // The original lies at {3, 3}, but the copy goes to the first free place, so a clone does not
  // keep positions.
  EXPECT_EQ(copy->Container()->GetItemPosition(*inside[0]), (Cell{0, 0}));
  EXPECT_EQ(ItemUtils::GetQuantity(*inside[1]), 4);
  EXPECT_EQ(_manager.Find(inside[1]->Id()), inside[1]);
}

TEST_F(ItemDtoTest, AppliesItemChangesOfTheMetaServer) {
  // An account with an inventory and no equipment. The container is only pointed to, so the stash
  // must outlive this object.
  struct Storage final : IAccountStorage {
    explicit Storage(IItemsContainer* container) : inventory(container) {}
    Equipment* GetEquipment() const override { return nullptr; }
    IItemsContainer* GetInventory() const override { return inventory; }
    IItemsContainer* inventory;
  };
  LogCapture log;
  const engine::Logger kLog = engine::Logger::Get("Caller");
  const ItemPtr stash = MakeStash(), used = MakeStones(1), moved = MakePouch();
  ASSERT_TRUE(stash->Container()->AddItem(*used));
  ASSERT_TRUE(stash->Container()->AddItem(*moved));
  ItemDto dto = ItemFactory::CreateDtoFrom(*moved);
  // The used stones were added first and hold {0, 0}. The pouch can move there only if they are
  // removed before the changes are applied.
  dto.Position = {0, 0};

  core::MetaEventManager events;
  Ids changed;
  int balances = 0;
  events.Subscribe<ContainerChangedEventArgs>([&](const auto& e) { changed.push_back(e.ContainerItemId); }, &log);
  events.Subscribe<core::AccountBalanceChangedEventArgs>([&](const auto&) { ++balances; }, &log);
  const Storage storage(stash->Container());
  auto modify = [&](const std::vector<ItemDto>& changes) {
    const bool isDone =
        ItemsContainerUtils::ModifyItemsInStorage(Ids{used->Id()}, changes, _manager, storage, &events, kLog);
    // Delivers the raised events, so the counters are up to date when modify returns.
    events.ProcessEvents();
    return isDone;
  };
  EXPECT_TRUE(modify({dto}));
  EXPECT_FALSE(_manager.Has(used->Id()));
  EXPECT_EQ(stash->Container()->GetItemAt({0, 0}), moved.get());
  // One removal and one move in the same container are reported as a single change.
  EXPECT_EQ(changed, Ids{stash->Id()});
  EXPECT_EQ(balances, 1);

  EXPECT_FALSE(modify({}));  // the item is gone already
  EXPECT_EQ(balances, 1);
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't remove used item from inventory or equipment"), 1) << log.Text();
}

TEST_F(ItemDtoTest, IdsThatAreTakenAreReplacedEverywhere) {
  struct Provider final : IIdProvider {
    // Hands out the ids in list order. at() throws if more are requested than the test prepared.
    core::UniqueId GetNextId() override { return next.at(index++); }
    Ids next;
    size_t index = 0;
  };
  // The returned pointer is dropped at once, yet the id stays taken because the manager holds the
  // item.
  const core::UniqueId taken = MakeStones(1)->Id(), other = core::UniqueId::New(), fresh = core::UniqueId::New();
  EquipmentDto equipment;
  equipment.Items = {{.Id = taken}, {.Id = other, .ParentId = taken}};
  equipment.SlotsInfo = {{.Index = 4, .ItemId = taken}};
  Provider provider;
  // The first candidate is already used within the DTO and the second is in the manager, so both
  // must be skipped before fresh is accepted.
  provider.next = {other, taken, fresh};
  ItemIdCollisionResolver(_manager, provider).ReassignIdsIfNecessary(equipment);
  EXPECT_EQ(EquipmentDtoUtils::GetItemIds(equipment), (Ids{fresh, other}));
  // Everything that pointed to the old id has to follow it, here the child's parent and the item
  // in slot 4.
  EXPECT_EQ(equipment.Items->at(1).ParentId, fresh);
  EXPECT_EQ(equipment.SlotsInfo->at(static_cast<size_t>(EquipmentDtoUtils::FindSlotInfoIndex(equipment, 4))).ItemId,
            fresh);

  CloneAndRemapId copies;
  const ItemWithContainerDto bag{{.Id = taken}, ItemsContainerDto{taken, {{{.Id = other, .ParentId = taken}}}}};
  const ItemWithContainerDto first = copies.Execute(bag), second = copies.Execute(bag);
  EXPECT_NE(first.Item.Id, taken);
  // An empty parent id stays empty instead of being mapped to a new one.
  EXPECT_TRUE(first.Item.ParentId.IsEmpty());
  EXPECT_EQ(first.Container->Items->at(0).ParentId, first.Item.Id);
  // One CloneAndRemapId remembers its mapping, so the same old id gives the same new id in both
  // copies.
  EXPECT_EQ(first.Container->Items->at(0).Id, second.Container->Items->at(0).Id);
}

}  // namespace items
