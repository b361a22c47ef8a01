#pragma once

#include "items/equipment/IAccountItemsProvider.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/quests/objectives/QuestObjective.h"

namespace meta {

class Account;
class ObtainItemObjective;

// Between raids: knows the shelter, the other quests, the mailbox, and what the account has.
class StageProgressDefaultChecker final : public IStageProgressChecker {
 public:
  // All of them have to outlive it.
  StageProgressDefaultChecker(const items::IShelterModuleChecker& shelterModuleChecker,
                              const items::IQuestChecker& questChecker, const IMailboxChecker& mailboxChecker,
                              const Account& account)
      : _shelterModuleChecker(shelterModuleChecker),
        _questChecker(questChecker),
        _mailboxChecker(mailboxChecker),
        _account(account) {}

  std::optional<int64_t> GetProgress(const QuestObjective& objective) override;

 private:
  bool IsDone(const QuestObjective& objective) const;

  const items::IShelterModuleChecker& _shelterModuleChecker;
  const items::IQuestChecker& _questChecker;
  const IMailboxChecker& _mailboxChecker;
  const Account& _account;
};

// In a raid only what the player carries is known. The battle server has one for all players.
class StageProgressSessionServerChecker final : public IStageProgressChecker {
 public:
  void SetItemsProvider(const items::IAccountItemsProvider& itemsProvider) { _itemsProvider = &itemsProvider; }
  std::optional<int64_t> GetProgress(const QuestObjective& objective) override;

 private:
  const items::IAccountItemsProvider* _itemsProvider = nullptr;
};

namespace ProgressCheckingUtils {

// What the player has already, in the loadout and the inventory. Nothing when he has none, or only new items count.
std::optional<int64_t> GetProgress(const ObtainItemObjective& obtainItemObjective,
                                   const items::IAccountItemsProvider& itemsProvider);

}  // namespace ProgressCheckingUtils
}  // namespace meta
