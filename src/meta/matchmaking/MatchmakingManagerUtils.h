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

// The items of which matchmaking asks its rules. They know the number of the raid that is to come.
namespace MatchmakingManagerUtils {

struct AccountItems {
  std::vector<items::Item*> Items;
  items::ItemPtr AccountItem;  // the first of them, kept alive for the list; may be null
  int32_t BattleSessionsFinishedCount = 0;
};

// The account alone.
AccountItems CreateAccountItems(const AccountDto& accountDto, const AccountQuests& accountQuests);
// With all that is in its equipment.
AccountItems CreateAccountItems(AccountContext& accountContext);

// Counts one more raid, and gives the new number; 0 without a component.
int32_t PatchSessionNumber(items::AccountComponent* accountComponent);

}  // namespace MatchmakingManagerUtils
}  // namespace meta
