#pragma once

#include <optional>

#include "items/operations/Utils.h"

namespace items::ItemUtils {

// Repairs the item with a ConditionRestoreKitComponent, which costs one charge, and tells of both. With its last charge
// the kit leaves the world: `usedUpKit` then has what brings it back. False, and no change, when nothing was repaired.
bool TryRestoreWith(Item& targetItem, Item& repairKit, ItemsOperationContext& context,
                    std::optional<Utils::RemovedItem>& usedUpKit);

}  // namespace items::ItemUtils
