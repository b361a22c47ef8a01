#pragma once

#include <unordered_map>
#include <unordered_set>

#include "items/model/ItemStatusId.h"

namespace items {

class Equipment;
class Item;

// What one player of a session knows of items: which containers the player has searched, and their statuses.
class SessionItemStatusForAccount final : public IItemStatusProvider {
 public:
  explicit SessionItemStatusForAccount(bool isAuthoritative) : _isAuthoritative(isAuthoritative) {}

  // Takes over what the items say, with all that is inside them. On the authoritative side the items themselves have no
  // statuses from then on: players see them each in their own way.
  void InitializeFrom(const Equipment& equipment);

  void SetIsInspected(const core::UniqueId& itemId, bool value) override;
  bool IsInspected(const core::UniqueId& itemId) const override { return _inspectedItemContainers.contains(itemId); }
  ItemStatusId GetItemStatusId(const core::UniqueId& itemId) const override;
  void SetItemStatus(const core::UniqueId& itemId, ItemStatusId statusId, StatusMode mode);

 private:
  void ApplyItemState(Item& item);

  const bool _isAuthoritative;
  std::unordered_set<core::UniqueId> _inspectedItemContainers;
  std::unordered_map<core::UniqueId, ItemStatusId> _itemStatusIds;
};

}  // namespace items
