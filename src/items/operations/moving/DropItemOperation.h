#pragma once

#include "core/values/UniqueId.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

// Takes an item out of its container or slot and leaves it without a place. A battle server then makes the item appear
// in the world, beside its previous parent.
class DropItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(DropItemOperation)
  DropItemOperation() = default;
  explicit DropItemOperation(const core::UniqueId& itemId) : ItemId(itemId) {}
  // For an item that has already left that parent: only publishes the events.
  DropItemOperation(const core::UniqueId& itemId, const core::UniqueId& parentId)
      : ItemId(itemId), ParentId(parentId), SkipParentChange(true) {}

  core::UniqueId ItemId;
  core::UniqueId ParentId;  // only with SkipParentChange
  bool SkipParentChange = false;

  // For a step of an operation whose later steps may fail: publishes no events until Announce is called.
  void SetIsStep() { _isStep = true; }
  void Announce(ItemsOperationContext& context) const;

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  Item* GetDroppingItem(const ItemsOperationContext& context) const;
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  bool TakeOut(ItemsOperationContext& context, const core::ConnectionIdPtr& player);

  bool _isStep = false;
  bool _isAuthority = false;
  ParentCache _parentCache;
};

}  // namespace items
