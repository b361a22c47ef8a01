#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// Another player has taken an item out of a container whose contents this player knows, such as a crate that both have
// open. Does nothing when the item isn't there any more.
class ItemTakenOperation final : public AbstractServerStartedItemOperation {
 public:
  ENGINE_TYPE(ItemTakenOperation)
  ItemTakenOperation() = default;
  ItemTakenOperation(const core::UniqueId& containerId, const core::UniqueId& itemId)
      : ContainerId(containerId), ItemId(itemId) {}

  core::UniqueId ContainerId;
  core::UniqueId ItemId;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Changes nothing: the server has moved the item already.
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return Succeeded();
  }
};

}  // namespace items
