#pragma once

#include <unordered_map>
#include <unordered_set>

#include "items/model/ItemStatusId.h"

namespace items {

class Equipment;
class Item;

// The items as one player of a session knows them: the containers that the player has searched, and all statuses.
class SessionItemStatusForAccount final : public IItemStatusProvider {
 public:
  explicit SessionItemStatusForAccount(bool isAuthoritative) : _isAuthoritative(isAuthoritative) {}

  // Copies the state of all items in the equipment. On the server, this also removes the statuses from the items
  // themselves: there, each player has an own view of them.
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
