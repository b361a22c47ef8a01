#pragma once

#include "items/equipment/IAccountItemsProvider.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace items {
class IItemsManager;
}

namespace meta {

class Account;
class ObtainItemObjective;

// For quests between raids: checks the shelter, other quests, the mailbox, and the account's items.
class StageProgressDefaultChecker final : public IStageProgressChecker {
 public:
  // All arguments have to outlive the checker.
  StageProgressDefaultChecker(const items::IShelterModuleChecker& shelterModuleChecker,
                              const items::IQuestChecker& questChecker, const IMailboxChecker& mailboxChecker,
                              const Account& account, items::IItemsManager& itemsManager)
      : _shelterModuleChecker(shelterModuleChecker),
        _questChecker(questChecker),
        _mailboxChecker(mailboxChecker),
        _account(account),
        _itemsManager(itemsManager) {}

  std::optional<int64_t> GetProgress(const QuestObjective& objective) override;

 private:
  bool IsDone(const QuestObjective& objective) const;

  const items::IShelterModuleChecker& _shelterModuleChecker;
  const items::IQuestChecker& _questChecker;
  const IMailboxChecker& _mailboxChecker;
  const Account& _account;
  items::IItemsManager& _itemsManager;
};

// For quests in a raid: checks only the items of SetItemsProvider. The battle server has one checker for all players.
class StageProgressSessionServerChecker final : public IStageProgressChecker {
 public:
  void SetItemsProvider(const items::IAccountItemsProvider& itemsProvider) { _itemsProvider = &itemsProvider; }
  std::optional<int64_t> GetProgress(const QuestObjective& objective) override;

 private:
  const items::IAccountItemsProvider* _itemsProvider = nullptr;
};

namespace ProgressCheckingUtils {

// The number of matching items in the equipment and the inventory. Nothing if there are none, or only new items count.
std::optional<int64_t> GetProgress(const ObtainItemObjective& obtainItemObjective,
                                   const items::IAccountItemsProvider& itemsProvider);

}  // namespace ProgressCheckingUtils
}  // namespace meta
