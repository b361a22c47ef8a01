#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/containers/ItemSlot.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;

// Puts an item into a slot of a loadout, from wherever it is.
class EquipItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(EquipItemOperation)
  EquipItemOperation() = default;
  EquipItemOperation(const core::UniqueId& itemId, const core::UniqueId& equipmentId, int32_t slotIndex)
      : ItemId(itemId), DestinationEquipmentId(equipmentId), SlotIndex(slotIndex) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationEquipmentId;
  int32_t SlotIndex = 0;
  // These are for whoever made the operation as a step of another one. What a client says here counts for nothing.
  bool IgnoreBusyCheck = false;                  // what is in the slot will have left it
  bool SkipCanExecute = false;                   // the rules were checked before
  std::optional<ItemSlotAccess> AccessOverride;  // instead of the player's own

  // How near the item has to be to who wears the loadout; anywhere without a call or for a negative value.
  void SetMaxLootingDistance(float value) { _maxLootingDistance = value; }
  // For an item that the step before this one has taken out of its place: quests ask where it came from.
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
