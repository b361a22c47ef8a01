#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {
class Equipment;
class IItemsContainer;
}  // namespace items

namespace meta {

class MoveItemsToInventoryOperationResponse;

// After a raid: moves the chosen items from the equipment to the inventory, as far as there is room. Without items, the
// player keeps all items in the equipment. The meta server moves the items; the client repeats that with the response.
class MoveItemsToInventoryOperationRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(MoveItemsToInventoryOperationRequest)
  MoveItemsToInventoryOperationRequest() = default;
  explicit MoveItemsToInventoryOperationRequest(std::vector<core::UniqueId> itemIds) : ItemIds(std::move(itemIds)) {}

  std::vector<core::UniqueId> ItemIds;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  void MoveItems(items::ItemsOperationContext& context, items::IItemsContainer& inventory,
                 const items::Equipment& equipment, MoveItemsToInventoryOperationResponse& response);
};

class MoveItemsToInventoryOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(MoveItemsToInventoryOperationResponse)
  std::vector<core::UniqueId> ChangedContainerIds;
  std::vector<items::ItemDto> MovedItems;  // in their new state

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The player has chosen which items to move to the inventory after a raid. For quests.
class MoveItemsToInventoryOperationSuccessEventArgs final : public core::GameEventArgs,
                                                            public core::IEquitableGameEventArgs {
 public:
  ENGINE_TYPE(MoveItemsToInventoryOperationSuccessEventArgs)
  bool IsMatched(const core::GameEventArgs& other) const override;
};

}  // namespace meta
