#pragma once

#include <cstdint>
#include <memory>

#include "core/events/NotificationData.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace meta {

// The objective that a guideline belongs to.
struct QuestGuidelineInfo {
  core::UniqueId QuestDataId;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  bool IsFollowGuidelineRequired = false;  // the player may do nothing else

  // Whether it is the same objective.
  bool DeepEquals(const QuestGuidelineInfo& other) const {
    return QuestDataId == other.QuestDataId && QuestId == other.QuestId && StageIndex == other.StageIndex &&
           ObjectiveIndex == other.ObjectiveIndex;
  }
};

// Tells in a quest's design data where the player has to look, or what to tap, to move an objective on. While the
// objective is active the client makes an alert of it, and the screens highlight what it points at. The kinds are in
// QuestGuidelines.h.
class AbstractQuestGuideline {
 public:
  ENGINE_TYPE(AbstractQuestGuideline)
  virtual ~AbstractQuestGuideline() = default;

  // What a player is told who does something else, instead of the objective's own message.
  bool OverrideFollowGuidelineMessage = false;
  core::LocalizedReference FollowGuidelineLocalizedMessage;

  virtual std::shared_ptr<const core::INotificationData> CreateNotificationData(
      const QuestGuidelineInfo& info) const = 0;
};

}  // namespace meta
