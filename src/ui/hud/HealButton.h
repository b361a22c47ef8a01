#pragma once

#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class CanvasGroup;
}
namespace items {
class Item;
}

namespace ui {

class InteractionProgressButtonController;
class ItemView;

// A button of the HUD that repairs the body with the item that it shows. A part of InGameHudView.
class HealButton {
 public:
  ENGINE_RECORD(HealButton)

  void InitializeFrom(battle::IPhotoStudio& photoStudio) { _photoStudio = &photoStudio; }

  // The item with which the button would repair; null without a usable one, which dims the button.
  void SetStatus(bool isVisible, const items::Item* item);
  void SetInteraction(float timeLeft, bool canBeCanceled);
  void ResetInteraction();

 private:
  engine::Ref<engine::SceneObject> _repairBlinking;
  engine::Ref<engine::SceneObject> _repairIcon;
  engine::Ref<ItemView> _repairItemView;
  engine::Ref<engine::SceneObject> _repairButton;
  engine::Ref<InteractionProgressButtonController> _repairProgress;
  engine::Ref<engine::CanvasGroup> _canvasGroup;  // a dark cover
  battle::IPhotoStudio* _photoStudio = nullptr;
  bool _isInUse = false;  // the shown kit, which is dark meanwhile
  bool _inProgress = false;
};

}  // namespace ui
