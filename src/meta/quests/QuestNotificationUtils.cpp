/*
 * Appends ObjectiveCompleted notifications for the stages a quest has left between two progress
 * snapshots. Nothing is added while the stage is the same, and entries already in the caller's
 * vector stay.
 */
#include "meta/quests/QuestNotificationUtils.h"

#include "meta/quests/QuestNotification.h"

namespace meta::QuestNotificationUtils {

void CreateQuestNotifications(const Quest& quest, std::vector<Notification>& notifications,
                              const QuestProgress& oldProgress, const QuestProgress& currentProgress,
                              bool ignoreTrustedSkip) {
  if (!currentProgress.IsStageChanged(oldProgress)) return;
  const uint32_t newlyCompleted = (currentProgress.StageCompletedObjectives & ~oldProgress.StageCompletedObjectives) |
                                  (currentProgress.StageCompletedObjectivesForNotifications &
                                   ~oldProgress.StageCompletedObjectivesForNotifications);
  // The old stage is included and the current one is not: going from stage 1 to stage 3 visits
  // stages 1 and 2.
  for (int32_t i = oldProgress.CurrentStageIndex; i < currentProgress.CurrentStageIndex; ++i) {
    const AbstractQuestStage* stage = quest.GetStage(i);
    // A trusted stage that can be skipped stays silent unless ignoreTrustedSkip is set; a missing
    // stage is passed over too.
    if (!stage || (stage->IsStageTrusted() && stage->CanBeSkipped() && !ignoreTrustedSkip)) continue;
    for (int32_t j = 0; j < stage->GetObjectivesCount(); ++j) {
      const QuestObjective* objective = stage->GetObjective(j);
      if (objective->Data->HideInNotifications) continue;
      const bool wasPassed = i != oldProgress.CurrentStageIndex && objective->IsCompleted();
      if (!wasPassed && (newlyCompleted >> (j % 32) & 1)) continue;
      notifications.push_back(
          Notification::Create(std::make_shared<QuestNotification>(quest.DataId(), quest.Id,
                                                                   QuestNotificationType::ObjectiveCompleted, i, j),
                               false));
    }
  }
}

}  // namespace meta::QuestNotificationUtils
