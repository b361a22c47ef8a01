#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/Item.h"
#include "items/operations/processing/ItemOperationBases.h"

// Changes to dead characters by players who dissect them.
namespace items {

class Equipment;

// Cuts a body part off, or all parts when the target is the character itself. A single part goes into the player's
// containers if it fits there. Parts may break.
class DissectBodyOperation final : public AbstractServerOnlyItemOperation {
 public:
  ENGINE_TYPE(DissectBodyOperation)
  DissectBodyOperation() = default;
  explicit DissectBodyOperation(const core::UniqueId& targetItemId) : _targetItemId(targetItemId) {}

  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender);
  void Dissect(Item& bodyPart, ItemsOperationContext& context, const core::ConnectionIdPtr& sender);
  static void PickUp(Item& bodyPart, Equipment& equipment, ItemsOperationContext& context);

  core::UniqueId _targetItemId;
  std::vector<core::UniqueId> _dissectedItemIds;
};

// Breaks the locks of all containers that a dead character wears. Then the player knows their content.
class UnlockEquipmentOperation final : public AbstractServerOnlyItemOperation {
 public:
  ENGINE_TYPE(UnlockEquipmentOperation)
  UnlockEquipmentOperation() = default;
  explicit UnlockEquipmentOperation(const core::UniqueId& targetItemId) : _targetItemId(targetItemId) {}

  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  core::UniqueId _targetItemId;
};

}  // namespace items
