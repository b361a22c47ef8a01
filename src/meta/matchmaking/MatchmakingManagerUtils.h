#pragma once

#include <cstdint>
#include <vector>

#include "items/model/Item.h"

namespace items {
class AccountComponent;
}

namespace meta {

class AccountContext;
struct AccountDto;
struct AccountQuests;

// The items for the requirements of matchmaking. Their session counter includes the raid that the player looks for.
namespace MatchmakingManagerUtils {

struct AccountItems {
  std::vector<items::Item*> Items;
  items::ItemPtr AccountItem;  // also the first one in Items; owned here; may be null
  int32_t BattleSessionsFinishedCount = 0;
};

// Only the account item.
AccountItems CreateAccountItems(const AccountDto& accountDto, const AccountQuests& accountQuests);
// The account item, and all items of the equipment.
AccountItems CreateAccountItems(AccountContext& accountContext);

// Increases the number of raids by one and returns it; 0 without a component.
int32_t PatchSessionNumber(items::AccountComponent* accountComponent);

}  // namespace MatchmakingManagerUtils
}  // namespace meta
