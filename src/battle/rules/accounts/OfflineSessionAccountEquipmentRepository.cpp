/*
 * Builds equipments for accounts from a JSON file that is read once, in the constructor. Each
 * request picks the account's entry or a fallback, creates an empty equipment with the settings of
 * the player's character, and fills it slot by slot. Items are made recursively, with modules,
 * cartridges and contents. A DTO of the result is kept as the state before the session. The config
 * variable has to be registered before the first repository is constructed, since the constructor
 * takes the file name from it.
 */
#include "battle/rules/accounts/OfflineSessionAccountEquipmentRepository.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "core/prefs/PackagedFiles.h"
#include "core/random/RandomUtils.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentUtils.h"

namespace battle {

using core::UniqueId;
using items::Item;
using items::ItemPtr;
using ItemInfo = AccountEquipmentDataList::ItemInfo;

namespace {

const engine::Logger kLog = engine::Logger::Get("OfflineSessionAccountEquipmentRepository");

// Null until RegisterConfigVars has run; shared by all repositories in the process.
core::ConfigVar* _equipmentDataFile;

// Entries in the data file under these two ids serve as fallbacks. This one is for accounts that
// have no entry of their own, the next for such accounts in a demonstration.
const UniqueId kDefaultAccountId = *UniqueId::Parse("ffffffff-ffff-ffff-ffff-ffffffffffff");
const UniqueId kDefaultDemoAccountId = *UniqueId::Parse("dddddddd-dddd-dddd-dddd-dddddddddddd");

}  // namespace

void Describe(engine::TypeBuilder<ItemInfo::Type>& t) {
  t.Value("FixedId", ItemInfo::Type::FixedId);
  t.Value("RandomInCategory", ItemInfo::Type::RandomInCategory);
}

AccountEquipmentDataList::ItemInfo::ItemInfo() = default;

// NestedItems makes this description recursive: an item can list items that list further items, to
// whatever depth the data has.
void AccountEquipmentDataList::ItemInfo::Describe(engine::TypeBuilder<ItemInfo>& t) {
  t.Field("ItemType", &ItemInfo::ItemType);
  t.Field("TemplateId", &ItemInfo::TemplateId);
  t.Field("Quantity", &ItemInfo::Quantity);
  t.Field("CategoryId", &ItemInfo::CategoryId);
  t.Field("CartridgeDataId", &ItemInfo::CartridgeDataId);
  t.Field("NestedItems", &ItemInfo::NestedItems);
}

void AccountEquipmentDataList::EquipmentInfo::Describe(engine::TypeBuilder<EquipmentInfo>& t) {
  t.Field("SlotType", &EquipmentInfo::SlotType);
  // The item is optional, so a slot can be present in the data without one. Equip logs that case
  // and leaves the slot as it is.
  t.Field("ItemInfo", &EquipmentInfo::ItemInfo);
}

void AccountEquipmentDataList::AccountEquipment::Describe(engine::TypeBuilder<AccountEquipment>& t) {
  t.Field("AccountId", &AccountEquipment::AccountId);
  t.Field("Data", &AccountEquipment::Data);
}

void AccountEquipmentDataList::Describe(engine::TypeBuilder<AccountEquipmentDataList>& t) {
  t.Field("AccountEquipments", &AccountEquipmentDataList::AccountEquipments);
}

void OfflineSessionAccountEquipmentRepository::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_equipmentDataFile, {"battle.equipment_data_file", "account_equipment_data.json",
                                              "Equipment data file used in offline session"});
}

OfflineSessionAccountEquipmentRepository::OfflineSessionAccountEquipmentRepository(
    BattleSession& battleSession, const items::IItemTemplatesRepository& itemTemplatesRepository,
    const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
    const core::JsonAbstractionSerializer& serializer)
    : _battleSession(battleSession),
      _itemsManager(battleSession.ItemsManager()),
      _itemTemplatesRepository(itemTemplatesRepository),
      _equipmentSettingsRepository(equipmentSettingsRepository) {
  core::ReadJsonStreamingAsset(_equipmentDataFile->Value(), serializer, _accountEquipmentData);
}

// Makes a new equipment on each call, also for an account that asked before. The repository owns
// it through _equipments, so the returned pointer holds as long as the repository does; growth of
// the vector moves the owning pointers and not the equipments. Without any entry the account gets
// an empty equipment, not null.
items::Equipment* OfflineSessionAccountEquipmentRepository::GetEquipment(const UniqueId& accountId) {
  items::Equipment& equipment =
      *_equipments.emplace_back(items::EquipmentFactory::CreateEquipment(UniqueId::New(), FindSettings(accountId)));
  // FindEntry is virtual, which is how the demo repository changes the choice of clothes. Settings
  // and snapshot still go by the account that asked.
  if (const auto* entry = FindEntry(accountId)) {
    for (const AccountEquipmentDataList::EquipmentInfo& info : entry->Data) Equip(equipment, info);
    items::EquipmentUtils::SetNonMint(equipment);
  }
  // Taken after filling and after SetNonMint, so that GetEquipmentBeforeSession shows what the
  // account really received. An earlier copy would lack the items.
  _initialEquipments.Set(accountId, items::EquipmentFactory::CreateDtoFrom(equipment));
  return &equipment;
}

// Goes from account to player, to the player's character platform, to the settings named by that
// platform's template. Wherever the chain breaks, settingsId stays empty and the default settings
// are used, so the caller gets settings in each of these cases.
const items::EquipmentSettingsData& OfflineSessionAccountEquipmentRepository::FindSettings(
    const UniqueId& accountId) const {
  UniqueId settingsId;
  const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByAccountId(accountId);
  // Without a player this is empty too, but the check for the player comes first below, so one
  // problem gives one log entry.
  const UniqueId platformId = playerId ? _battleSession.GetCharacterPlatformId(*playerId) : UniqueId::Empty;
  if (!playerId) {
    kLog.Error("Can't fing playerId by accountId (accountId={AccountId})", accountId);
  } else if (platformId.IsEmpty()) {
    kLog.Error(
        "Player's character platform id is incorrect "
        "(accountId={AccountId};playerId={PlayerId};characterPlatformId={PlatformItemTemplateId})",
        accountId, *playerId, platformId);
  } else if (const Item* platform = _itemTemplatesRepository.TryGetData(platformId)) {
    // A platform without a template or without this component isn't logged; it falls back to the
    // default settings silently.
    if (const auto* component = platform->GetComponent<items::EquipmentComponent>())
      settingsId = component->EquipmentSettingsId();
  }
  return settingsId.IsEmpty() ? _equipmentSettingsRepository.GetDefaultSettings()
                              : _equipmentSettingsRepository.FindSettingsOrGetDefault(settingsId);
}

// Searches linearly, and the first entry wins if an account is listed twice. The result points
// into _accountEquipmentData, which stays unchanged after construction.
auto OfflineSessionAccountEquipmentRepository::FindOwnEntry(const UniqueId& accountId) const -> const Entry* {
  const auto& entries = _accountEquipmentData.AccountEquipments;
  const auto found = std::ranges::find(entries, accountId, &Entry::AccountId);
  return found == entries.end() ? nullptr : &*found;
}

// With entries for A and for ffffffff-…, account A gets its own and account B the one of
// ffffffff-…. If the latter is missing, B gets null.
auto OfflineSessionAccountEquipmentRepository::FindEntry(const UniqueId& accountId) const -> const Entry* {
  const Entry* own = FindOwnEntry(accountId);
  return own ? own : FindOwnEntry(kDefaultAccountId);
}

// Swaps the id before the base class searches, which gives a chain of three: the account's own
// entry, then that of dddddddd-…, then that of ffffffff-…. It is null if none of them exists.
auto DemoOfflineSessionAccountEquipmentRepository::FindEntry(const UniqueId& accountId) const -> const Entry* {
  const bool isKnown = FindOwnEntry(accountId);
  return OfflineSessionAccountEquipmentRepository::FindEntry(isKnown ? accountId : kDefaultDemoAccountId);
}

// A missing or uncreatable item is logged and skipped, so one bad slot doesn't keep the remaining
// slots from being filled.
void OfflineSessionAccountEquipmentRepository::Equip(items::Equipment& equipment,
                                                     const AccountEquipmentDataList::EquipmentInfo& info) {
  const std::string slotType = engine::EnumText(info.SlotType);
  if (!info.ItemInfo) return kLog.Error("Can't find ItemInfo for slot {SlotType}", slotType);
  const ItemPtr item = CreateItem(*info.ItemInfo);
  if (!item) return kLog.Error("Can't create item for {Item}", slotType);
  equipment.EquipItem(*item, equipment.GetSlotTypeIndex(info.SlotType));
}

// Returns null if the item itself can't be made. Quantity, modules and cartridges apply to items
// with a fixed id; a random item keeps what its template gives. Nested items apply to both kinds.
ItemPtr OfflineSessionAccountEquipmentRepository::CreateItem(const ItemInfo& info) {
  ItemPtr item;
  if (info.ItemType == ItemInfo::Type::RandomInCategory) {
    item = CreateRandomItem(info.CategoryId);
  } else if (info.ItemType == ItemInfo::Type::FixedId) {
    item = _itemsManager.Create(info.TemplateId);
  } else {
    // Reached by a number outside the enum, such as 2. Unlike a null item this isn't caught in
    // Equip, so it ends the whole GetEquipment call.
    throw engine::OutOfRange("ItemType", "no way to choose an item");
  }
  if (!item) return nullptr;
  if (info.ItemType == ItemInfo::Type::FixedId) {
    auto* stack = item->GetComponent<items::StackableComponent>();
    // A quantity of 0 or less leaves the stack at the size it was created with, and items that
    // don't stack ignore the value.
    if (stack && info.Quantity > 0) stack->SetQuantity(info.Quantity);
    if (item->HasComponent<items::FirearmComponent>()) FillDefaultModules(*item);
    if (!info.CartridgeDataId.IsEmpty()) FillMagazine(*item, info.CartridgeDataId);
  }
  // Nested items listed for something that isn't a container are ignored.
  if (!item->IsContainer()) return item;
  item->Container()->SetInspected(true);
  // The first nested item that can't be made or doesn't fit ends the loop. If the second of three
  // fails, the first stays inside and the third isn't tried. The outer item is returned all the
  // same.
  for (const ItemInfo& nested : info.NestedItems) {
    const ItemPtr inside = CreateItem(nested);
    if (!inside || !item->Container()->AddItem(*inside)) break;
  }
  return item;
}

// Scans all templates on each call and draws one whose own category id is equal to the given one.
// Returns null if no template matches.
ItemPtr OfflineSessionAccountEquipmentRepository::CreateRandomItem(int32_t categoryId) {
  std::vector<UniqueId> templateIds;
  for (const auto& itemTemplate : _itemTemplatesRepository.GetAllData()) {
    const auto* category = itemTemplate->GetComponent<items::CategoryComponent>();
    if (category && category->CategoryId() == categoryId) templateIds.push_back(itemTemplate->Id());
  }
  // Has to come before the draw, because an empty list has no valid index.
  if (templateIds.empty()) return nullptr;
  const int32_t index = core::RandomUtils::Next(static_cast<int32_t>(templateIds.size()));
  return _itemsManager.Create(templateIds[static_cast<size_t>(index)]);
}

// Loads temporary stacks until the magazine is full. An item without a magazine component is left
// alone, as the loop condition fails at once.
void OfflineSessionAccountEquipmentRepository::FillMagazine(Item& item, const UniqueId& cartridgeTemplateId) {
  auto* magazine = item.GetComponent<items::MagazineComponent>();
  while (magazine && !magazine->IsFull()) {
    const ItemPtr cartridges = _itemsManager.Create(cartridgeTemplateId);
    if (!cartridges) return;
    // One stack of this size can fill an empty magazine in a single pass. Cartridges that don't
    // stack go in one item per pass.
    if (auto* stack = cartridges->GetComponent<items::StackableComponent>()) stack->SetQuantity(magazine->Capacity());
    const int32_t before = magazine->CartridgesLeft();
    magazine->Load(*cartridges);
    // Removes what the magazine didn't take. With 5 of 30 cartridges loaded there is room for 25,
    // yet the stack was made for 30; the rest must not stay behind in the items manager.
    _itemsManager.Erase(cartridges->Id());
    if (magazine->CartridgesLeft() == before) return;  // the magazine doesn't take these cartridges
  }
}

// Puts the default module into each free slot, then does the same for the slots of that module, so
// that a whole chain of mounted parts comes into being. The recursion ends at modules without
// slots or defaults to fill.
void OfflineSessionAccountEquipmentRepository::FillDefaultModules(Item& weapon) {
  const std::vector<items::WeaponModuleSlot>* slots = items::WeaponModuleSlot::GetModificationSlots(weapon);
  items::SlotItemsContainer* container = GetSlots(weapon);
  if (!slots || !container) return;
  for (const items::WeaponModuleSlot& slot : *slots) {
    // The magazine slot is left as it is even if it names a default item. Slots that are already
    // occupied keep their item.
    if (slot.Type == items::WeaponSlotType::Magazine || slot.DefaultItemTemplateId.IsEmpty() ||
        container->GetItemInSlot(static_cast<int32_t>(slot.Type)))
      continue;
    const ItemPtr module = _itemsManager.Create(slot.DefaultItemTemplateId);
    // A module that can't be created costs just its own slot; the others are still filled.
    if (!module) continue;
    container->AddItem(*module);
    if (module->HasComponent<items::WeaponModuleComponent>()) FillDefaultModules(*module);
  }
}

}  // namespace battle
