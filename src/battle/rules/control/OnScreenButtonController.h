#pragma once

#include "battle/rules/input/TouchControls.h"
#include "battle/rules/zones/QuestGuidelineElements.h"

namespace battle {

// A button of a touch screen that can be held. Guidelines of quests can mark and forbid it, if its object has an id for
// them.
class OnScreenButtonController final : public TouchControl, public IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(OnScreenButtonController)
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

  void OnAddToGuidelineManager(IQuestGuidelineManager* manager) override { _questGuidelineManager = manager; }
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override { return &Object(); }
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

 private:
  engine::Ref<engine::SceneObject> _guidelineView;  // shown while a guideline marks the button; may be null
  IQuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace battle
