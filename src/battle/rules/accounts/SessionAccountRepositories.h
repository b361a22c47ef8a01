#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "meta/quests/QuestFactory.h"
#include "meta/state/AccountNotifications.h"

// Keep the first answer of the meta services about each account of a session, until the account's result is reported.
namespace battle {

class SessionAccountQuestRepository {
 public:
  // The quest data has to outlive the repository.
  explicit SessionAccountQuestRepository(const meta::IQuestDataRepository& questDataRepository)
      : _questDataRepository(questDataRepository) {}

  // Also applies the start of the raid to quest stages that a raid completes or restarts at its beginning.
  void SetQuestsFor(const core::UniqueId& accountId, const meta::AccountQuests& quests);
  // Null for an account without quests.
  const meta::QuestInfo* TryGetQuests(const core::UniqueId& accountId) const { return _quests.Find(accountId); }
  void ForgetActiveQuestsFor(const core::UniqueId& accountId);

 private:
  const meta::IQuestDataRepository& _questDataRepository;
  engine::OrderedMap<core::UniqueId, meta::QuestInfo> _quests;
};

class SessionAccountNotificationRepository {
 public:
  void SetNotificationsFor(const core::UniqueId& accountId, meta::AccountNotifications notifications);
  // Null for an account without notifications.
  const meta::AccountNotifications* TryGetNotifications(const core::UniqueId& accountId) const {
    return _notifications.Find(accountId);
  }
  void ForgetNotificationsFor(const core::UniqueId& accountId);

 private:
  engine::OrderedMap<core::UniqueId, meta::AccountNotifications> _notifications;
};

}  // namespace battle
