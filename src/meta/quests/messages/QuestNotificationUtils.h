#pragma once

#include <vector>

#include "meta/quests/Quest.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/state/AccountNotifications.h"

namespace meta::QuestNotificationUtils {

void AddNotification(std::vector<Notification>& notifications, const Quest& quest,
                     QuestNotificationType notificationType, int32_t stageIndex = 0, int32_t objectiveIndex = 0);

// Adds notifications for the objectives that the quest has completed. Leaves out stages that could have been skipped,
// if the player's own screens have completed them, unless `ignoreTrustedSkip` is set.
void CreateQuestNotifications(const Quest& quest, std::vector<Notification>& notifications,
                              const QuestProgress& oldProgress, const QuestProgress& currentProgress,
                              bool ignoreTrustedSkip);

}  // namespace meta::QuestNotificationUtils
