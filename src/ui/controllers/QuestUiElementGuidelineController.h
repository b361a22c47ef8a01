#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "ui/controllers/AbstractController.h"

namespace ui {

// The simplest element that a guideline can mark: its view is shown while the guideline points at the element. The view
// belongs on a child object, since guidelines can't find hidden elements.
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
