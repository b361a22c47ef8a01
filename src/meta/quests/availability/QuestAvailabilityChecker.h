#pragma once

#include <span>

#include "items/model/Item.h"
#include "meta/quests/availability/QuestAvailabilityConditions.h"

namespace meta {

class AccountContext;
struct AccountQuests;
struct QuestData;

// Tells which quests an account may be offered now. For one pass over the quests: it keeps an item that stands for the
// account as it was.
class QuestAvailabilityChecker {
 public:
  // For tests of the game, all conditions can be taken for fulfilled.
  QuestAvailabilityChecker(AccountContext& accountContext, bool ignoreTutorial, bool alwaysAvailable)
      : _accountContext(accountContext), _ignoreTutorial(ignoreTutorial), _alwaysAvailable(alwaysAvailable) {}

  // False for those that the account knows already.
  bool IsQuestAvailable(const AccountQuests& accountQuests, const QuestData& questData);
  // Throws for conditions of unknown kinds.
  bool IsAvailable(const IQuestAvailabilityCondition* condition, const AccountQuests& accountQuests) const;

 private:
  bool IsUnlocked(const AccountQuests& accountQuests, const QuestData& questData);

  AccountContext& _accountContext;
  const bool _ignoreTutorial;
  const bool _alwaysAvailable;
  items::ItemPtr _accountItem;
};

}  // namespace meta
