#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/controllers/AbstractController.h"

namespace ui {

// The smallest element that a guideline can mark: its view is shown while the guideline points at it. The view belongs
// on an object below, since hidden elements can't be found.
class QuestUiElementGuidelineController final : public GenericController<BaseView>,
                                                public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(QuestUiElementGuidelineController)

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override { return &Object(); }
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData*) override {
    SetVisible(visible);
  }
};

}  // namespace ui
