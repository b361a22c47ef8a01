#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

namespace ItemUtils {

// Repairs the item with a ConditionRestoreKitComponent, which costs one charge, and tells of both. With its last charge
// the kit leaves the world: `usedUpKit` then has what brings it back. False, and no change, when nothing was repaired.
bool TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                    std::optional<Utils::RemovedItem>& usedUpKit);

}  // namespace ItemUtils

// One use of a restore kit on an item, and the way back. Both operations that restore items consist of it.
class ConditionRestoring {
 public:
  // What keeps the kit from restoring the item; None when it can.
  static ErrorCodes Check(const ItemsOperationContext& context, const core::UniqueId& targetItemId,
                          const core::UniqueId& repairKitId);

  // A weapon is restored with its modules. With its last charge the kit is gone.
  bool Execute(ItemsOperationContext& context, const core::UniqueId& targetItemId, const core::UniqueId& repairKitId);
  void Revert(ItemsOperationContext& context);

  bool IsKitUsedUp() const { return _usedUpKit.has_value(); }
  // The server has kept it.
  void BringKitBack(ItemsOperationContext& context);

  // Gives the item the wear of the DTO. It stays where it is: it may have been moved since.
  static void ApplyWear(Item& item, const ItemDto& dto);

 private:
  std::vector<ItemDto> _initialItems;
  std::optional<Utils::RemovedItem> _usedUpKit;
};

}  // namespace items
