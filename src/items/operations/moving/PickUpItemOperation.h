#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "items/model/Cell.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;
class Item;

// Takes an item that lies in the world into a player's loadout: into the first slot for it, or else into a container in
// one. The server finds the place, and the client, which gets the operation, repeats the move. Clients only ask
// CanExecute.
class PickUpItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(PickUpItemOperation)
  PickUpItemOperation() = default;
  PickUpItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId)
      : ItemId(itemId), DestinationEquipmentId(equipmentId) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationEquipmentId;
  // Where it went: a slot, or a place in a container.
  int32_t DestinationSlotIndex = -1;
  bool IsRotated = false;
  core::UniqueId DestinationContainerId;
  Cell DestinationPosition = Cell::None;

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Throws.
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;

 private:
  bool CanExecute(const ItemsOperationContext& context, bool logError, const Item* item,
                  const Equipment* equipment) const;
  bool AddToContainer(ItemsOperationContext& context, Item& item, const Equipment& equipment) const;
};

}  // namespace items
