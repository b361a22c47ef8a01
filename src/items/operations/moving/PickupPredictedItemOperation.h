#pragma once

#include <cstdint>
#include <memory>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace core {
class ConfigVarManager;
}

namespace items {

class Equipment;
class Item;

// Picks up an item in the world and puts it into the player's equipment, at a place that the client chooses. The client
// moves the item only after the server has confirmed the operation.
class PickupPredictedItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PickupPredictedItemOperation)
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // How far away a player may be from an item to pick it up. 0 for the usual distance of looting.
  static float GetReach(const ItemsOperationContext& context, const core::UniqueId& itemId);

  PickupPredictedItemOperation() = default;
  PickupPredictedItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId)
      : ItemId(itemId), EquipmentId(equipmentId) {}

  core::UniqueId ItemId;
  core::UniqueId EquipmentId;
  // The client's choice: a slot, or a cell of the container in a slot.
  bool IsEquipOperation = false;
  int32_t SlotIndex = 0;
  Cell Position;  // None for a weapon in the slot: then the first suitable module slot is used
  bool Rotate = false;

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ChangesItemsOnConfirmation() const override { return true; }

 private:
  // Chooses the first possible place.
  bool TryGetOperation(ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  bool TryGetValidOperation(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Item& item,
                            const Equipment& equipment, int32_t slotIndex);
  // The operation for the chosen place. Null when there is no such slot, or no container in the slot.
  std::unique_ptr<AbstractItemOperation> MakeMove(const ItemsOperationContext& context, bool isConfirmed) const;

  bool _isChosen = false;
};

}  // namespace items
