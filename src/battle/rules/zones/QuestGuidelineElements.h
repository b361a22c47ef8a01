#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {
class SceneObject;
}
namespace meta {
class AbstractQuestGuidelineNotificationData;
}

// How buttons, tabs, lists and other elements of the screen take part in the guidelines of quests: a guideline marks
// the element that the player is to use next, and may forbid all others until he has. The manager of guidelines lives
// above the elements, in `ui/guidance`; touch buttons lie below it.
namespace battle {

// The questions that an element asks the manager of guidelines.
class IQuestGuidelineManager {
 public:
  virtual ~IQuestGuidelineManager() = default;

  // Whether the player may use the element now. If not, and `showFollowGuidelineMessage` is set, he is told what to do
  // instead.
  virtual bool IsCorrectGuidelineUiElementInteraction(const engine::SceneObject* touched,
                                                      bool showFollowGuidelineMessage) = 0;
};

// An element that a guideline can mark: a component beside the one that gives the element its id.
class IQuestUiElementGuidelineController {
 public:
  ENGINE_INTERFACE(IQuestUiElementGuidelineController)

  // Comes when the element is first seen by the manager, and with null when it no longer counts.
  virtual void OnAddToGuidelineManager(IQuestGuidelineManager* manager) = 0;

  virtual engine::SceneObject* GetElementObject() = 0;

  // What the player must touch to follow the guideline; null when that can't be told. A list names one of its rows.
  virtual engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() = 0;

  // `notification` tells which guideline is shown; null when hiding.
  virtual void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) = 0;
};

}  // namespace battle
