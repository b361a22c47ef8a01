#pragma once

#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/FadeAnimation.h"
#include "ui/framework/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}

namespace ui {

// The button of all screens, on the object that takes the click.
class ButtonController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ButtonController)

  engine::EventList& OnClick() const { return Button().OnClick(); }
  void SetInteractable(bool interactable) const { Button().SetInteractable(interactable); }
  // As if the player did.
  void Click() const { Button().Click(); }

  // What a click begins. The button is busy until the task has ended, however it does.
  void SetAsyncOnClickHandler(std::function<engine::Task<>()> handler) { _onClickAsyncHandler = std::move(handler); }

  // Animated, the former name makes way for another one.
  void SetName(const engine::LocalizedString& name, bool animate = false);
  // Not to be clicked, and showing instead of its name that something is under way.
  void SetOperationInProgress(bool inProgress) const;
  // One of the looks that its template has for it; templates may call it, too.
  void SetStyle(UiStyle style) { _styleController.SetValue(style); }
  void SetAlertVisible(bool visible) const;
  void SetDisableOverlayVisible(bool visible) const;

  void OnCreate() override;

 private:
  engine::Button& Button() const { return *Find<engine::Button>(); }

  engine::Ref<engine::LocalizedText> _nameLabel;
  FadeAnimation _fadeAnimation;  // of the name
  uint32_t _nameHash = 0;        // of the one that was set last
  engine::Ref<BaseView> _busyIndicator;
  engine::Ref<BaseView> _alertView;
  engine::Ref<BaseView> _disableOverlay;
  UiStyleConfig<UiStyle, ColorButtonStylePresetAsset> _styleController;
  std::function<engine::Task<>()> _onClickAsyncHandler;
};

}  // namespace ui
