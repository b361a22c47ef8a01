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

// What installing and removing body parts have in common.
namespace BodyPartInstallationsUtils {

// The parts of which the account's character has always enough. Null for a character without equipment.
const std::vector<core::UniqueId>* FindDefaultBodyPartTemplateIds(const IItemsManager& itemsManager,
                                                                  const IAccount& account);

// Moves what is in slots that aren't available any more into the inventory (may be null) or a container in it. Where
// the items were is added to `movedItems`, also when there is no room for all of them: the caller takes them back then.
// Errors are logged when there is a logger.
bool ReleaseUnavailableEquipmentSlots(ItemsOperationContext& context, Equipment& equipment, IItemsContainer* inventory,
                                      const engine::Logger* logger, MovedItems& movedItems, ErrorCodes& errorCode);

}  // namespace BodyPartInstallationsUtils
}  // namespace items
