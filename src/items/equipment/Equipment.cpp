/*
 * Holds the equipped items in a vector that runs parallel to the slots of the settings: the item
 * at index i lies in slot i, and null means an empty slot. EquipItem, ReturnItem and
 * RemoveItemFromSlot change the vector and then call OnSlotsChanged, which works out the locks
 * anew, counts up the version and tells the listeners. Checks such as CanEquipItem rely on those
 * locks. Searches for a place go through the slots in the order that MakeOrder builds from the
 * settings.
 */
#include "items/equipment/Equipment.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/base/Error.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("Equipment");

static bool Has(const EquipmentSettingsData::SlotTypes& types, EquipmentSlotType type) {
  return std::ranges::find(types, type) != types.end();
}

static EquipmentSlotType TypeOf(const ItemSlot& slot) {
  return static_cast<EquipmentSlotType>(slot.Type());
}

Equipment::Equipment(const core::UniqueId& id, const EquipmentSettingsData& settings)
    : _id(id), _settings(settings), _items(settings.ItemSlots.size()) {
  // An equipment needs at least one slot; the vector of items gets one entry per slot and isn't
  // resized in the methods below.
  if (settings.ItemSlots.empty())
    throw engine::Error("Equipment doesn't support zero slots workflow (ItemSlots)", engine::Error::Kind::ArgumentNull);
}

// --- Changes

void Equipment::ReworkMeUpdateEquipmentVersion() {
  // Starts again at 0 before the sum could overflow: the version 2147483646 is followed by 0.
  // Compare versions for being equal, not for being greater.
  _version = (_version + 1) % std::numeric_limits<int32_t>::max();
}

void Equipment::OnSlotsChanged() {
  // Locks and version come before the event, so that listeners who query the equipment see the new
  // state.
  UpdateLockStates();
  ReworkMeUpdateEquipmentVersion();
  _equipmentChanged.Raise(*this);
}

void Equipment::UpdateLockStates() {
  // Built from nothing each time, because an item that was removed leaves no trace of which locks
  // were its own.
  _lockStates.Clear();
  for (const auto& [slotIndex, item] : GetEquippedItems()) {
    // An item in a muted slot neither locks nor unlocks anything.
    if (IsSlotModifiersMuted(slotIndex)) continue;
    const auto* modifier = item.GetComponent<EquipmentSlotModifierComponent>();
    if (!modifier) continue;
    for (const auto& [type, state] : modifier->SlotsLockState()) {
      EquipmentSlotLockState& current = _lockStates[type];
      // Locked is final: if the item in slot 1 locks a type and the one in slot 4 unlocks it, the
      // type stays locked.
      if (current != EquipmentSlotLockState::Locked) current = state;
    }
  }
}

// --- Slots

const ItemSlot& Equipment::SlotAt(int32_t slotIndex) const {
  // The slot queries by index pass through here, so they throw for a bad index instead of
  // returning false. Callers with an unchecked index need CheckSlotIndex or IsValidSlotIndex
  // first.
  if (!IsValidSlotIndex(slotIndex))
    throw engine::OutOfRange("slotIndex", engine::Format("Current slots count is: {0}", SlotsCount()));
  return _settings.ItemSlots[static_cast<size_t>(slotIndex)];
}

// Gives the first slot when several have the type, and -1 when none has it.
int32_t Equipment::GetSlotTypeIndex(EquipmentSlotType slotType) const {
  const std::vector<ItemSlot>& slots = _settings.ItemSlots;
  const auto found = std::ranges::find(slots, slotType, TypeOf);
  return found == slots.end() ? -1 : static_cast<int32_t>(found - slots.begin());
}

EquipmentSlotType Equipment::GetSlotType(int32_t slotIndex) const {
  return TypeOf(SlotAt(slotIndex));
}

bool Equipment::IsSlotSendable(int32_t slotIndex, ItemSlotAccess access) const {
  return IsGrantedFor(SlotAt(slotIndex).Sendable(), access);
}

bool Equipment::IsSlotVisible(int32_t slotIndex, ItemSlotAccess access) const {
  return IsGrantedFor(SlotAt(slotIndex).Visible(), access);
}

bool Equipment::IsSlotPickable(int32_t slotIndex, ItemSlotAccess access) const {
  return IsGrantedFor(SlotAt(slotIndex).Pickable(), access);
}

bool Equipment::IsSlotEquippable(int32_t slotIndex, ItemSlotAccess access) const {
  // Equipping and swapping also need an unlocked slot; sending, seeing and picking up depend on
  // the access alone.
  return IsGrantedFor(SlotAt(slotIndex).Equippable(), access) && IsSlotAvailable(slotIndex);
}

bool Equipment::IsSlotSwappable(int32_t slotIndex, ItemSlotAccess access) const {
  return IsGrantedFor(SlotAt(slotIndex).Swappable(), access) && IsSlotAvailable(slotIndex);
}

bool Equipment::IsSlotAvailable(EquipmentSlotType slotType, int32_t slotIndex) const {
  // Locks are kept by type, so slots of the same type share them. A state set by an equipped item
  // overrides the default in both directions: an Unlocked entry opens a slot that is locked by
  // default.
  const EquipmentSlotLockState* state = _lockStates.Find(slotType);
  if (!state) return !SlotAt(slotIndex).DefaultLocked();
  return *state == EquipmentSlotLockState::Unlocked;
}

bool Equipment::IsBodyPartSlot(int32_t slotIndex) const {
  return Has(_settings.BodyPartSlots, GetSlotType(slotIndex));
}

bool Equipment::IsInBodyPartSlot(const core::UniqueId& itemId) const {
  const int32_t slotIndex = GetSlotIndexForItem(itemId);
  // The test for -1 has to come first, since IsBodyPartSlot throws for it.
  return slotIndex != -1 && IsBodyPartSlot(slotIndex);
}

bool Equipment::IsPickupIgnoreSlot(int32_t slotIndex) const {
  using enum EquipmentSlotType;
  const EquipmentSlotType type = GetSlotType(slotIndex);
  return type == PrimaryWeapon || type == SecondaryWeapon || type == Handgun || type == MeleeWeapon;
}

bool Equipment::IsSlotDissectable(int32_t slotIndex) const {
  return Has(_settings.DissectableItemSlots, GetSlotType(slotIndex));
}

bool Equipment::IsSlotUndroppable(int32_t slotIndex) const {
  return Has(_settings.UndroppableItemSlots, GetSlotType(slotIndex));
}

bool Equipment::IsSlotNonInsuring(int32_t slotIndex) const {
  return Has(_settings.NonInsuringSlots, GetSlotType(slotIndex));
}

bool Equipment::IsSlotNonWearing(int32_t slotIndex) const {
  return Has(_settings.NonWearingSlots, GetSlotType(slotIndex));
}

bool Equipment::IsSlotSendToQuestGiverAllowed(int32_t slotIndex) const {
  return Has(_settings.EquippedItemSendToQuestGiverAllowedSlots, GetSlotType(slotIndex));
}

bool Equipment::IsSlotWeightless(int32_t slotIndex) const {
  return SlotAt(slotIndex).Weightless();
}

bool Equipment::IsSlotModifiersMuted(int32_t slotIndex) const {
  return SlotAt(slotIndex).MuteModifiers();
}

static const EquipmentSettingsData::LockedSlotSetting* FindLockedSlotSetting(const EquipmentSettingsData& settings,
                                                                             EquipmentSlotType slotType) {
  const auto found =
      std::ranges::find(settings.LockedSlotMessages, slotType, &EquipmentSettingsData::LockedSlotSetting::SlotType);
  // Points into the settings, so the result is valid only as long as their list stays unchanged.
  return found == settings.LockedSlotMessages.end() ? nullptr : &*found;
}

const core::LocalizedReference* Equipment::TryGetLockedInfo(EquipmentSlotType slotType) const {
  const auto* setting = FindLockedSlotSetting(_settings, slotType);
  return setting ? &setting->ClickLockedMessage : nullptr;
}

const core::LocalizedReference* Equipment::TryGetInteractionLockMessage(EquipmentSlotType slotType) const {
  const auto* setting = FindLockedSlotSetting(_settings, slotType);
  return setting ? &setting->EquipWhileLockedMessage : nullptr;
}

bool Equipment::IsSlotVisibleInEquipmentWhenLocked(EquipmentSlotType slotType) const {
  // Having an entry among the locked slot messages is itself what makes a locked slot visible,
  // whatever its texts are.
  return FindLockedSlotSetting(_settings, slotType) != nullptr;
}

// --- Items

std::vector<Equipment::EquippedItem> Equipment::GetEquippedItems() const {
  // A list of its own, in rising slot order, which doesn't change when slots do. It only refers to
  // the items and doesn't keep them alive.
  std::vector<EquippedItem> items;
  for (int32_t slotIndex = 0; slotIndex < SlotsCount(); ++slotIndex)
    if (Item* item = GetItemFromSlot(slotIndex)) items.push_back({slotIndex, *item});
  return items;
}

Item* Equipment::GetItemFromSlot(int32_t slotIndex) const {
  SlotAt(slotIndex);  // throws for an index that doesn't exist
  return _items[static_cast<size_t>(slotIndex)].get();
}

Item* Equipment::GetItemFromSlot(EquipmentSlotType slotType) const {
  const int32_t slotIndex = GetSlotTypeIndex(slotType);
  return slotIndex == -1 ? nullptr : GetItemFromSlot(slotIndex);
}

int32_t Equipment::GetSlotIndexForItem(const core::UniqueId& itemId) const {
  // An empty id gives -1 without a search. Callers such as EquipItem use -1 to mean that the item
  // lies in no slot.
  if (itemId.IsEmpty()) return -1;
  const auto found = std::ranges::find_if(_items, [&](const ItemPtr& item) { return item && item->Id() == itemId; });
  return found == _items.end() ? -1 : static_cast<int32_t>(found - _items.begin());
}

Item* Equipment::FindItem(const core::UniqueId& itemId) const {
  // The slots are checked before any container is searched, so an equipped item is found without
  // going through the content of the others.
  if (const int32_t slotIndex = GetSlotIndexForItem(itemId); slotIndex != -1) return GetItemFromSlot(slotIndex);
  for (const ItemPtr& item : _items)
    if (item && item->IsContainer())
      if (Item* found = item->Container()->FindItem(itemId, true)) return found;
  return nullptr;
}

void Equipment::GatherItems(std::vector<Item*>& items, bool recursively) const {
  for (const ItemPtr& item : _items) {
    if (!item) continue;
    // Appends without clearing the list, each equipped item before its own content.
    items.push_back(item.get());
    if (recursively && item->IsContainer()) item->Container()->GetItems(true).AppendToList(items);
  }
}

IItemsContainer* Equipment::GetInspectedItemsContainerFromSlot(EquipmentSlotType slotType,
                                                               const IItemStatusProvider* itemStatusProvider) const {
  const Item* item = GetItemFromSlot(slotType);
  if (!item || !item->IsContainer()) return nullptr;
  // The provider's knowledge takes the place of the container's own flag, so the same container
  // can be open for one player and closed for another.
  const bool isInspected =
      itemStatusProvider ? itemStatusProvider->IsInspected(item->Id()) : item->Container()->IsInspected();
  return isInspected ? item->Container() : nullptr;
}

// --- Equipping and removing

bool Equipment::CheckSlotIndex(int32_t slotIndex) const {
  // Reports a bad index in the log, whereas IsAcceptItemInSlot just returns false for one.
  if (IsValidSlotIndex(slotIndex)) return true;
  kLog.Error("Equipment slot index out of array bounds (SlotIndex={SlotIndex};SlotsCount={SlotsCount})", slotIndex,
             SlotsCount());
  return false;
}

bool Equipment::IsAcceptItemInSlot(const Item& item, int32_t slotIndex) const {
  // EquipItem depends on the false for -1, which it passes when the item comes from no slot.
  return IsValidSlotIndex(slotIndex) && SlotAt(slotIndex).IsAcceptItem(item);
}

bool Equipment::CanEquipItem(const Item& item, int32_t slotIndex) const {
  // The index check must stay in front, because the slot queries after it throw for an index that
  // doesn't exist.
  return CheckSlotIndex(slotIndex) && !IsSlotContainItem(slotIndex) && IsAcceptItemInSlot(item, slotIndex) &&
         ItemUtils::IsInspected(item, nullptr) && IsSlotAvailable(slotIndex) &&
         !EquipmentUtils::IsTryingEquipSecondArmor(*this, item, slotIndex);
}

std::optional<int32_t> Equipment::CanEquipItem(const Item& item) const {
  for (const int32_t slotIndex : GetSlotsOrderForItem(item))
    if (CanEquipItem(item, slotIndex)) return slotIndex;
  return std::nullopt;
}

// Puts the item into the slot, or swaps it with the occupant when it comes from another slot.
// Inspection and the second armor aren't checked here but in CanEquipItem.
bool Equipment::EquipItem(Item& item, int32_t slotIndex) {
  // An item must leave its container first, or it would lie in two places.
  if (item.HasParent()) {
    kLog.Error("Item {ItemId} already has a parent", item.Id());
    return false;
  }
  if (!IsAcceptItemInSlot(item, slotIndex) || !IsSlotAvailable(slotIndex)) return false;
  const int32_t sourceIndex = GetSlotIndexForItem(item.Id());
  // Nothing changes in this case, so neither the version nor the listeners hear of it.
  if (sourceIndex == slotIndex) return true;

  ItemPtr& target = _items[static_cast<size_t>(slotIndex)];
  // The occupant has to fit into the slot that the item leaves. For an item from outside the index
  // is -1, nothing fits there, and an occupied slot is refused.
  if (target && !IsAcceptItemInSlot(*target, sourceIndex)) return false;
  ItemPtr occupant = std::exchange(target, item.shared_from_this());
  // Also empties the source slot: when the target was free, the occupant is null. Moving from slot
  // 2 to a free slot 1 thus leaves null in slot 2.
  if (sourceIndex != -1) _items[static_cast<size_t>(sourceIndex)] = std::move(occupant);
  OnSlotsChanged();
  return true;
}

bool Equipment::EquipItem(Item& item) {
  for (const int32_t slotIndex : GetSlotsOrderForItem(item))
    if (CanEquipItem(item, slotIndex) && EquipItem(item, slotIndex)) return true;
  return false;
}

// Puts an item back without asking whether the slot accepts it or is locked. It never displaces
// anything.
bool Equipment::ReturnItem(Item& item, int32_t slotIndex) {
  if (!CheckSlotIndex(slotIndex) || item.HasParent()) return false;
  ItemPtr& place = _items[static_cast<size_t>(slotIndex)];
  // Success when this very item is there already, with no event; any other occupant makes it fail.
  if (place) return place.get() == &item;
  place = item.shared_from_this();
  OnSlotsChanged();
  return true;
}

// Decides between the slot itself and the container equipped in it, without changing anything.
// CanAddItem and TryAddItem both use it, so they judge alike.
Equipment::Offer Equipment::FindPlace(const Item& item, int32_t slotIndex, bool tryToEquip) const {
  if (!CheckSlotIndex(slotIndex)) return {};
  // A free slot wins over a container, but only if the caller wants to equip.
  if (tryToEquip && CanEquipItem(item, slotIndex)) return {.slot = true};
  const Item* holder = GetItemFromSlot(slotIndex);
  // An empty slot, an item that is no container and one that IsOutOfOrder reports give an empty
  // offer, which counts as no place.
  if (!holder || !holder->IsContainer() || ItemUtils::IsOutOfOrder(*holder)) return {};
  return {.container = holder->Container()->AddItemCheck(item) ? holder->Container() : nullptr};
}

bool Equipment::CanAddItem(const Item& item, int32_t slotIndex, bool tryToEquip) const {
  return static_cast<bool>(FindPlace(item, slotIndex, tryToEquip));
}

int32_t Equipment::FindAvailableSlotIndexForItem(const Item& item, bool tryToEquip) const {
  for (const int32_t slotIndex : GetSlotsOrderForItem(item))
    if (CanAddItem(item, slotIndex, tryToEquip)) return slotIndex;
  return -1;
}

bool Equipment::TryAddItem(Item& item, int32_t slotIndex, bool tryToEquip) {
  const Offer place = FindPlace(item, slotIndex, tryToEquip);
  if (place.slot) return EquipItem(item, slotIndex);
  // The item goes into the container that FindPlace found, so the slots and the version stay as
  // they are.
  return place.container && place.container->AddItem(item);
}

bool Equipment::TryAddItem(Item& item, bool tryToEquip) {
  // All slots are tried for equipping before any container. If the order is 3, 5, with a roomy bag
  // in slot 3 and slot 5 free, the item is equipped in 5; the loop below alone would put it into
  // the bag.
  if (tryToEquip)
    if (const auto slotIndex = CanEquipItem(item); slotIndex && EquipItem(item, *slotIndex)) return true;
  for (const int32_t slotIndex : GetSlotsOrderForItem(item))
    if (TryAddItem(item, slotIndex, tryToEquip)) return true;
  return false;
}

bool Equipment::RemoveItem(const Item& item) {
  const int32_t slotIndex = GetSlotIndexForItem(item.Id());
  // Only items that lie directly in a slot are removed; for one inside an equipped container this
  // gives false.
  if (slotIndex == -1) return false;
  // The returned pointer is dropped, so the item lives on only if someone else holds it.
  RemoveItemFromSlot(slotIndex);
  return true;
}

ItemPtr Equipment::RemoveItemFromSlot(int32_t slotIndex) {
  SlotAt(slotIndex);  // throws for an index that doesn't exist
  // Ownership passes to the caller. For an empty slot the result is null, yet the version still
  // rises and the event is raised.
  ItemPtr item = std::exchange(_items[static_cast<size_t>(slotIndex)], nullptr);
  OnSlotsChanged();
  return item;
}

// --- Slot orders

SlotsOrder Equipment::GetSlotsOrderForItem(const Item& item) const {
  // The first entry whose filter matches decides alone, so the order of the entries in the
  // settings matters. Without a match the slots come in the order of their index.
  const auto preferred = std::ranges::find_if(
      _settings.ItemDefaultSlots, [&](const auto& slots) { return IsNullOrCompatible(slots.ItemsFilter, item); });
  if (preferred == _settings.ItemDefaultSlots.end()) return MakeOrder({});
  return MakeOrder(preferred->SlotTypeOrder);
}

SlotsOrder Equipment::GetSlotsOrderForWeaponReload() const {
  return MakeOrder(_settings.WeaponReloadSlotTypeOrder);
}

// Puts the slots of the given types in front and the others behind them by rising index. With five
// slots and types that lie in the slots 3 and 1, the order is 3, 1, 0, 2, 4.
SlotsOrder Equipment::MakeOrder(std::span<const EquipmentSlotType> first) const {
  SlotsOrder order;
  // A type brings only its first slot to the front; further slots of that type follow among the
  // rest.
  for (const EquipmentSlotType type : first) order.Add(GetSlotTypeIndex(type));
  for (int32_t slotIndex = 0; slotIndex < SlotsCount(); ++slotIndex)
    if (!order.Has(slotIndex)) order.Add(slotIndex);
  return order;
}

}  // namespace items
