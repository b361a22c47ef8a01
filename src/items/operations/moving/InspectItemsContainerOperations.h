#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/moving/SearchContinuousOperation.h"
#include "items/operations/processing/ContinuousOperationMessages.h"
#include "items/operations/processing/ItemOperationResponses.h"

// A player has to search a container to see its content. Each player has to search it separately.
namespace items {

// The search in a battle. Takes longer for larger containers. At the end, the client receives the content.
class InspectItemsContainerContinuousOperation final : public SearchContinuousOperation {
 public:
  ENGINE_TYPE(InspectItemsContainerContinuousOperation)
  InspectItemsContainerContinuousOperation();
  explicit InspectItemsContainerContinuousOperation(const core::UniqueId& itemId)
      : InspectItemsContainerContinuousOperation() {
    ItemId = itemId;
  }

  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::optional<std::vector<ItemWithContainerDto>> ChangedItems;  // absent when the search was cancelled
  };

 protected:
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override;
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  bool _isInspected = false;
};

// The search between raids, which takes no time.
class InspectItemsContainerRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(InspectItemsContainerRequest)
  InspectItemsContainerRequest() = default;
  explicit InspectItemsContainerRequest(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

class InspectItemsContainerResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(InspectItemsContainerResponse)
  items::ItemsContainerDto ItemsContainerDto;

  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace items
