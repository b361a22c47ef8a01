/*
 * Keeps the quests and the notifications of accounts, each in a store keyed by account id. An
 * entry is added once and stays until it is forgotten, so new data for the same account has to be
 * preceded by the matching forget call.
 */
#include "battle/accounts/SessionAccountRepositories.h"

#include "engine/log/Log.h"

namespace battle {

namespace {

const engine::Logger _questLogger = engine::Logger::Get("SessionAccountQuestRepository");
const engine::Logger _notificationLogger = engine::Logger::Get("SessionAccountNotificationRepository");

}  // namespace

void SessionAccountQuestRepository::SetQuestsFor(const core::UniqueId& accountId, meta::AccountQuests quests) {
  // The list is moved into the call, so it can't be used below this line. When Add returns false
  // that is only logged: the setter returns nothing, and its caller can't tell.
  if (!_quests.Add(accountId, std::move(quests)))
    _questLogger.Info("Active quests already set (accountId={accountId})", accountId);
}

void SessionAccountQuestRepository::ForgetActiveQuestsFor(const core::UniqueId& accountId) {
  _questLogger.Info("Remove cached active quests for AccountId = {AccountId}", accountId);
  _quests.Erase(accountId);
}

void SessionAccountNotificationRepository::SetNotificationsFor(const core::UniqueId& accountId,
                                                               meta::AccountNotifications notifications) {
  if (!_notifications.Add(accountId, std::move(notifications)))
    _notificationLogger.Info("Notifications already set (accountId={accountId})", accountId);
}

void SessionAccountNotificationRepository::ForgetNotificationsFor(const core::UniqueId& accountId) {
  _notificationLogger.Info("Remove cached notifications for AccountId = {AccountId}", accountId);
  _notifications.Erase(accountId);
}

}  // namespace battle
