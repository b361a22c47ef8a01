/*
 * Two caches by account id, in which a second value for the same account is ignored until the
 * matching Forget method has removed the first. Quests are converted and refreshed before they are
 * stored, while notifications are stored as they come.
 */
#include "battle/rules/accounts/SessionAccountRepositories.h"

#include "engine/log/Log.h"

namespace battle {

namespace {

const engine::Logger kQuestLog = engine::Logger::Get("SessionAccountQuestRepository");
const engine::Logger kNotificationLog = engine::Logger::Get("SessionAccountNotificationRepository");

}  // namespace

void SessionAccountQuestRepository::SetQuestsFor(const core::UniqueId& accountId, const meta::AccountQuests& quests) {
  // Checked before the conversion, so a repeated call neither builds the quests again nor replaces
  // the stored ones.
  if (_quests.Has(accountId)) return kQuestLog.Info("Active quests already set (accountId={accountId})", accountId);
  meta::QuestInfo info = meta::QuestInfoFactory::CreateFromDto(quests, _questDataRepository);
  // Done before the info moves into the map, so TryGetQuests doesn't hand out quests that haven't
  // been refreshed.
  for (const meta::QuestPtr& quest : info.ActiveQuests)
    meta::QuestExtensions::RefreshQuestProgress(*quest, false, true);
  _quests.Set(accountId, std::move(info));
}

void SessionAccountQuestRepository::ForgetActiveQuestsFor(const core::UniqueId& accountId) {
  kQuestLog.Info("Remove cached active quests for AccountId = {AccountId}", accountId);
  _quests.Erase(accountId);
}

void SessionAccountNotificationRepository::SetNotificationsFor(const core::UniqueId& accountId,
                                                               meta::AccountNotifications notifications) {
  // Add itself refuses an account that is already there, so no separate lookup is needed.
  if (!_notifications.Add(accountId, std::move(notifications)))
    kNotificationLog.Info("Notifications already set (accountId={accountId})", accountId);
}

void SessionAccountNotificationRepository::ForgetNotificationsFor(const core::UniqueId& accountId) {
  kNotificationLog.Info("Remove cached notifications for AccountId = {AccountId}", accountId);
  _notifications.Erase(accountId);
}

}  // namespace battle
