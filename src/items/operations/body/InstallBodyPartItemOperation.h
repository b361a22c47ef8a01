#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/moving/MovedItems.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {

class Equipment;

// Takes a body part out of one of the account's containers and installs it in the character; not in raids. The part
// that was there takes its place in the container, or ends if it is one of those that every character has. What the
// player wears in slots that the new part locks moves to the inventory.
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

  // What there is to do; nothing when the rules are against it.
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
