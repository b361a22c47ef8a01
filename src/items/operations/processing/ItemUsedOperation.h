#pragma once

#include <string>

#include "core/values/UniqueId.h"
#include "items/operations/processing/ItemOperationBases.h"

namespace items {

// A character has thrown an item or placed it for a quest: takes off one unit or one point of durability. Removes the
// item after the last one, or at once if it has neither. Afterwards, only ItemsUsedCache still has the item.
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
