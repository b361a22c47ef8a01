#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

namespace ItemUtils {

// Repairs the item with a ConditionRestoreKitComponent, which costs a charge, and publishes both changes. A kit without
// charges is removed, and `usedUpKit` has the data for restoring it. False, without changes, if nothing was repaired.
bool TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                    std::optional<Utils::RemovedItem>& usedUpKit);

}  // namespace ItemUtils

// Uses a restore kit on an item, and can undo that. The two operations that restore items use this class.
class ConditionRestoring {
 public:
  // The reason why the kit can't restore the item; None when it can.
  static ErrorCodes Check(const ItemsOperationContext& context, const core::UniqueId& targetItemId,
                          const core::UniqueId& repairKitId);

  // Also restores the modules of a weapon. Removes a kit without charges left.
  bool Execute(ItemsOperationContext& context, const core::UniqueId& targetItemId, const core::UniqueId& repairKitId);
  void Revert(ItemsOperationContext& context);

  bool IsKitUsedUp() const { return _usedUpKit.has_value(); }
  // Restores a kit that the server hasn't used up.
  void BringKitBack(ItemsOperationContext& context);

  // Gives the item the wear of the DTO. Doesn't change the item's place: the item may have been moved since.
  static void ApplyWear(Item& item, const ItemDto& dto);

 private:
  std::vector<ItemDto> _initialItems;
  std::optional<Utils::RemovedItem> _usedUpKit;
};

}  // namespace items
