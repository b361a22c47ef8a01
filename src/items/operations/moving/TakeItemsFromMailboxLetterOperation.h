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

// What came out of a letter, for the client to do the same.
class TakeItemsFromMailboxLetterOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeItemsFromMailboxLetterOperationResponse)
  bool TookCurrencyFromReward = false;
  std::vector<core::UniqueId> ChangedContainerIds;
  core::UniqueId LetterId;
  std::vector<ItemWithContainerDto> AddedItems;   // as they lie now
  std::vector<core::UniqueId> TookRewardItemIds;  // the ids that they had in the letter

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

  // Takes the items off the letter's list, and tells of everything.
  void Settle(ItemsOperationContext& context, const core::ConnectionIdPtr& player, ItemsReward& reward) const;
};

// Takes one item or all of them out of a letter, between raids. Of all, those that find no room stay in the letter; it
// fails only when none does. The client tries whether it works, and gets the items with the response.
class TakeItemsFromMailboxLetterOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(TakeItemsFromMailboxLetterOperationRequest)
  static std::shared_ptr<TakeItemsFromMailboxLetterOperationRequest> TakeSingleItem(
      const core::UniqueId& letterId, int32_t index, const core::UniqueId& targetContainerId, Cell position,
      bool rotate);
  // Into the inventory.
  static std::shared_ptr<TakeItemsFromMailboxLetterOperationRequest> TakeAllItems(const core::UniqueId& letterId);

  bool Rotate = false;
  core::UniqueId LetterId;
  int32_t Index = 0;                 // in the letter's list; -1 for all
  core::UniqueId TargetContainerId;  // empty for the inventory
  Cell Position;                     // of a single item; None for the first free place

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  using Response = TakeItemsFromMailboxLetterOperationResponse;

  // Makes the new items and places them. Null when it fails: then the caller has to undo what was done by then. Logs
  // only with a logger.
  std::shared_ptr<Response> Take(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                 core::RevertStack& undo, const engine::Logger* logger);
  std::vector<ItemPtr> TakeSingle(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                                  Response& response, core::RevertStack& undo, const engine::Logger* logger);
  std::vector<ItemPtr> TakeAll(ItemsOperationContext& context, const ItemsReward& reward, Item& target,
                               Response& response, core::RevertStack& undo, const engine::Logger* logger) const;
};

}  // namespace items
