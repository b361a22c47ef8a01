#include "ui/controllers/ButtonController.h"

#include "engine/ui/Label.h"
#include "ui/framework/UiStyleConfigType.h"

namespace ui {

void ButtonController::Describe(engine::TypeBuilder<ButtonController>& t) {
  t.Base<AbstractController>().Mark(engine::Requires::kSiblings, {&engine::Button::StaticType()});
  t.Field("_view", &ButtonController::_view);
  t.Field("_nameLabel", &ButtonController::_nameLabel);
  t.Field("_fadeAnimation", &ButtonController::_fadeAnimation);
  t.Field("_busyIndicator", &ButtonController::_busyIndicator);
  t.Field("_alertView", &ButtonController::_alertView);
  t.Field("_disableOverlay", &ButtonController::_disableOverlay);
  t.Field("_styleController", &ButtonController::_styleController);
  t.Method("SetStyle", &ButtonController::SetStyle);
}

void ButtonController::OnCreate() {
  OnClick().Add(&Button(), [this] {  // not under the own name, by which others subscribe and leave
    if (!_onClickAsyncHandler) return;
    SetOperationInProgress(true);
    _onClickAsyncHandler().Then(*this, [this](const auto&) { SetOperationInProgress(false); });
  });
}

void ButtonController::SetName(const engine::LocalizedString& name, bool animate) {
  const uint32_t formerName = std::exchange(_nameHash, name.Hash());
  const auto apply = [this, name] {
    if (engine::LocalizedText* label = _nameLabel.Get()) label->SetString(name);
  };
  if (animate && formerName && formerName != _nameHash) return _fadeAnimation.Play(apply);
  _fadeAnimation.ForceShow();
  apply();
}

void ButtonController::SetOperationInProgress(bool inProgress) const {
  SetInteractable(!inProgress);
  BaseView* indicator = _busyIndicator.Get();
  if (!indicator) return;
  indicator->SetVisible(inProgress);
  if (const engine::LocalizedText* label = _nameLabel.Get()) label->Find<engine::Label>()->SetEnabled(!inProgress);
}

void ButtonController::SetAlertVisible(bool visible) const {
  if (BaseView* alert = _alertView.Get()) alert->SetVisible(visible);
}

void ButtonController::SetDisableOverlayVisible(bool visible) const {
  if (BaseView* overlay = _disableOverlay.Get()) overlay->SetVisible(visible);
}

}  // namespace ui
