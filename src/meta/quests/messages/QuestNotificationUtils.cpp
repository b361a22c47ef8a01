/*
 * Turns a quest's advance from one stage to a later one into notifications, appended to a list
 * that the caller owns. The old and the new progress are compared first, then the stages between
 * them are walked and filtered, and AddNotification wraps each objective that remains.
 */
#include "meta/quests/messages/QuestNotificationUtils.h"

namespace meta::QuestNotificationUtils {

void AddNotification(std::vector<Notification>& notifications, const Quest& quest,
                     QuestNotificationType notificationType, int32_t stageIndex, int32_t objectiveIndex) {
  notifications.push_back(Notification::Create(
      std::make_shared<QuestNotification>(quest.DataId(), quest.Id, notificationType, stageIndex, objectiveIndex),
      false));
}

void CreateQuestNotifications(const Quest& quest, std::vector<Notification>& notifications,
                              const QuestProgress& oldProgress, const QuestProgress& currentProgress,
                              bool ignoreTrustedSkip) {
  if (!currentProgress.IsStageChanged(oldProgress)) return;
  // A bit is new when it is set now and wasn't before, in either pair of masks: old 0b001 and
  // current 0b011 give 0b010.
  const uint32_t newlyCompleted = (currentProgress.StageCompletedObjectives & ~oldProgress.StageCompletedObjectives) |
                                  (currentProgress.StageCompletedObjectivesForNotifications &
                                   ~oldProgress.StageCompletedObjectivesForNotifications);
  // The range leaves out the current stage: going from stage 1 to 3 visits 1 and 2. A move
  // backwards visits nothing.
  for (int32_t i = oldProgress.CurrentStageIndex; i < currentProgress.CurrentStageIndex; ++i) {
    const AbstractQuestStage* stage = quest.GetStage(i);
    if (!stage || (stage->IsStageTrusted() && stage->CanBeSkipped() && !ignoreTrustedSkip)) continue;
    for (int32_t j = 0; j < stage->GetObjectivesCount(); ++j) {
      const QuestObjective* objective = stage->GetObjective(j);
      if (objective->Data->HideInNotifications) continue;
      const bool wasPassed = i != oldProgress.CurrentStageIndex && objective->IsCompleted();
      if (!wasPassed && (newlyCompleted >> (j % 32) & 1)) continue;
      AddNotification(notifications, quest, QuestNotificationType::ObjectiveCompleted, i, j);
    }
  }
}

}  // namespace meta::QuestNotificationUtils
