#pragma once

#include "battle/client/loading/ILoadingTransitionController.h"
#include "engine/tasks/Task.h"
#include "ui/controllers/TransitionController.h"

namespace engine {
class Graphic;
}

namespace ui {

class LoadingHintController;

// The loading screen. It blocks all input. When it fades out, it can unblock the input shortly before it is gone.
class LoadingTransitionController final : public GenericController<BaseView>,
                                          public battle::ILoadingTransitionController {
 public:
  ENGINE_TYPE(LoadingTransitionController)

  bool IsVisible() const override { return AbstractController::IsVisible(); }
  using AbstractController::SetVisible;
  void SetVisible(bool visible, bool animated, bool shouldUnlockInput) override;

 private:
  void ShowContent(bool visible) const;
  void Leave(bool shouldUnlockInput);
  engine::Task<> UnlockInput();

  engine::Ref<BaseView> _loadingTransitionView;  // the picture
  engine::Ref<TransitionController> _fadeTransition;
  engine::Ref<LoadingHintController> _hintController;
  engine::Ref<engine::Graphic> _raycastBlock;
  float _unlockInputDelay = 1;  // seconds after the loading screen has covered everything
  bool _isLeaving = false;
  engine::Task<> _unlocking;
};

}  // namespace ui
