#pragma once

#include <cstdint>
#include <vector>

#include "items/model/Item.h"

namespace core {
class IBehaviorTreeContext;
}

namespace battle {

// What the requirements of map scripts are asked of.
struct PlayerEquippedItems {
  std::vector<items::Item*> Items;  // what the player wears, then the account item
  items::ItemPtr AccountItem;       // tells the player's level, counters and quests; held here alone
};

namespace SessionScriptingUtils {

// Finds the battle session and the quest tracker in the context. False, and logged, when something is missing.
bool TryGatherPlayerEquippedItems(int32_t playerId, const core::IBehaviorTreeContext& context,
                                  PlayerEquippedItems& equippedItemsCache);

}  // namespace SessionScriptingUtils
}  // namespace battle
