#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "items/operations/moving/MovedItems.h"
#include "items/operations/processing/ErrorCodes.h"

namespace engine {
class Logger;
}

namespace items {

class Equipment;
class IAccount;
class IItemsContainer;
class IItemsManager;

// Functions for installing and removing body parts.
namespace BodyPartInstallationsUtils {

// The body parts that are free for the account's character. Null for a character without equipment.
const std::vector<core::UniqueId>* FindDefaultBodyPartTemplateIds(const IItemsManager& itemsManager,
                                                                  const IAccount& account);

// Finds the items in locked slots. A repair kit, for example, stays in its pocket without the rig that unlocks it.
std::vector<Item*> GatherItemsInUnavailableEquipmentSlots(const Equipment& equipment);

// Moves the items in locked slots into the inventory (may be null) or a container in it, but not those that were in
// locked slots before the body changed. Adds the items' former places to `movedItems`, also when there is no room for
// all: then the caller has to move the items back. `logger` may be null; then errors aren't logged.
bool ReleaseUnavailableEquipmentSlots(ItemsOperationContext& context, Equipment& equipment,
                                      const std::vector<Item*>& lockedBefore, IItemsContainer* inventory,
                                      const engine::Logger* logger, MovedItems& movedItems, ErrorCodes& errorCode);

}  // namespace BodyPartInstallationsUtils
}  // namespace items
