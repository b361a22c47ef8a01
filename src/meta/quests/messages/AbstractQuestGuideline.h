#pragma once

#include <cstdint>
#include <memory>

#include "core/events/NotificationData.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"

namespace meta {

// The objective to which a guideline belongs.
struct QuestGuidelineInfo {
  core::UniqueId QuestDataId;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
  bool IsFollowGuidelineRequired = false;  // the player may do nothing else

  // Compares the objectives.
  bool DeepEquals(const QuestGuidelineInfo& other) const {
    return QuestDataId == other.QuestDataId && QuestId == other.QuestId && StageIndex == other.StageIndex &&
           ObjectiveIndex == other.ObjectiveIndex;
  }
};

// A guideline in the design data of a quest tells where the player has to look or tap for an objective. While the
// objective is active, the client makes an alert of the guideline, and the screens highlight its target. The kinds are
// in QuestGuidelines.h.
class AbstractQuestGuideline {
 public:
  ENGINE_TYPE(AbstractQuestGuideline)
  virtual ~AbstractQuestGuideline() = default;

  // Replaces the objective's message to players who do something else.
  bool OverrideFollowGuidelineMessage = false;
  core::LocalizedReference FollowGuidelineLocalizedMessage;

  virtual std::shared_ptr<const core::INotificationData> CreateNotificationData(
      const QuestGuidelineInfo& info) const = 0;
};

}  // namespace meta
