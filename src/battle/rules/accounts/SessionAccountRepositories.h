#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "meta/notifications/AccountNotifications.h"
#include "meta/quests/QuestFactory.h"

// What the meta services said about the accounts of a session, until their results are reported. The first word stays.
namespace battle {

class SessionAccountQuestRepository {
 public:
  // Has to outlive it.
  explicit SessionAccountQuestRepository(const meta::IQuestDataRepository& questDataRepository)
      : _questDataRepository(questDataRepository) {}

  // Stages that a raid completes or restarts at its beginning have heard of it.
  void SetQuestsFor(const core::UniqueId& accountId, const meta::AccountQuests& quests);
  // Null when there are none.
  const meta::QuestInfo* TryGetQuests(const core::UniqueId& accountId) const { return _quests.Find(accountId); }
  void ForgetActiveQuestsFor(const core::UniqueId& accountId);

 private:
  const meta::IQuestDataRepository& _questDataRepository;
  engine::OrderedMap<core::UniqueId, meta::QuestInfo> _quests;
};

class SessionAccountNotificationRepository {
 public:
  void SetNotificationsFor(const core::UniqueId& accountId, meta::AccountNotifications notifications);
  // Null when there are none.
  const meta::AccountNotifications* TryGetNotifications(const core::UniqueId& accountId) const {
    return _notifications.Find(accountId);
  }
  void ForgetNotificationsFor(const core::UniqueId& accountId);

 private:
  engine::OrderedMap<core::UniqueId, meta::AccountNotifications> _notifications;
};

}  // namespace battle
