#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// A character has thrown an item, or put it where a quest wants it: takes one unit or one point of durability. The item
// is gone with the last one, and one that has neither at once. Only those asked for by ItemsUsedCache still find it.
class ItemUsedOperation final : public AbstractServerStartedItemOperation {
 public:
  ENGINE_TYPE(ItemUsedOperation)
  ItemUsedOperation() = default;
  explicit ItemUsedOperation(const core::UniqueId& itemId) : ItemId(itemId) {}

  core::UniqueId ItemId;

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context) const;
};

}  // namespace items
