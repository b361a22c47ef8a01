/*
 * Checks the equipment of a character: typed slots with rules for locks, filters and visibility,
 * the container that stands for them, and the data transfer objects that carry them between
 * managers. A test usually builds settings, makes an Equipment from them, equips items by slot
 * index and then looks at slots, parents or transferred data. A slot index is the place in the
 * settings list, counted from 0, and is not the number of the slot's type. Simple tests make loose
 * items with MakeItem; those that create, find or erase items by id use the fixture, whose manager
 * knows three templates.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Error.h"
#include "engine/serial/Json.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "items/Register.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/OriginComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/equipment/SessionAccountItemsProvider.h"
#include "items/model/MetaItemsManager.h"
#include "items/model/StatusesComponent.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using enum EquipmentSlotType;

// Reads slots with all their rules, in the form of design data.
EquipmentSettingsData ReadSettings(const std::string& slots) {
  // The slot type has to be registered before the text is read. It is done here because tests
  // without the fixture call this function too, and nothing else registers the type for them.
  engine::TypeRegistry::Shared().Add<ItemSlot>();
  // The marks such as @ItemSlot are not valid JSON, so WithTypeIds has to replace them before the
  // parser sees the text.
  return engine::FromJson<EquipmentSettingsData>(engine::WithTypeIds("{\"ItemSlots\": [" + slots + "]}"),
                                                 engine::JsonOptions::Design());
}

EquipmentSettingsData MakeSettings(std::initializer_list<EquipmentSlotType> types) {
  EquipmentSettingsData settings;
  // The slots get a type and no filter, and their indices follow the order of the arguments.
  for (const EquipmentSlotType type : types) settings.ItemSlots.emplace_back(static_cast<int32_t>(type));
  return settings;
}

ItemPtr MakeModifier(EquipmentSlotType type, EquipmentSlotLockState state) {
  return MakeItem({}, EquipmentSlotModifierComponent({.SlotsLockState = {{type, state}}}));
}

ItemPtr MakeArmor() {
  return MakeItem({}, ArmorComponent());
}

// Tests of equipments whose items come from templates and are known to a manager.
class EquipmentItemsTest : public testing::Test {
 protected:
  // Runs once before the first test of the fixture, because the registry is shared by the whole
  // process. The types must be known before SetUp loads the templates.
  static void SetUpTestSuite() { RegisterTypes(engine::TypeRegistry::Shared()); }
  void SetUp() override {
    // The repository needs its serializer before Load can read anything.
    _templates.InitializeFrom(
        core::JsonAbstractionSerializer(_typeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    // The order of the templates matters, since the functions below pick them by index: 0 is a
    // plain item, 1 a container of 2x2, 2 a firearm with two module slots of which only the first
    // must be filled.
    ASSERT_TRUE(_templates.Load(engine::WithTypeIds(R"([
      {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent}]},
      {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [{"$type": @BaseComponent},
        {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]},
      {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000003", "_components": [{"$type": @BaseComponent},
        {"$type": @FirearmComponent, "_data": {"ModificationSlots": [{"Type": 1, "IsRequiredToEquip": true},
                                                                     {"Type": 2}]}}]}])")));
  }
  ItemPtr MakeStone() { return _manager.Create(_templates.GetAllData()[0]->Id()); }
  ItemPtr MakeBackpack() { return _manager.Create(_templates.GetAllData()[1]->Id()); }
  ItemPtr MakeRifle() { return _manager.Create(_templates.GetAllData()[2]->Id()); }

  core::TypeResolver _typeResolver;
  ItemTemplatesRepository _templates;
  // Declared after the templates because it is built from them and must be destroyed before them.
  // It is constructed while they are still empty; SetUp loads them afterwards.
  MetaItemsManager _manager{_templates};
};

// Keeps the order, so comparing ids also checks that a parent comes before its contents.
std::vector<core::UniqueId> IdsOf(const std::vector<ItemDto>& items) {
  std::vector<core::UniqueId> ids;
  for (const ItemDto& item : items) ids.push_back(item.Id);
  return ids;
}

}  // namespace

TEST(EquipmentSettingsRepository, UnknownCharactersGetDefaultSettings) {
  LogCapture log;
  core::TypeResolver typeResolver;
  EquipmentSettingsRepository repository;
  repository.InitializeFrom(
      core::JsonAbstractionSerializer(typeResolver, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(repository.Load("[]"));
  // An unknown id is not fatal: it is logged, and the caller gets the default settings object
  // itself, as the comparison of addresses shows.
  const EquipmentSettingsData& settings = repository.FindSettingsOrGetDefault(core::UniqueId::New());
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't find equipment settings (Id="), 1);
  EXPECT_EQ(&settings, &repository.GetDefaultSettings());
  ASSERT_EQ(settings.ItemSlots.size(), 29u);
  const Equipment equipment(core::UniqueId::New(), settings);
  // The default settings hold the types 1 to 29 in order, so the slot at index 0 has type 1 and
  // the one at index 28 has type 29.
  for (int32_t slot = 0; slot < 29; ++slot) {
    EXPECT_EQ(equipment.GetSlotType(slot), EquipmentSlotType(slot + 1));
    EXPECT_TRUE(equipment.IsSlotPickable(slot, ItemSlotAccess::ForOthers));
  }
  const EquipmentSettingsData empty;
  // An equipment without slots is refused by the constructor.
  EXPECT_THROW(Equipment(core::UniqueId::New(), empty), engine::Error);
}

TEST(Equipment, ALockWinsOverAnUnlock) {
  const EquipmentSettingsData settings =
      ReadSettings(R"({"$type": @ItemSlot, "_type": 1}, {"$type": @ItemSlot, "_type": 2},
                      {"$type": @ItemSlot, "_type": 3, "_muteModifiers": true},
                      {"$type": @ItemSlot, "_type": 5, "_defaultLocked": true, "_pickable": 3})");
  // The lock and the unlock trade the slots 0 and 1 between the two rounds, so the result can't
  // depend on which slot is read first. The slot they act on is the backpack slot at index 3,
  // locked by default.
  for (const bool lockFirst : {true, false}) {
    Equipment equipment(core::UniqueId::New(), settings);
    const ItemPtr lock = MakeModifier(Backpack, EquipmentSlotLockState::Locked);
    const ItemPtr unlock = MakeModifier(Backpack, EquipmentSlotLockState::Unlocked);
    EXPECT_FALSE(equipment.IsSlotAvailable(3));
    ASSERT_TRUE(equipment.EquipItem(*unlock, lockFirst ? 1 : 0));
    EXPECT_TRUE(equipment.IsSlotPickable(3, ItemSlotAccess::ForOwner));
    ASSERT_TRUE(equipment.EquipItem(*lock, 2));
    EXPECT_TRUE(equipment.IsSlotAvailable(3)) << "a slot that mutes modifiers ignores those of its item";
    // Equipping an item that already lies in another slot moves it. Out of the muting slot 2, the
    // lock takes effect and beats the unlock.
    ASSERT_TRUE(equipment.EquipItem(*lock, lockFirst ? 0 : 1));
    EXPECT_FALSE(equipment.IsSlotAvailable(3));
    EXPECT_FALSE(equipment.EquipItem(*MakeItem(1, 1), 3));
    EXPECT_TRUE(equipment.IsSlotPickable(3, ItemSlotAccess::ForOwner)) << "an item that was there can be taken out";
    ASSERT_TRUE(equipment.RemoveItem(*lock));
    // The unlock works again once the lock is gone, so the state of a slot follows from the items
    // worn now and not from the last change.
    EXPECT_TRUE(equipment.IsSlotAvailable(3));
  }
}

TEST(Equipment, TellsOfEachChange) {
  LogCapture log;
  const EquipmentSettingsData settings = MakeSettings({PrimaryWeapon, SecondaryWeapon});
  Equipment equipment(core::UniqueId::New(), settings);
  int changes = 0;
  const auto subscription = equipment.EquipmentChanged().Subscribe([&](Equipment& changed) {
    ++changes;
    // The version is raised before subscribers are told, so the first call already sees version 1.
    EXPECT_EQ(changed.Version(), changes);
  });
  const ItemPtr item = MakeItem(1, 1);
  EXPECT_TRUE(equipment.EquipItem(*item, 0));
  // Equipping an item into the slot it is in succeeds without counting as a change.
  EXPECT_TRUE(equipment.EquipItem(*item, 0));
  EXPECT_EQ(changes, 1);
  // Clearing an empty slot returns null but still raises the version and tells subscribers.
  // RemoveItem for an item that isn't equipped does neither, which makes three changes in all:
  // equip, empty removal, removal.
  EXPECT_EQ(equipment.RemoveItemFromSlot(1), nullptr);
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(equipment.RemoveItemFromSlot(0), item);
  EXPECT_FALSE(equipment.RemoveItem(*item));
  EXPECT_EQ(changes, 3);

  // Reading a slot out of range throws, while asking whether an item can be added there logs an
  // error and answers false.
  EXPECT_THROW(equipment.GetItemFromSlot(2), engine::Error);
  EXPECT_THROW(equipment.GetItemFromSlot(-1), engine::Error);
  EXPECT_FALSE(equipment.CanAddItem(*item, 2, true));
  EXPECT_EQ(log.Count(LogLevel::Error, "Equipment slot index out of array bounds (SlotIndex=2;SlotsCount=2)"), 1);
}

TEST(Equipment, SwapsItemsOfTwoSlots) {
  EquipmentSettingsData settings = MakeSettings({PrimaryWeapon, SecondaryWeapon});
  settings.ItemSlots.emplace_back(3, std::make_shared<MassFilter>(1.0f));
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr light = MakeItem({.Mass = 1}), heavy = MakeItem({.Mass = 5}), other = MakeItem(1, 1);
  ASSERT_TRUE(equipment.EquipItem(*heavy, 0) && equipment.EquipItem(*light, 1));
  // The light item comes from slot 1, so the heavy one can take its place there. The exchange
  // needs that free slot: an item from outside leaves the heavy one nowhere to go.
  EXPECT_TRUE(equipment.EquipItem(*light, 0));
  EXPECT_EQ(equipment.GetItemFromSlot(1), heavy.get());
  EXPECT_FALSE(equipment.EquipItem(*other, 0)) << "the item in the slot has no other place to go";
  // The light item goes to slot 2, which takes only mass 1, and the heavy one to the emptied slot
  // 0. An exchange would now put mass 5 into slot 2, so both must stay where they are.
  ASSERT_TRUE(equipment.EquipItem(*light, 2) && equipment.EquipItem(*heavy, 0));
  EXPECT_FALSE(equipment.EquipItem(*light, 0)) << "the light item's slot doesn't take the heavy item";
  EXPECT_EQ(equipment.GetItemFromSlot(0), heavy.get());
  EXPECT_EQ(equipment.GetItemFromSlot(2), light.get());
}

TEST(Equipment, WearsOneArmor) {
  const EquipmentSettingsData settings = MakeSettings({AssaultVest, Armor, Helmet});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr plate = MakeArmor(), armoredVest = MakeArmor(), vest = MakeBag(1, 1);
  // Set first so that the vest is judged by the armor rule alone; an uninspected container is
  // refused for its own reason, as the end of the test shows.
  vest->Container()->SetInspected(true);
  ASSERT_TRUE(equipment.EquipItem(*plate, 1));
  // With armor in the armor slot, the vest slot takes no second armor. The helmet slot doesn't
  // take part in this rule, and a vest without armor may still be worn.
  EXPECT_FALSE(equipment.CanEquipItem(*armoredVest, 0));
  EXPECT_TRUE(equipment.CanEquipItem(*armoredVest, 2));
  EXPECT_TRUE(equipment.CanEquipItem(*vest, 0));
  vest->Container()->SetInspected(false);
  EXPECT_FALSE(equipment.CanEquipItem(*vest, 0)) << "a vest with unknown contents can't be put on";
}

TEST(Equipment, FindsAPlaceForAnItem) {
  EquipmentSettingsData settings = MakeSettings({PrimaryWeapon, Backpack, Helmet});
  settings.ItemDefaultSlots = {{.ItemsFilter = std::make_shared<MassFilter>(1.0f), .SlotTypeOrder = {Helmet}}};
  settings.WeaponReloadSlotTypeOrder = {Backpack};
  Equipment equipment(core::UniqueId::New(), settings);
  const auto order = equipment.GetSlotsOrderForWeaponReload();
  // Slots of the types named in the order come first, here the backpack at index 1, and the others
  // follow in the order of the settings.
  EXPECT_EQ(std::vector(order.begin(), order.end()), (std::vector{1, 0, 2}));

  const ItemPtr helmet = MakeItem({.Mass = 1}), second = MakeItem({.Mass = 1}), third = MakeItem({.Mass = 1});
  ASSERT_TRUE(equipment.TryAddItem(*helmet, true));
  // Slot 0 is free too and comes earlier, but the default order for mass 1 names the helmet slot.
  EXPECT_EQ(equipment.GetSlotIndexForItem(helmet->Id()), 2);

  const ItemPtr backpack = MakeItem({}, SimpleContainerComponent({.Size = {1, 1}}), ConditionComponent());
  ASSERT_TRUE(equipment.EquipItem(*backpack, 1));
  backpack->GetComponent<ConditionComponent>()->SetValue(0);
  // With false, free slots are passed over and only containers worn in slots count: slot 0 is
  // empty here, and still the answer is -1 or the backpack's slot 1.
  EXPECT_EQ(equipment.FindAvailableSlotIndexForItem(*second, false), -1) << "a broken backpack takes no items";
  backpack->GetComponent<ConditionComponent>()->SetValue(1);
  EXPECT_EQ(equipment.FindAvailableSlotIndexForItem(*second, false), 1);
  ASSERT_TRUE(equipment.TryAddItem(*second, true)) << "a free slot is preferred to a place in the backpack";
  EXPECT_EQ(equipment.GetSlotIndexForItem(second->Id()), 0);
  const int32_t version = equipment.Version();
  // The three slots are full by now, so the item lands in the single cell of the backpack. That
  // changes the backpack and not the slots, so the version stays. FindItem looks into containers,
  // while IsEquipped is true only for items directly in a slot.
  ASSERT_TRUE(equipment.TryAddItem(*third, true));
  EXPECT_EQ(third->Parent(), backpack.get());
  EXPECT_EQ(equipment.Version(), version);
  EXPECT_EQ(equipment.FindItem(third->Id()), third.get());
  EXPECT_FALSE(equipment.IsEquipped(*third));
  EXPECT_FALSE(equipment.EquipItem(*third, 0)) << "an item in a container can't be equipped";
}

TEST(EquipmentContainerAdapter, AnswersForTheEquipmentButPlacesNothing) {
  EquipmentSettingsData settings = MakeSettings({Backpack, BodyPartHead, Helmet});
  settings.BodyPartSlots = {BodyPartHead};
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr character = EquipmentUtils::CreateEquipmentItem(equipment);
  // Gives the item a container that shows the slots of the equipment. It has to come before the
  // container is used below.
  EquipmentUtils::InitializeEquipmentItemsContainer(*character, equipment);
  IItemsContainer& container = *character->Container();
  const ItemPtr backpack = MakeBag(2, 2), head = MakeItem(1, 1), stone = MakeItem(1, 1), helmet = MakeItem(1, 1);
  ASSERT_TRUE(equipment.EquipItem(*backpack, 0) && equipment.EquipItem(*head, 1) &&
              backpack->Container()->AddItem(*stone));

  // The answer true doesn't mean that the helmet was equipped: its slot is still empty afterwards.
  // With a cell given, the answer is false. Items have to be placed through the equipment itself.
  EXPECT_TRUE(container.AddItem(*helmet));
  EXPECT_FALSE(container.AddItem(*helmet, Cell{0, 2}));
  EXPECT_FALSE(container.AddItemCheck(*helmet));
  EXPECT_EQ(equipment.GetItemFromSlot(Helmet), nullptr);

  // Counts contents as well: backpack, head and the stone in the backpack make 3.
  EXPECT_EQ(container.ItemsCount(), 3);
  // Here the slot index is the y of the cell, unlike in SlotItemsContainer, where it is the x.
  EXPECT_EQ(container.GetItemPosition(*head), (Cell{0, 1}));
  // The stone is found inside the backpack even though the search is asked not to go deeper.
  EXPECT_EQ(container.FindItem(stone->Id(), false), stone.get());
  EXPECT_EQ(container.GetItems(true).ToList(), (std::vector<Item*>{backpack.get(), stone.get(), head.get()}));
  EXPECT_TRUE(container.CanRemoveItem(*backpack));
  EXPECT_TRUE(container.CanRemoveItem(*stone));
  // A body part is reported as not removable, yet RemoveItem below does take it out, so callers
  // have to ask first. For the stone it is the other way round: it may be removed, but RemoveItem
  // only takes items from the slots and returns null.
  EXPECT_FALSE(container.CanRemoveItem(*head));
  container.SetInspected(true);
  // Marking the equipment's container as inspected passes the mark on to containers worn in the
  // slots.
  EXPECT_TRUE(backpack->Container()->IsInspected());
  EXPECT_EQ(container.RemoveItem(*head), head);
  EXPECT_EQ(container.RemoveItem(*stone), nullptr);
}

TEST_F(EquipmentItemsTest, OtherPlayersDontGetTheContentsOfBags) {
  const EquipmentSettingsData settings = ReadSettings(
      R"({"$type": @ItemSlot, "_type": 1, "_sendable": 3}, {"$type": @ItemSlot, "_type": 2},
         {"$type": @ItemSlot, "_type": 3}, {"$type": @ItemSlot, "_type": 4},
         {"$type": @ItemSlot, "_type": 13, "_sendable": 1}, {"$type": @ItemSlot, "_type": 5, "_sendable": 3})");
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr rifle = MakeRifle(), magazine = MakeStone(), backpack = MakeBackpack();
  const ItemPtr stash = MakeBackpack(), first = MakeStone(), second = MakeStone();
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine) && backpack->Container()->AddItem(*first) &&
              backpack->Container()->AddItem(*second));
  ASSERT_TRUE(equipment.EquipItem(*rifle, 0) && equipment.EquipItem(*backpack, 5));

  using Ids = std::vector<core::UniqueId>;
  const EquipmentDto full = EquipmentFactory::CreateDtoFrom(equipment);
  // Items are listed slot by slot, each followed by its contents. The slot list has entries only
  // for filled slots, so its second entry is slot 5, and the index must be read from the entry.
  EXPECT_EQ(IdsOf(*full.Items), (Ids{rifle->Id(), magazine->Id(), backpack->Id(), first->Id(), second->Id()}));
  ASSERT_EQ(full.SlotsInfo->size(), 2u);
  EXPECT_EQ((*full.SlotsInfo)[1].Index, 5);
  EXPECT_EQ((*full.SlotsInfo)[1].ItemId, backpack->Id());

  ASSERT_TRUE(equipment.EquipItem(*stash, 4));
  const EquipmentDto visible = EquipmentFactory::CreateSlotsOnlyDataDtoFrom(equipment, ItemSlotAccess::ForOthers);
  // The slot of the stash has the value 1 for sending and is left out for others; the two slots
  // with the value 3 are kept. Parts of a weapon can be seen and go along, while the backpack
  // arrives without its contents.
  EXPECT_EQ(IdsOf(*visible.Items), (Ids{rifle->Id(), magazine->Id(), backpack->Id()}));

  // A second manager doesn't know the ids yet, so the items are made anew from the data instead of
  // being found. The same templates are needed to build them.
  MetaItemsManager elsewhere(_templates);
  const auto copy = EquipmentFactory::CreateEquipment(elsewhere, settings, full);
  EXPECT_EQ(IdsOf(*EquipmentFactory::CreateDtoFrom(*copy).Items), IdsOf(*full.Items));
}

TEST_F(EquipmentItemsTest, AppliesPartialUpdates) {
  const EquipmentSettingsData settings = MakeSettings({PrimaryWeapon, SecondaryWeapon, Backpack, Helmet});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr rifle = MakeRifle(), magazine = MakeStone(), sight = MakeStone(), pistol = MakeRifle();
  const ItemPtr backpack = MakeBackpack(), hidden = MakeStone(), helmet = MakeStone();
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine) && rifle->Container()->AddItem(*sight) &&
              backpack->Container()->AddItem(*hidden));
  ASSERT_TRUE(equipment.EquipItem(*rifle, 0) && equipment.EquipItem(*pistol, 1) && equipment.EquipItem(*backpack, 2) &&
              equipment.EquipItem(*helmet, 3));

  // On the server, the weapons have changed places, and sight and helmet are gone.
  EquipmentDto changes = EquipmentFactory::CreateSlotsOnlyDataDtoFrom(equipment, ItemSlotAccess::ForOthers);
  std::erase_if(*changes.Items, [&](const ItemDto& item) { return item.Id == sight->Id() || item.Id == helmet->Id(); });
  // The first two entries exchange the weapons, and slot 3 has no entry, which empties it.
  changes.SlotsInfo = {{0, pistol->Id()}, {1, rifle->Id()}, {2, backpack->Id()}};
  EquipmentFactory::ApplyChanges(_manager, equipment, changes);
  // The items are matched by id and moved, so the slots hold the same objects as before.
  EXPECT_EQ(equipment.GetItemFromSlot(0), pistol.get());
  EXPECT_EQ(equipment.GetItemFromSlot(1), rifle.get());
  EXPECT_EQ(rifle->Container()->GetItems(true).ToList(), std::vector<Item*>{magazine.get()});
  // Both the sight and this item are missing from the data, with different results. A weapon's
  // parts are sent in full, so a missing part is removed; a bag's contents are not sent, so their
  // absence tells nothing and they stay.
  EXPECT_EQ(hidden->Parent(), backpack.get());
  EXPECT_EQ(equipment.GetItemFromSlot(3), nullptr);
}

TEST_F(EquipmentItemsTest, KeepsItemsInSlotsThatLaterItemsUnlock) {
  const EquipmentSettingsData settings =
      ReadSettings(R"({"$type": @ItemSlot, "_type": 15, "_defaultLocked": true}, {"$type": @ItemSlot, "_type": 7})");
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr kit = MakeStone(), rig = MakeStone();
  // The entry for the kit comes first, when its slot is still locked; only the rig in the next
  // entry unlocks it. The data has no items, just ids, so both are found in the manager. Placing
  // items strictly in order under the lock rule would lose the kit.
  const EquipmentDto dto{equipment.Id(), {}, {{{0, kit->Id()}, {1, rig->Id()}}}, {}};
  rig->AddComponent(std::make_unique<EquipmentSlotModifierComponent>(
      EquipmentSlotModifierComponentData{{{RepairKitSlot, EquipmentSlotLockState::Unlocked}}}));
  EquipmentFactory::ApplyChanges(_manager, equipment, dto);
  EXPECT_EQ(equipment.GetItemFromSlot(0), kit.get());
  EXPECT_EQ(EquipmentFactory::CreateEquipment(_manager, settings, dto)->GetItemFromSlot(0), kit.get());

  const EquipmentDto withoutRig{equipment.Id(), {}, {{{0, kit->Id()}}}, {}};
  const auto copy = EquipmentFactory::CreateEquipment(_manager, settings, withoutRig);
  EXPECT_EQ(copy->GetItemFromSlot(0), kit.get()) << "the kit must stay when the rig that unlocks its slot is gone";
  // The slot stays locked although it holds the kit: an item restored from data may lie in a slot
  // that would refuse a new one.
  EXPECT_FALSE(copy->IsSlotAvailable(0));
}

// An item that holds its own equipment would make every walk through the items endless.
TEST_F(EquipmentItemsTest, NeverLiesInsideItself) {
  const EquipmentSettingsData settings = MakeSettings({Backpack, Helmet});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr character = MakeStone(), backpack = MakeBackpack();
  EquipmentUtils::InitializeEquipmentItemsContainer(*character, equipment);
  // The second entry would put the character into the equipment it holds. Only that entry may be
  // dropped; the backpack in the first one must still be placed.
  const EquipmentDto dto{equipment.Id(), {}, {{{0, backpack->Id()}, {1, character->Id()}}}, {}};
  EquipmentFactory::ApplyChanges(_manager, equipment, dto);
  EXPECT_EQ(equipment.GetItemFromSlot(0), backpack.get());
  EXPECT_FALSE(equipment.GetItemFromSlot(1));
  EXPECT_FALSE(EquipmentFactory::CreateEquipment(_manager, settings, dto)->GetItemFromSlot(1));

  ItemDto inBackpack = ItemFactory::CreateDtoFrom(*character);
  // The same loop with one more step: the character holds the equipment, the equipment holds the
  // backpack, and the backpack would hold the character. The update is refused as a whole and
  // leaves the character without a parent.
  inBackpack.ParentId = backpack->Id();
  EXPECT_FALSE(_manager.TryUpdate(inBackpack));
  EXPECT_FALSE(character->HasParent());

  // The loop from the other side: the backpack already lies in this equipment, so it must not
  // become the item that holds it.
  EquipmentUtils::InitializeEquipmentItemsContainer(*backpack, equipment);
  EXPECT_FALSE(backpack->HasComponent<EquipmentContainerProvider>());
}

TEST_F(EquipmentItemsTest, WeaponsNeedSomeOfTheirParts) {
  const ItemPtr rifle = MakeRifle(), magazine = MakeStone(), sight = MakeStone(), backpack = MakeBackpack();
  ASSERT_TRUE(backpack->Container()->AddItem(*rifle));
  // The check walks through contents, so a rifle without its required part is found inside the
  // backpack.
  EXPECT_FALSE(EquipmentUtils::IsRequiredPartsEquipped(*backpack));
  // The order matters: the first item added goes to the required slot and the second to the
  // optional one.
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine) && rifle->Container()->AddItem(*sight));
  EXPECT_TRUE(EquipmentUtils::IsRequiredPartsEquipped(*backpack));
  EXPECT_TRUE(EquipmentUtils::IsEquippedItemRequired(*rifle, *magazine));
  // The first argument may be an outer container of the weapon. An item that doesn't contain the
  // part at all gives false.
  EXPECT_TRUE(EquipmentUtils::IsEquippedItemRequired(*backpack, *magazine));
  EXPECT_FALSE(EquipmentUtils::IsEquippedItemRequired(*rifle, *sight));
  EXPECT_FALSE(EquipmentUtils::IsEquippedItemRequired(*sight, *magazine));
}

TEST_F(EquipmentItemsTest, GrowsMissingPartsOfTheBody) {
  EquipmentSettingsData settings = MakeSettings({BodyPartHead, BodyPartTorso});
  // Names a body part that has no slot in these settings, so that the missing slot is tested
  // together with a missing item.
  settings.BodyPartSlots = {BodyPartHead, BodyPartArms, BodyPartTorso};
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr head = MakeStone();
  ASSERT_TRUE(equipment.EquipItem(*head, 0));
  // The first id belongs to no template, which does no harm because the head is there and needs
  // none. The torso takes the entry at index 1 although it is third among the body parts: the arms
  // have no slot and use up no entry.
  const std::vector<core::UniqueId> templates = {core::UniqueId::New(), _templates.GetAllData()[1]->Id(),
                                                 _templates.GetAllData()[0]->Id()};
  const auto restored = EquipmentUtils::RestoreMissingBodyParts(_manager, equipment, templates);
  ASSERT_EQ(restored.size(), 1u);
  EXPECT_EQ(equipment.GetItemFromSlot(BodyPartTorso), _manager.Find(restored[0]));
  EXPECT_EQ(equipment.GetItemFromSlot(BodyPartTorso)->TemplateId(), templates[1]);
}

TEST_F(EquipmentItemsTest, RestoresBoughtItemsToTheirOriginalTemplate) {
  const EquipmentSettingsData settings = MakeSettings({Backpack, Helmet});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr backpack = MakeBackpack(), bought = MakeStone(), found = MakeStone();
  // Marks an item as bought and names the template it came from, which may differ from the one it
  // has now.
  const auto buy = [&](const ItemPtr& item, size_t originTemplate) {
    auto tracking = std::make_unique<TrackingComponent>(TrackingType::InAppPurchase, core::UniqueId::New());
    tracking->SetOriginItemTemplateId(_templates.GetAllData()[originTemplate]->Id());
    item->AddComponent(std::move(tracking));
  };
  // The backpack's origin is its own template and the stone's is the rifle. The third item gets no
  // mark and so must survive as the same object.
  buy(backpack, 1);
  buy(bought, 2);
  ASSERT_TRUE(backpack->Container()->AddItem(*bought) && backpack->Container()->AddItem(*found) &&
              equipment.EquipItem(*backpack, 0));
  EquipmentUtils::TryToReplaceCraftedItemsToOrigin(false, equipment, _manager);
  // With false as the first argument, nothing is replaced.
  EXPECT_EQ(equipment.GetItemFromSlot(0), backpack.get());

  EquipmentUtils::TryToReplaceCraftedItemsToOrigin(true, equipment, _manager);
  Item* replaced = equipment.GetItemFromSlot(0);
  // The test still holds the old backpack, so a new item can't have got its address and the
  // comparison of pointers is reliable.
  ASSERT_TRUE(replaced && replaced != backpack.get());
  EXPECT_EQ(found->Parent(), replaced) << "the backpack's contents must move to its replacement";
  // The replacement holds the unmarked stone, moved over, and the rifle that took the place of the
  // bought stone. The old backpack is also gone from the manager.
  EXPECT_EQ(replaced->Container()->ItemsCount(), 2);
  EXPECT_FALSE(replaced->Container()->ContainsItem(*bought));
  EXPECT_NE(EquipmentUtils::FindItemWithTemplateId(equipment, _templates.GetAllData()[2]->Id()), nullptr);
  EXPECT_FALSE(_manager.Has(backpack->Id()));

  const ItemPtr box = MakeBackpack();
  // The origin is the plain template, which has no container, while the box holds a stone.
  // Replacing it would lose the stone.
  buy(box, 0);
  ASSERT_TRUE(equipment.EquipItem(*box, 1) && box->Container()->AddItem(*MakeStone()));
  EquipmentUtils::TryToReplaceCraftedItemsToOrigin(true, equipment, _manager);
  EXPECT_EQ(equipment.GetItemFromSlot(1), box.get()) << "the original item has no room for the contents of the box";
}

TEST_F(EquipmentItemsTest, ASpecialStashReplacesTheUsualOne) {
  const EquipmentSettingsData settings = MakeSettings({SafeStash});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr inventory = MakeBackpack(), special = MakeBackpack(), usual = MakeBackpack();
  ASSERT_TRUE(inventory->Container()->AddItem(*special));
  EquipmentUtils::TryToReplaceDefaultSafeStash(equipment, special.get());
  EXPECT_EQ(special->Parent(), inventory.get()) << "without a usual stash there is no item to replace";
  ASSERT_TRUE(equipment.EquipItem(*usual, 0));
  // The special stash is taken out of the inventory that holds it as part of the replacement, so
  // the caller doesn't have to remove it first.
  EquipmentUtils::TryToReplaceDefaultSafeStash(equipment, special.get());
  EXPECT_EQ(equipment.GetItemFromSlot(0), special.get());
  EXPECT_EQ(inventory->Container()->ItemsCount(), 0);
}

TEST_F(EquipmentItemsTest, ErasingEquipmentErasesItsContents) {
  LogCapture log;
  const EquipmentSettingsData settings = MakeSettings({Backpack});
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr backpack = MakeBackpack(), stone = MakeStone();
  ASSERT_TRUE(backpack->Container()->AddItem(*stone) && equipment.EquipItem(*backpack, 0));
  EquipmentUtils::Erase(equipment, _manager);
  EXPECT_FALSE(_manager.Has(stone->Id()));
  // The id must be free again after erasing, or creating an item with it would fail. The count of
  // errors shows that erasing the nested stone together with its backpack raised no complaint.
  EXPECT_TRUE(_manager.Create(stone->Id(), stone->TemplateId()));
  EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.Text();
}

// Settings may have two slots of the same type.
TEST(EquipmentUtils, CountsEverySlotOfAType) {
  const EquipmentSettingsData settings = ReadSettings(
      R"({"$type": @ItemSlot, "_type": 5}, {"$type": @ItemSlot, "_type": 5},
         {"$type": @ItemSlot, "_type": 21, "_weightless": true})");
  Equipment equipment(core::UniqueId::New(), settings);
  const ItemPtr light = MakeItem({.Mass = 1}), heavy = MakeItem({.Mass = 5}), hidden = MakeItem({.Mass = 9});
  ASSERT_TRUE(equipment.EquipItem(*light, 0) && equipment.EquipItem(*heavy, 1) && equipment.EquipItem(*hidden, 2));
  // 1 + 5 = 6: both slots of type 5 count, and the 9 in the weightless slot doesn't. Taking just
  // the first slot of a type would give 1.
  EXPECT_EQ(EquipmentUtils::CalculateOverallWeight(equipment), 6);
  // The status is put on the item in the second of the two equal slots, the one that a search by
  // type could miss.
  heavy->GetComponent<StatusesComponent>()->AddStatuses(ItemStatusId::Mint);
  EquipmentUtils::SetNonMint(equipment);
  EXPECT_EQ(heavy->GetComponent<StatusesComponent>()->SelfStatuses(), ItemStatusId::None);
}

TEST(SessionAccountItemsProvider, FindsUsedItemsOnRequest) {
  LogCapture log;
  const EquipmentSettingsData settings = MakeSettings({Backpack});
  Equipment equipment(core::UniqueId::New(), settings);
  ItemsUsedCache used;
  const ItemPtr bandage = MakeItem(1, 1);
  // The item is in the cache of used items only, so it can't be found through the equipment.
  used.AddItem(*bandage);
  const SessionAccountItemsProvider provider(IItemStatusProvider::Null(), &equipment, &used);
  // The second argument decides whether used items are searched. Finding nothing is a normal
  // answer and logs no error.
  EXPECT_EQ(provider.FindItem(bandage->Id(), false, true), nullptr);
  EXPECT_EQ(provider.FindItem(bandage->Id(), true, true), bandage.get());
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
  // The null provider can be asked without a check for null, but it reports the access as an
  // error.
  EXPECT_EQ(IAccountItemsProvider::Null().Equipment(), nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Trying access equipment from NullAccountItemProvide"), 1);
}

}  // namespace items
