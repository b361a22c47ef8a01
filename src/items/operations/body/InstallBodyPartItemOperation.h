#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/moving/MovedItems.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;

// Takes a body part out of one of the account's containers and installs it in the character; not in raids. The previous
// body part goes to the same place, or is removed if it is one of the free default parts. Items in slots that the new
// body part locks move to the inventory.
class InstallBodyPartItemOperation final : public AbstractItemOperation {
 public:
  ENGINE_TYPE(InstallBodyPartItemOperation)
  InstallBodyPartItemOperation() = default;
  InstallBodyPartItemOperation(const core::UniqueId& itemId, const core::UniqueId& destinationEquipmentId,
                               int32_t slotIndex)
      : ItemId(itemId), DestinationEquipmentId(destinationEquipmentId), SlotIndex(slotIndex) {}

  core::UniqueId ItemId;
  core::UniqueId DestinationEquipmentId;
  int32_t SlotIndex = 0;

  std::string ToString() const override;

  bool CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext& context, const core::ConnectionIdPtr& sender) override;
  void OnConfirmation(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;

 private:
  struct Installation;

  // Checks the rules. Returns the necessary changes, or nothing when the operation isn't allowed.
  std::optional<Installation> Check(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool logError);
  bool CheckSlot(const Equipment& equipment, const Item& item, bool logError) const;
  bool Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& player, bool isAuthority);
  bool Install(ItemsOperationContext& context, const Installation& installation, bool isAuthority);
  bool TakeOut(Item& item, ItemsOperationContext& context);
  void PublishEvents(ItemsOperationContext& context) const;

  core::UniqueId _formerContainerId;
  MovedItems _movedItems;
};

}  // namespace items
