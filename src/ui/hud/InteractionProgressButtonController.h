#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"

namespace ui {

class CountdownWithProgressController;

// A round button of the HUD that shows how long a reload or a repair still takes, and may cancel it.
class InteractionProgressButtonController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractionProgressButtonController)

  // `onCountdownFinished` isn't called when another interaction starts, or when this one is reset before its end.
  void StartInteraction(float timeLeft, bool canBeCanceled, std::function<void()> onCountdownFinished = {});
  void ResetInteraction();
  void SetWantsToInteractVisible(bool value) const;

  void OnCreate() override;

 private:
  void OnCountdownFinished();

  engine::Ref<CountdownWithProgressController> _progress;
  engine::Ref<BaseView> _cancelButtonView;
  engine::Ref<BaseView> _wantsToInteract;  // visible while nothing runs; may be null
  std::function<void()> _onCountdownFinished;
};

}  // namespace ui
