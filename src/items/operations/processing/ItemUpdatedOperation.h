#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// Replaces the client's state of an item and its content by the server's, such as a magazine after reloading.
class ItemUpdatedOperation final : public AbstractServerStartedItemOperation {
 public:
  ENGINE_TYPE(ItemUpdatedOperation)
  ItemUpdatedOperation() = default;
  explicit ItemUpdatedOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;
  // The server sets both fields; ContainerDto only for a container.
  items::ItemDto ItemDto;
  ItemsContainerDto ContainerDto;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

}  // namespace items
