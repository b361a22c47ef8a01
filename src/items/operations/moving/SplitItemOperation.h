#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Item;

// Moves units of a stack into a new item in the same container. The server chooses the id of the new item, so clients
// only check that there is room, and change nothing before the response.
class SplitItemOperationRequest final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SplitItemOperationRequest)
  SplitItemOperationRequest() = default;
  SplitItemOperationRequest(const Item& item, int32_t count);  // at least 1

  core::UniqueId ItemId;
  int32_t Count = 0;

  static bool CanBeSplitted(Item& item, int32_t count);

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool IsInRange(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Item& item) const;
};

class SplitItemOperationResponse final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(SplitItemOperationResponse)
  ItemDto NewItem;
  core::UniqueId SourceItemId;
  int32_t SourceItemQuantity = 0;  // the source's quantity after the split

  std::string ToString() const override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Both functions throw.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
};

}  // namespace items
