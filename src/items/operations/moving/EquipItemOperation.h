#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;

// Puts an item from any place into a slot of an equipment.
class EquipItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(EquipItemOperation)
  EquipItemOperation() = default;
  EquipItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId, int32_t slotIndex)
      : ItemId(itemId), DestinationEquipmentId(equipmentId), SlotIndex(slotIndex) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationEquipmentId;
  int32_t SlotIndex = 0;
  // For code that makes the operation as a step of another one. Values from clients are ignored.
  bool IgnoreBusyCheck = false;                  // another step will empty the slot
  bool SkipCanExecute = false;                   // the rules were checked before
  std::optional<ItemSlotAccess> AccessOverride;  // replaces the player's own access

  // The maximum distance between the item and the wearer. By default, and if negative, there is no limit.
  void SetMaxLootingDistance(float value) { _maxLootingDistance = value; }
  // For an item that an earlier step has already taken out: quests need the place where it was.
  void SetFormerPlace(const ParentCache& place) { _formerPlace = place; }

  std::string ToString() const override;
  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  bool CanExecute(const ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError, Item* item,
                  const Equipment* destination);
  bool CheckSlot(const Item& item, const Equipment& destination);
  bool IsSecondArmor(const Item& item, const Equipment& destination) const;
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);

  float _maxLootingDistance = -1;
  ParentCache _formerPlace;
  ParentCache _initialParentCache;
  ParentCache _destinationParentCache;
};

}  // namespace items
