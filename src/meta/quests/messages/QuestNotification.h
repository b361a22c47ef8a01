#pragma once

#include <cstdint>
#include <optional>

#include "core/events/NotificationData.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace meta {

enum class QuestNotificationType : uint8_t {
  NewQuest = 0,  // available, or accepted automatically
  ObjectiveCompleted = 1,
  Completed = 2,
  CanGiveItem = 3,       // the player has items for the quest
  ObjectiveChanged = 4,  // has made progress, but isn't complete
  Max = 5                // the number of types
};
void Describe(engine::TypeBuilder<QuestNotificationType>& t);

// A quest has changed.
class QuestNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(QuestNotification)
  QuestNotification() = default;
  QuestNotification(const core::UniqueId& questDataId, const core::UniqueId& questId, QuestNotificationType type,
                    int32_t stageIndex = 0, int32_t objectiveIndex = 0)
      : QuestDataId(questDataId),
        QuestId(questId),
        Type(type),
        StageIndex(stageIndex),
        ObjectiveIndex(objectiveIndex) {}

  core::UniqueId QuestDataId;
  core::UniqueId QuestId;
  QuestNotificationType Type = QuestNotificationType::NewQuest;
  // 0 for changes that aren't about an objective.
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;

  // Ignores the type of the change.
  bool Equals(const core::INotificationData& other) const override;

  bool CompareData(QuestNotificationType type) const { return Type == type; }
  // Accepts the id of the active quest, and that of its data.
  bool CompareData(const core::UniqueId& questId) const { return QuestId == questId || QuestDataId == questId; }
};

// Shows the player a text in a message box.
class ShowMessageBoxNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(ShowMessageBoxNotification)
  std::optional<core::LocalizedReference> Message;

  // A notification without a message equals no other one, not even itself.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
