/*
 * Builds equipments from settings and DTOs, writes them back to DTOs, and brings an existing
 * equipment in line with a DTO. On the way in, items are first created or updated in the items
 * manager, because slots name them only by id. Slot entries then pass CanBeEquipped, and
 * EquipItems places those that remain. EquipItems dereferences what the manager finds without a
 * check, so an entry must not reach it unfiltered.
 */
#include "items/equipment/EquipmentFactory.h"

#include <utility>

#include "core/utils/ObjectPool.h"
#include "engine/log/Log.h"
#include "items/components/WeaponComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/IItemsContainer.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("EquipmentFactory");

// The other overloads end up here: they only find the settings first or fill the slots afterwards.
std::unique_ptr<Equipment> EquipmentFactory::CreateEquipment(const core::UniqueId& id,
                                                             const EquipmentSettingsData& settings) {
  return std::make_unique<Equipment>(id, settings);
}

std::unique_ptr<Equipment> EquipmentFactory::CreateEquipment(
    const core::UniqueId& id, const core::UniqueId& settingsId,
    const IEquipmentSettingsRepository& equipmentSettingsRepository) {
  return CreateEquipment(id, equipmentSettingsRepository.FindSettingsOrGetDefault(settingsId));
}

// Returns whether the item exists and isn't a character: its equipment could then lie inside itself.
static bool CanBeEquipped(const IItemsManager& itemsManager, const EquipmentDto::SlotInfo& slot) {
  const Item* item = itemsManager.Find(slot.ItemId);
  return item && !item->HasComponent<EquipmentContainerProvider>();
}

// Equips the items. One item may unlock the slot of an earlier one, so refused items are tried again. Items in slots
// that stay locked are put there all the same: their player has taken off what unlocks the slot.
static void EquipItems(const IItemsManager& itemsManager, Equipment& equipment,
                       std::vector<EquipmentDto::SlotInfo> slots) {
  // Each pass drops the entries it could place, and the loop ends with the first pass that places
  // none. With A for slot 5 and B for slot 2, where B unlocks slot 5, pass one places B, pass two
  // places A, and pass three finds nothing left.
  while (std::erase_if(slots, [&](const EquipmentDto::SlotInfo& slot) {
    return equipment.EquipItem(*itemsManager.Find(slot.ItemId), slot.Index);
  })) {
  }
  for (const EquipmentDto::SlotInfo& slot : slots) {
    Item& item = *itemsManager.Find(slot.ItemId);
    // An item listed for two slots may already lie in one of them by now, so it isn't placed
    // again.
    if (equipment.IsAcceptItemInSlot(item, slot.Index) && !equipment.IsEquipped(item))
      equipment.ReturnItem(item, slot.Index);
  }
}

std::unique_ptr<Equipment> EquipmentFactory::CreateEquipment(IItemsManager& itemsManager,
                                                             const EquipmentSettingsData& settings,
                                                             const EquipmentDto& dto) {
  std::unique_ptr<Equipment> equipment = CreateEquipment(dto.Id, settings);
  // Has to run before the slots are read, or CanBeEquipped wouldn't find new items. A missing list
  // counts as an empty one.
  if (dto.Items)
    for (const ItemDto& itemDto : *dto.Items)
      if (!itemsManager.CreateOrUpdate(itemDto)) kLog.Error("Can't create item for equipment {EquipmentId}", dto.Id);
  std::vector<EquipmentDto::SlotInfo> slots;
  if (dto.SlotsInfo)
    for (const EquipmentDto::SlotInfo& slot : *dto.SlotsInfo) {
      if (CanBeEquipped(itemsManager, slot)) {
        // Collected instead of equipped at once, since EquipItems needs the whole list to retry
        // refused items in any order.
        slots.push_back(slot);
      } else {
        kLog.Error("Can't find item for equipment (itemId={ItemId};slotIndex={SlotIndex}", slot.ItemId, slot.Index);
      }
    }
  EquipItems(itemsManager, *equipment, std::move(slots));
  return equipment;
}

std::unique_ptr<Equipment> EquipmentFactory::CreateEquipment(
    IItemsManager& itemsManager, const IEquipmentSettingsRepository& equipmentSettingsRepository,
    const EquipmentDto& dto) {
  return CreateEquipment(itemsManager, equipmentSettingsRepository.FindSettingsOrGetDefault(dto.SettingsId), dto);
}

static EquipmentDto CreateEmptyDto(const Equipment& equipment) {
  // Both lists exist from the start, though empty, so callers can append to them without a check.
  return {equipment.Id(), equipment.SettingsId(), std::vector<EquipmentDto::SlotInfo>(), std::vector<ItemDto>()};
}

EquipmentDto EquipmentFactory::CreateDtoFrom(const Equipment& equipment,
                                             const IItemStatusProvider* itemStatusProvider) {
  EquipmentDto dto = CreateEmptyDto(equipment);
  // Slots name only the items directly in them. The flat item list below also has their content.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) dto.SlotsInfo->push_back({slotIndex, item.Id()});
  const auto items = core::ObjectPool<std::vector<Item*>>::Get();
  equipment.GatherItems(*items, true);
  for (const Item* item : *items) dto.Items->push_back(ItemFactory::CreateDtoFrom(*item, itemStatusProvider));
  return dto;
}

EquipmentDto EquipmentFactory::CreateSlotsOnlyDataDtoFrom(const Equipment& equipment, ItemSlotAccess access,
                                                          const IItemStatusProvider* itemStatusProvider) {
  EquipmentDto dto = CreateEmptyDto(equipment);
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) {
    // Skips the slot before anything is added, so the receiver learns neither the slot's item nor
    // its content.
    if (!equipment.IsSlotSendable(slotIndex, access)) continue;
    dto.SlotsInfo->push_back({slotIndex, item.Id()});
    dto.Items->push_back(ItemFactory::CreateDtoFrom(item, itemStatusProvider));
    // The inspectable container itself is still sent, just without its content.
    if (!item.IsContainer() || item.IsInspectable()) continue;
    for (const Item& inside : item.Container()->GetItems(true))
      dto.Items->push_back(ItemFactory::CreateDtoFrom(inside, itemStatusProvider));
  }
  return dto;
}

// Returns whether the DTO lists the item's content: the content follows the item, and the parts of a weapon are never
// hidden.
static bool TellsContent(const std::vector<ItemDto>& items, size_t index, const Item& item) {
  // Looking at the next entry is enough. For a bag followed by a bandage whose ParentId is the
  // bag, index 0 gives true; at index 1 there is no next entry, and only the component test below
  // decides.
  if (index + 1 < items.size() && items[index + 1].ParentId == item.Id()) return true;
  return item.HasComponent<IWeaponComponent>() || item.HasComponent<WeaponModuleComponent>();
}

// The target keeps its own id and settings: `changes.Id` is used here just for log messages.
void EquipmentFactory::ApplyChanges(IItemsManager& itemsManager, Equipment& target, const EquipmentDto& changes) {
  static const std::vector<ItemDto> kNoItems;
  const std::vector<ItemDto>& items = changes.Items ? *changes.Items : kNoItems;
  for (size_t i = 0; i < items.size(); ++i) {
    const ItemPtr item = itemsManager.CreateOrUpdate(items[i]);
    if (!item) {
      kLog.Error("Can't create or udpate item for equipment {EquipmentId}", changes.Id);
    } else if (item->IsContainer() && TellsContent(items, i, *item)) {
      // Has to happen at the container's own entry, before the entries of its content are handled.
      // Emptying it after the loop would throw out the content that was just listed.
      item->Container()->RemoveAllItems();
    }
  }

  std::vector<EquipmentDto::SlotInfo> changedSlots;
  // Walks the slots of the target, not those of the DTO, so that slots missing from the DTO are
  // emptied.
  for (int32_t slotIndex = 0; slotIndex < target.SlotsCount(); ++slotIndex) {
    const int32_t place = EquipmentDtoUtils::FindSlotInfoIndex(changes, slotIndex);
    if (place == -1) {
      target.RemoveItemFromSlot(slotIndex);
      continue;
    }
    const EquipmentDto::SlotInfo& slot = (*changes.SlotsInfo)[static_cast<size_t>(place)];
    const Item* current = target.GetItemFromSlot(slotIndex);
    // The right item is already there, and the loop above has updated its data.
    if (current && current->Id() == slot.ItemId) continue;
    // Checked before the slot is emptied: an entry that can't be used leaves the present item in
    // place.
    if (CanBeEquipped(itemsManager, slot)) {
      // All changed slots are emptied before EquipItems fills any. If A in slot 0 and B in slot 1
      // trade places, both slots are free by the time the items are placed.
      target.RemoveItemFromSlot(slotIndex);
      changedSlots.push_back(slot);
    } else {
      kLog.Error("Can't find item for equipment (EquipmentId={EquipmentId};ItemId={ItemId})", changes.Id, slot.ItemId);
    }
  }
  EquipItems(itemsManager, target, std::move(changedSlots));
}

}  // namespace items
