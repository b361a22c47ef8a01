#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "items/operations/BaseContinuousOperation.h"
#include "items/operations/ContinuousOperationMessages.h"
#include "items/operations/ItemOperationResponses.h"

// A player doesn't see what is in a container before having searched it; each player searches for themselves.
namespace items {

// The search in a battle, which takes longer the larger the container is. The client gets the contents at its end.
class InspectItemsContainerContinuousOperation final : public BaseContinuousOperation {
 public:
  ENGINE_TYPE(InspectItemsContainerContinuousOperation)
  InspectItemsContainerContinuousOperation() = default;
  explicit InspectItemsContainerContinuousOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  class FinishConfirmation final : public AbstractFinishConfirmation {
   public:
    ENGINE_TYPE(FinishConfirmation)
    std::optional<std::vector<ItemWithContainerDto>> ChangedItems;  // absent when the search was cancelled
  };

  core::UniqueId ItemId;  // a container, or an equipment, whose containers are then searched together

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 protected:
  bool BeforeStart(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  std::optional<float> GetActionDuration(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  bool ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority) override;
  void ReleaseItems(ItemsOperationContext& context) override;
  ItemOperationPtr CreateFinishConfirmation(ItemsOperationContext& context,
                                            const core::ConnectionIdPtr& sender) override;
  bool ApplyFinishConfirmation(ItemsOperationContext& context, const AbstractFinishConfirmation& confirmation,
                               const core::ConnectionIdPtr& owner) override;

 private:
  // Null when there is nothing that can be searched.
  Item* FindItemToInspect(const ItemsOperationContext& context, bool logError) const;

  ItemPtr _itemToInspect;  // locked meanwhile; with an equipment, its first container
  bool _isInspected = false;
};

// The search between raids, which is over at once.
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
