#pragma once

#include <span>

#include "items/model/Item.h"
#include "meta/quests/availability/QuestAvailabilityConditions.h"

namespace meta {

class AccountContext;
struct AccountQuests;
struct QuestData;

// Tells which quests are available for an account. Use it for one pass over the quests: it keeps an item that
// represents the account's state at the first call.
class QuestAvailabilityChecker {
 public:
  // With `alwaysAvailable`, for testing the game, all conditions count as fulfilled.
  QuestAvailabilityChecker(AccountContext& accountContext, bool ignoreTutorial, bool alwaysAvailable)
      : _accountContext(accountContext), _ignoreTutorial(ignoreTutorial), _alwaysAvailable(alwaysAvailable) {}

  // False for quests that the account has already.
  bool IsQuestAvailable(const AccountQuests& accountQuests, const QuestData& questData);
  // Throws for unknown kinds of conditions.
  bool IsAvailable(const IQuestAvailabilityCondition* condition, const AccountQuests& accountQuests) const;

 private:
  bool IsUnlocked(const AccountQuests& accountQuests, const QuestData& questData);

  AccountContext& _accountContext;
  const bool _ignoreTutorial;
  const bool _alwaysAvailable;
  items::ItemPtr _accountItem;
};

}  // namespace meta
