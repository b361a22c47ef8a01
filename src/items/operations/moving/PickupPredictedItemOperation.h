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

// Takes an item that lies in the world into the player's loadout, to a place that the client chooses. Until the server
// agrees the client moves nothing; then both have made the same move.
class PickupPredictedItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PickupPredictedItemOperation)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  PickupPredictedItemOperation() = default;
  PickupPredictedItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId)
      : ItemId(itemId), EquipmentId(equipmentId) {}

  core::UniqueId ItemId;
  core::UniqueId EquipmentId;
  // The client's choice: a slot, or a place in the container in a slot.
  bool IsEquipOperation = false;
  int32_t SlotIndex = 0;
  Cell Position;  // None leaves it to the weapon in the slot which of its modules takes the item
  bool Rotate = false;

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ChangesItemsOnConfirmation() const override { return true; }

 private:
  float GetReach(const ItemsOperationContext& context) const;
  // The first place that would do becomes the choice.
  bool TryGetOperation(ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  bool TryGetValidOperation(ItemsOperationContext& context, const core::ConnectionIdPtr& player, const Item& item,
                            const Equipment& equipment, int32_t slotIndex);
  // The move that was chosen. Null when there is no such slot, or no container in it.
  std::unique_ptr<AbstractItemOperation> MakeMove(const ItemsOperationContext& context, bool isConfirmed) const;

  bool _isChosen = false;
};

}  // namespace items
