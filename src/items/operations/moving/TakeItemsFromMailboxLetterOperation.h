#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Cell.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace core {
class RevertStack;
}
namespace engine {
class Logger;
}

namespace items {

class ItemsReward;

// Tells the client which items were taken out of a letter, so that the client does the same.
class TakeItemsFromMailboxLetterOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeItemsFromMailboxLetterOperationResponse)
  bool TookCurrencyFromReward = false;
  std::vector<core::UniqueId> ChangedContainerIds;
  core::UniqueId LetterId;
  std::vector<ItemWithContainerDto> AddedItems;   // the new items with their places
  std::vector<core::UniqueId> TookRewardItemIds;  // the ids of the same items in the letter

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

  // Removes the items from the letter's list, and publishes all events.
  void Settle(ItemsOperationContext& context, const core::ConnectionIdPtr& player, ItemsReward& reward) const;
};

// Takes one item or all items out of a letter, between raids. When taking all, items without room stay in the letter;
// it fails only when no item has room. The client only checks the rules, and gets the items with the response.
class TakeItemsFromMailboxLetterOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(TakeItemsFromMailboxLetterOperationRequest)
  static std::shared_ptr<TakeItemsFromMailboxLetterOperationRequest> TakeSingleItem(
      const core::UniqueId& letterId, int32_t index, const core::UniqueId& targetContainerId, Cell position,
      bool rotate);
  // Takes all items into the inventory.
  static std::shared_ptr<TakeItemsFromMailboxLetterOperationRequest> TakeAllItems(const core::UniqueId& letterId);

  bool Rotate = false;
  core::UniqueId LetterId;
  int32_t Index = 0;                 // the index in the letter's list; -1 for all items
  core::UniqueId TargetContainerId;  // empty for the inventory
  Cell Position;                     // for a single item; None for the first free place

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  using Response = TakeItemsFromMailboxLetterOperationResponse;

  // Makes the new items and places them. Null on a failure: then the caller has to undo the previous changes with
  // `undo`. `logger` may be null; then errors aren't logged.
  std::shared_ptr<Response> Take(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                 core::RevertStack& undo, const engine::Logger* logger);
  std::vector<ItemPtr> TakeSingle(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                                  Response& response, core::RevertStack& undo, const engine::Logger* logger);
  std::vector<ItemPtr> TakeAll(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                               Response& response, core::RevertStack& undo, const engine::Logger* logger) const;
};

}  // namespace items
