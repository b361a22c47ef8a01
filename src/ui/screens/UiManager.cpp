#include "ui/screens/UiManager.h"

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/UiTweens.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/HintBoxController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/StockControllers.h"
#include "ui/screens/UiEvents.h"

namespace ui {

void UiManager::Describe(engine::TypeBuilder<UiManager>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
  t.Field("_baseCanvas", &UiManager::_baseCanvas);
  t.Field("_modalCanvas", &UiManager::_modalCanvas);
  t.Field("_modalFade", &UiManager::_modalFade);
  t.Field("_hiddenBuffer", &UiManager::_hiddenBuffer);
  t.Field("_messageBoxTemplate", &UiManager::_messageBoxTemplate);
  t.Field("_overlayBackgroundOpacity", &UiManager::_overlayBackgroundOpacity);
  t.Field("_fadeDuration", &UiManager::_fadeDuration);
}

void UiManager::OnCreate() {
  _modalCanvas.Get()->Object().SetActive(false);
  _hiddenBuffer.Get()->SetActive(false);
}

void UiManager::InjectFrom(engine::Scope& scope) {
  _eventManager = &scope.Get<core::EventManager>();
  _eventManager->Subscribe<meta::SetInputEnabledEventArgs>(
      [this](const auto& eventArgs) { SetInputEnabled(eventArgs.Enabled); }, this);
}

void UiManager::Shutdown() {
  if (core::EventManager* eventManager = std::exchange(_eventManager, nullptr)) eventManager->UnsubscribeByKey(this);
}

void UiManager::OnDestroy() {
  Shutdown();
  _baseCanvas = _modalCanvas = nullptr;  // they can be freed before the last lock is
}

engine::Canvas& UiManager::BaseCanvas() const {
  return *_baseCanvas.Get();
}

bool UiManager::IsModalCanvasVisible() const {
  return _modalCanvas.Get()->Object().IsActiveSelf();
}

// --- Modal screens

void UiManager::ShowModal(AbstractController& controller, std::optional<float> backgroundOpacity) {
  engine::SceneObject& object = controller.Object();
  if (!_modals.empty()) {
    Modal& covered = _modals.back();
    AbstractController* former = covered.Controller.Get();
    if (former && former != &controller && former->IsVisible()) {
      former->Object().SetParent(_hiddenBuffer.Get(), false);
      covered.IsHidden = true;
    }
  }
  _modals.push_back({&controller, object.Parent(), backgroundOpacity.value_or(_overlayBackgroundOpacity)});
  object.SetParent(&_modalCanvas.Get()->Object(), false);
  _modalCanvas.Get()->Object().SetActive(true);
  controller.SetVisible(true);
  UpdateInput();
  ShowBackground(_modals.back().BackgroundOpacity);
}

void UiManager::ShowModalWithoutRegistration(AbstractController& controller) {
  controller.Object().SetParent(&_modalCanvas.Get()->Object(), false);
  controller.SetVisible(true);
}

bool UiManager::IsAbleToDisplayMessage() const {
  const AbstractController* front = _modals.empty() ? nullptr : _modals.back().Controller.Get();
  return !engine::As<MessageBox>(front) && !engine::As<HintBoxController>(front) && !engine::As<EmptyController>(front);
}

void UiManager::OnUpdate() {
  if (_modals.empty()) return;
  Modal& front = _modals.back();
  AbstractController* controller = front.Controller.Get();
  if (controller && controller->IsVisible()) {
    if (std::exchange(front.IsHidden, false)) controller->Object().SetParent(&_modalCanvas.Get()->Object(), false);
    return;
  }
  if (controller) controller->Object().SetParent(front.Parent.Get(), false);
  _modals.pop_back();
  ShowBackground(_modals.empty() ? 0 : _modals.back().BackgroundOpacity);
}

void UiManager::ShowBackground(float opacity) {
  _fadeAnimation.Kill();
  _fadeAnimation = FadeTo(*_modalFade.Get(), opacity, _fadeDuration);
  if (_modals.empty()) _fadeAnimation.OnDone([this] { FinishModals(); });
}

void UiManager::FinishModals() {
  _modalCanvas.Get()->Object().SetActive(false);
  UpdateInput();
  if (_eventManager) _eventManager->Publish(AllPopupMessageClosedEventArgs());
}

// --- Message boxes

void UiManager::ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration,
                               std::function<void()> confirm, bool showCancelButton, std::function<void()> cancel,
                               std::function<void()> close) {
  const auto withLink = [this](bool hasLink, const std::string& link, std::function<void()> callback) {
    if (!hasLink || link.empty()) return callback;
    return std::function<void()>([this, link, callback = std::move(callback)] {
      if (_eventManager) _eventManager->Publish(meta::OpenUrlButtonScriptingEventArgsArgs(link));
      if (callback) callback();
    });
  };
  const battle::MessageBoxConfiguration& c = messageConfiguration;
  MessageBox& box = TakeMessageBox();
  box.SetMessage(c);
  box.SetCallbacks({.Confirm = withLink(c.OpenUrlOnConfirmClick, c.OpenUrlOnConfirm, std::move(confirm)),
                    .ShowCancelButton = showCancelButton || c.ShowCancelButton,
                    .Cancel = withLink(c.OpenUrlOnCancelClick, c.OpenUrlOnCancel, std::move(cancel)),
                    .ShowCloseButton = close || c.ShowCloseButton,
                    .Close = std::move(close),
                    .OnMessageClose = [this, &box] { _freeMessageBoxes.emplace_back(&box); }});
  ShowModal(box, c.OverrideBackgroundOpacity ? std::optional(c.BackgroundOpacity) : std::nullopt);
}

MessageBox& UiManager::TakeMessageBox() {
  if (!_freeMessageBoxes.empty()) {
    MessageBox* box = _freeMessageBoxes.back().Get();
    _freeMessageBoxes.pop_back();
    if (box) return *box;
  }
  engine::SceneObject* object = engine::Instantiate(*_messageBoxTemplate, &BaseCanvas().Object());
  return *object->Find<MessageBox>();
}

// --- Input

void UiManager::SetInputEnabled(bool value) {
  if (!value) {
    ++_inputLocks;
  } else if (_inputLocks > 0) {
    --_inputLocks;
  }
  UpdateInput();
}

void UiManager::UpdateInput() const {
  if (!_baseCanvas || !_modalCanvas) return;
  _baseCanvas.Get()->SetReceivesInput(_inputLocks == 0 && !IsModalCanvasVisible());
  _modalCanvas.Get()->SetReceivesInput(_inputLocks == 0);
}

}  // namespace ui
