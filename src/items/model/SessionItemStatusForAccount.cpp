/*
 * Keeps one player's view of item statuses and searched containers in two tables keyed by item id,
 * apart from the items themselves. InitializeFrom feeds every gathered item through
 * ApplyItemState, which fills both tables; later changes go through the setters. An id without an
 * entry reads as not inspected and without statuses.
 */
#include "items/model/SessionItemStatusForAccount.h"

#include <vector>

#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/StatusesComponent.h"

namespace items {

void SessionItemStatusForAccount::InitializeFrom(const Equipment& equipment) {
  std::vector<Item*> items;
  equipment.GatherItems(items, true);
  for (Item* item : items) ApplyItemState(*item);
}

void SessionItemStatusForAccount::ApplyItemState(Item& item) {
  if (item.IsContainer() && item.Container()->IsInspected()) SetIsInspected(item.Id(), true);
  auto* statuses = item.GetComponent<StatusesComponent>();
  if (!statuses) return;
  // The copy has to come before the clearing below, or the authoritative side would record None
  // for every item.
  SetItemStatus(item.Id(), statuses->SelfStatuses(), StatusMode::Replace);
  if (_isAuthoritative) statuses->ReplaceStatuses(ItemStatusId::None);
}

void SessionItemStatusForAccount::SetIsInspected(const core::UniqueId& itemId, bool value) {
  if (value)
    _inspectedItemContainers.insert(itemId);
  else
    _inspectedItemContainers.erase(itemId);
}

ItemStatusId SessionItemStatusForAccount::GetItemStatusId(const core::UniqueId& itemId) const {
  const auto found = _itemStatusIds.find(itemId);
  return found == _itemStatusIds.end() ? ItemStatusId::None : found->second;
}

void SessionItemStatusForAccount::SetItemStatus(const core::UniqueId& itemId, ItemStatusId statusId, StatusMode mode) {
  // An unknown item starts from None, so every mode has a defined value to work on.
  _itemStatusIds[itemId] = ChangeStatuses(GetItemStatusId(itemId), statusId, mode);
}

}  // namespace items
