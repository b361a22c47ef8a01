#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {
class SceneObject;
}
namespace meta {
class AbstractQuestGuidelineNotificationData;
}

// How buttons, tabs, lists and other elements of the screen take part in the guidelines of quests. A guideline marks
// the element that the player has to use next, and may forbid all others until then. The manager of guidelines is above
// the elements, in `ui/guidance`; touch buttons lie below it.
namespace battle {

// The functions of the manager of guidelines that elements use.
class IQuestGuidelineManager {
 public:
  virtual ~IQuestGuidelineManager() = default;

  // Whether the player may use the element `touched` now. If not, and `showFollowGuidelineMessage` is set, tells the
  // player what to do instead.
  virtual bool IsCorrectGuidelineUiElementInteraction(const engine::SceneObject* touched,
                                                      bool showFollowGuidelineMessage) = 0;
};

// An element that a guideline can mark: a component beside the one that gives the element its id.
class IQuestUiElementGuidelineController {
 public:
  ENGINE_INTERFACE(IQuestUiElementGuidelineController)

  // Called when the manager finds the element, and with null when the element no longer counts.
  virtual void OnAddToGuidelineManager(IQuestGuidelineManager* manager) = 0;

  virtual engine::SceneObject* GetElementObject() = 0;

  // The object that the player must touch to follow the guideline; null when unknown. A list returns one of its rows.
  virtual engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() = 0;

  // `notification` tells which guideline is shown; null when hiding.
  virtual void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) = 0;
};

}  // namespace battle
