#pragma once

#include <cstdint>
#include <vector>

#include "items/model/Item.h"

namespace core {
class IBehaviorTreeContext;
}

namespace battle {

// The items that are checked against the requirements of map scripts.
struct PlayerEquippedItems {
  std::vector<items::Item*> Items;  // the equipped items, then the account item
  items::ItemPtr AccountItem;       // has the player's level, counters and quests; owned here
};

namespace SessionScriptingUtils {

// Finds the battle session and the quest tracker in the context. False, with a message in the log, if one is missing.
bool TryGatherPlayerEquippedItems(int32_t playerId, const core::IBehaviorTreeContext& context,
                                  PlayerEquippedItems& equippedItemsCache);

}  // namespace SessionScriptingUtils
}  // namespace battle
