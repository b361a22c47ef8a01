/*
 * Exchanges ids in two passes: first a map from old to new ids is filled from the items, and then
 * ids, parent references and slot or owner references are rewritten through it. The map must be
 * complete before the second pass, because an item may refer to a parent anywhere in the list.
 * CloneAndRemapId works on copies and invents a new id when it first meets an old one, so its
 * references need not resolve within the input.
 */
#include "items/dto/DtoIds.h"

#include <algorithm>

#include "engine/base/Error.h"

namespace items {

namespace {

using IdMap = engine::OrderedMap<core::UniqueId, core::UniqueId>;

void AddId(IdMap& newIds, const core::UniqueId& id, const core::UniqueId& newId) {
  if (!newIds.Add(id, newId)) throw engine::Argument("Two items have the id " + id.ToString());
}

void Replace(core::UniqueId& id, const IdMap& newIds) {
  const core::UniqueId* newId = newIds.Find(id);
  // Earlier items are already rewritten when this throws, so the DTO is then a mix of old and new
  // ids.
  if (!newId) throw engine::KeyNotFound(id.ToString());
  id = *newId;
}

void Replace(std::vector<ItemDto>& items, const IdMap& newIds) {
  for (ItemDto& item : items) {
    Replace(item.Id, newIds);
    if (!item.ParentId.IsEmpty()) Replace(item.ParentId, newIds);
  }
}

}  // namespace

namespace EquipmentDtoUtils {

void AssignNewItemIds(EquipmentDto& dto, GetNewItemIdFor getNewItemId) {
  IdMap newIds;
  if (dto.Items) {
    // With items A and B, where B lies in A, the map becomes A to X and B to Y; Replace then turns
    // B into Y with the parent X.
    for (const ItemDto& item : *dto.Items) AddId(newIds, item.Id, getNewItemId(item.Id));
    Replace(*dto.Items, newIds);
  }
  // Without Items the map is empty, and any slot entry makes Replace throw.
  if (dto.SlotsInfo)
    for (EquipmentDto::SlotInfo& slot : *dto.SlotsInfo) Replace(slot.ItemId, newIds);
}

std::vector<core::UniqueId> GetItemIds(const EquipmentDto& dto) {
  std::vector<core::UniqueId> ids;
  if (dto.Items)
    for (const ItemDto& item : *dto.Items) ids.push_back(item.Id);
  return ids;
}

int32_t FindSlotInfoIndex(const EquipmentDto& dto, int32_t slotIndex) {
  if (!dto.SlotsInfo) return -1;
  const auto found = std::ranges::find(*dto.SlotsInfo, slotIndex, &EquipmentDto::SlotInfo::Index);
  // This is a position in the list, not a slot index: with entries for the slots 4 and 7, a search
  // for 7 gives 1.
  return found == dto.SlotsInfo->end() ? -1 : static_cast<int32_t>(found - dto.SlotsInfo->begin());
}

}  // namespace EquipmentDtoUtils

void InventoryDtoUtils::AssignNewItemIds(InventoryDto& inventory) {
  IdMap newIds;
  // The stash item goes into the map too, since top-level items name it as their parent.
  AddId(newIds, inventory.ItemDto.Id, core::UniqueId::New());
  if (auto& items = inventory.ItemsContainerDto.Items) {
    for (const ItemDto& item : *items) AddId(newIds, item.Id, core::UniqueId::New());
    Replace(*items, newIds);
  }
  Replace(inventory.ItemDto.Id, newIds);
  Replace(inventory.ItemsContainerDto.OwnerItemId, newIds);
}

core::UniqueId CloneAndRemapId::RemapId(const core::UniqueId& id) {
  // An empty id stays empty, so that an item without a parent doesn't gain one.
  if (id.IsEmpty()) return id;
  if (const core::UniqueId* known = _newIds.Find(id)) return *known;
  return _newIds.Set(id, core::UniqueId::New());
}

ItemDto CloneAndRemapId::Clone(const ItemDto& item) {
  ItemDto clone = item;
  clone.Id = RemapId(item.Id);
  // A parent may get its new id here before it is copied itself; its own Clone then finds the same
  // id in the map.
  clone.ParentId = RemapId(item.ParentId);
  if (_logger)
    _logger->Info("Remap Id (TemplateId={TemplateId};SourceId={SourceId};DestinationId={SourceId})", item.TemplateId,
                  item.Id, clone.Id);
  return clone;
}

ItemWithContainerDto CloneAndRemapId::Execute(const ItemWithContainerDto& itemWithContainer) {
  ItemWithContainerDto result{Clone(itemWithContainer.Item), std::nullopt};
  if (const auto& container = itemWithContainer.Container) {
    result.Container = ItemsContainerDto{RemapId(container->OwnerItemId), std::nullopt};
    // The list is created only when the source has one, which keeps unknown content apart from
    // empty content.
    if (container->Items) {
      auto& items = result.Container->Items.emplace();
      for (const ItemDto& item : *container->Items) items.push_back(Clone(item));
    }
  }
  return result;
}

}  // namespace items
