#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;
class Item;

// Picks up an item in the world and puts it into a player's equipment: into the first suitable slot, or else into a
// container in a slot. The server chooses the place and sends the operation to the client, which repeats it. For own
// operations, clients only call CanExecute.
class PickUpItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PickUpItemOperation)
  PickUpItemOperation() = default;
  PickUpItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId)
      : ItemId(itemId), DestinationEquipmentId(equipmentId) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationEquipmentId;
  // The item's new place: a slot, or a cell in a container.
  int32_t DestinationSlotIndex = -1;
  bool IsRotated = false;
  core::UniqueId DestinationContainerId;
  Cell DestinationPosition = Cell::None;

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Throws an exception.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool CanExecute(const ItemsOperationContext& context, bool logError, const Item* item,
                  const Equipment* equipment) const;
  bool AddToContainer(ItemsOperationContext& context, Item& item, const Equipment& equipment) const;
};

}  // namespace items
