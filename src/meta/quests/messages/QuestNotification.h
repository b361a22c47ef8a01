#pragma once

#include <cstdint>
#include <optional>

#include "core/events/NotificationData.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace meta {

enum class QuestNotificationType : uint8_t {
  NewQuest = 0,  // it can be accepted, or was accepted by itself
  ObjectiveCompleted = 1,
  Completed = 2,
  CanGiveItem = 3,       // the player has what the quest giver wants
  ObjectiveChanged = 4,  // made progress, and isn't complete
  Max = 5                // how many there are
};
void Describe(engine::TypeBuilder<QuestNotificationType>& t);

// Something has happened to a quest.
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
  // 0 when it isn't about an objective.
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;

  // Whatever happened there.
  bool Equals(const core::INotificationData& other) const override;

  bool CompareData(QuestNotificationType type) const { return Type == type; }
  // Takes the quest's own id and that of its data.
  bool CompareData(const core::UniqueId& questId) const { return QuestId == questId || QuestDataId == questId; }
};

// Shows the player a text in a message box.
class ShowMessageBoxNotification final : public core::INotificationData {
 public:
  ENGINE_TYPE(ShowMessageBoxNotification)
  std::optional<core::LocalizedReference> Message;

  // Without a message it equals nothing, not even itself.
  bool Equals(const core::INotificationData& other) const override;
};

}  // namespace meta
