#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// Overwrites the client's copy of an item, and of what is inside, with the server's: the magazine after a reload.
class ItemUpdatedOperation final : public AbstractServerStartedItemOperation {
 public:
  ENGINE_TYPE(ItemUpdatedOperation)
  ItemUpdatedOperation() = default;
  explicit ItemUpdatedOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;
  // The server fills in these two; the second only for a container.
  items::ItemDto ItemDto;
  ItemsContainerDto ContainerDto;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

}  // namespace items
