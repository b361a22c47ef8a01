/*
 * Keeps a stack of the screens shown above the base canvas, and the background, message boxes and
 * input that depend on it. Show moves a controller's object to the modal or overlay canvas and
 * pushes an entry; the last entry is in front. A screen closes by becoming invisible: UpdateModals
 * notices this in a later update, puts the object back and brings the next entry forward. Once the
 * stack is empty and the background has gone, AllPopupMessageClosedEventArgs is published.
 * UpdateInput must run after each change of the stack or the locks.
 */
#include "ui/screens/UiManager.h"

#include <ranges>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/rules/input/InputManager.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/events/EventManager.h"
#include "engine/locale/LocalizedString.h"
#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/UiTweens.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/controllers/HintBoxController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/StockControllers.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/screens/KeyButton.h"
#include "ui/screens/UiEvents.h"

namespace ui {

// Moves a screen to another parent. A rectangle that stretches with its parent keeps its distances from the edges.
static void MoveTo(engine::SceneObject& object, engine::SceneObject& parent, bool keepWorldPosition) {
  engine::RectTransform* rect = engine::RectTransform::Of(object);
  // Read before the change of parent, which can alter both values.
  const engine::Vec2 size = rect->SizeDelta(), position = rect->AnchoredPosition();
  object.SetParent(&parent, keepWorldPosition);
  rect->SetLocalScale(engine::Vec3::One());
  engine::Vec2 newSize = rect->SizeDelta(), newPosition = rect->AnchoredPosition();
  for (const engine::Axis axis : {engine::Axis::X, engine::Axis::Y}) {
    // Only an axis whose anchors span the whole parent, from 0 to 1, gets its old values back. A
    // size delta of -84 then still means 84 units less than the parent, whatever the new parent's
    // height. With both anchors at 0.5, the values after the move stay.
    if (Along(rect->AnchorMin(), axis) > 0 || Along(rect->AnchorMax(), axis) < 1) continue;
    Along(newSize, axis) = Along(size, axis);
    Along(newPosition, axis) = Along(position, axis);
  }
  rect->SetSizeDelta(newSize);
  rect->SetAnchoredPosition(newPosition);
}

void UiManager::Describe(engine::TypeBuilder<UiManager>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
  t.Field("_baseCanvas", &UiManager::_baseCanvas);
  t.Field("_overlayCanvas", &UiManager::_overlayCanvas);
  t.Field("_modalCanvas", &UiManager::_modalCanvas);
  t.Field("_loadingOverlay", &UiManager::_loadingOverlay);
  t.Field("_loadingLocalizedString", &UiManager::_loadingLocalizedString);
  t.Field("_modalFade", &UiManager::_modalFade);
  t.Field("_hiddenBuffer", &UiManager::_hiddenBuffer);
  t.Field("_messageBoxTemplate", &UiManager::_messageBoxTemplate);
  t.Field("_uiCamera", &UiManager::_uiCamera);
  t.Field("_useCameraStack", &UiManager::_useCameraStack);
  t.Field("_overlayBackgroundOpacity", &UiManager::_overlayBackgroundOpacity);
  t.Field("_fadeDuration", &UiManager::_fadeDuration);
}

void UiManager::OnCreate() {
  _modalCanvas->Object().SetActive(false);
  // The buffer stays inactive, so a screen parked below it disappears while its controller still
  // counts as open.
  _hiddenBuffer->SetActive(false);
}

void UiManager::InjectFrom(engine::Scope& scope) {
  _container = &scope;
  scope.Get(_inputManager, _eventManager);
  // Events and other callers of SetInputEnabled share one count of locks, so each disabling event
  // needs an enabling one.
  _eventManager->Subscribe<meta::SetInputEnabledEventArgs>(
      [this](const auto& eventArgs) { SetInputEnabled(eventArgs.Enabled); }, this);
  _unopenedAddresses = engine::AddressNotOpened().Subscribe([this](const std::string& address) {
    engine::LocalizedString message("Constants", "address-not-opened");
    message.Variables().Set("address", std::make_shared<engine::StringVariable>(address));
    ShowMessageBox({.Message = message}, {});
  });
}

// Can run twice, since OnDestroy calls it again. The members are therefore emptied as they are
// released.
void UiManager::Shutdown() {
  _unopenedAddresses.End();
  SetCameraManager(nullptr);
  if (core::EventManager* eventManager = std::exchange(_eventManager, nullptr)) eventManager->UnsubscribeByKey(this);
  _container = nullptr;
  _inputManager = nullptr;
  // Only boxes waiting for reuse are destroyed here. Some may already be gone, hence the check.
  for (const auto& box : std::exchange(_freeMessageBoxes, {}))
    if (box) engine::Destroy(&box->Object());
}

void UiManager::OnDestroy() {
  Shutdown();
  _baseCanvas = _overlayCanvas = _modalCanvas = nullptr;  // an InputLock can end after the canvases are gone
}

engine::Canvas& UiManager::BaseCanvas() const {
  return *_baseCanvas;
}

bool UiManager::HasModal() const {
  // Only the entry in front counts: with an overlay in front of a modal screen, this is false.
  return !_modals.empty() && _modals.back().TargetCanvas.Get() == _modalCanvas.Get();
}

bool UiManager::IsModalCanvasVisible() const {
  // Can stay true after HasModal turns false, because the canvas remains active until the
  // background has faded out.
  return _modalCanvas->Object().IsActiveSelf();
}

// --- Cameras

void UiManager::SetCameraManager(battle::ICameraManager* cameraManager) {
  if (_cameraManager) {
    // Must come while the former camera manager is still set. Otherwise _isFullScreen would stay
    // true, and the same request to the next manager would be skipped as unchanged.
    SetFullScreenViewIsVisible(false);
    _cameraManager->CleanupUiCamera();
  }
  _cameraManager = cameraManager;
  if (!cameraManager) return;
  cameraManager->RegisterUiCamera(*_uiCamera);
  cameraManager->EnableUiCameraStack(_useCameraStack);
}

void UiManager::SetFullScreenViewIsVisible(bool fullScreen) {
  // Without a camera manager the request is dropped and not remembered. Repeating the current
  // value makes no call.
  if (_cameraManager && std::exchange(_isFullScreen, fullScreen) != fullScreen)
    _cameraManager->SetUiCameraShowingFullScreenUi(fullScreen);
}

// --- Modal screens

void UiManager::ShowModal(AbstractController& controller, std::optional<float> backgroundOpacity,
                          bool keepWorldPosition) {
  const float opacity = backgroundOpacity.value_or(_overlayBackgroundOpacity);
  Show(controller, _modalCanvas, opacity, keepWorldPosition);
  // Must follow Show: with an empty stack, ShowBackground would take this for the end of all modal
  // screens and publish their closing.
  ShowBackground(opacity, false);
}

void UiManager::ShowModalWithFade(AbstractController& controller, std::optional<float> backgroundOpacity,
                                  bool keepWorldPosition) {
  const float opacity = backgroundOpacity.value_or(_overlayBackgroundOpacity);
  Show(controller, _modalCanvas, opacity, keepWorldPosition);
  ShowBackground(opacity, true);
}

void UiManager::ShowOverlay(AbstractController& controller, bool keepWorldPosition) {
  // An overlay has no background of its own. The 0 is used when a screen in front of it closes and
  // UpdateModals sets the background for the overlay.
  Show(controller, _overlayCanvas, 0, keepWorldPosition);
}

void UiManager::ShowModalWithoutRegistration(AbstractController& controller, bool keepWorldPosition) {
  // No entry is pushed, so UpdateModals neither notices the closing nor puts the object back, and
  // the input doesn't switch to the modal canvas.
  MoveTo(controller.Object(), _modalCanvas->Object(), keepWorldPosition);
  controller.SetVisible(true);
}

void UiManager::Show(AbstractController& controller, const engine::Ref<engine::Canvas>& canvas, float backgroundOpacity,
                     bool keepWorldPosition) {
  engine::SceneObject& object = controller.Object();
  const engine::RectTransform& rect = *engine::RectTransform::Of(object);
  // Recorded before the object moves, because Restore needs its original parent and rectangle.
  Modal modal{&controller,          object.Parent(), rect.SizeDelta(), rect.AnchoredPosition(),
              rect.LocalRotation(), canvas,          backgroundOpacity};
  // A report waits behind a message box, which would otherwise come back long after it has been forgotten.
  if (canvas.Get() == _overlayCanvas.Get() && HasModal() && engine::As<MessageBox>(_modals.back().Controller.Get())) {
    object.SetParent(_hiddenBuffer.Get(), false);
    modal.IsHidden = true;
    // With A and a message box on the stack, the report goes between them: A, report, box. The box
    // stays in front. After it closes, UpdateModals finds the report hidden and moves it to the
    // overlay canvas. The report is made visible now, or it would count as closed by then.
    _modals.insert(_modals.end() - 1, std::move(modal));
    return controller.SetVisible(true);
  }
  MoveTo(object, canvas->Object(), keepWorldPosition);
  if (!_modals.empty()) {
    Modal& covered = _modals.back();
    AbstractController* former = covered.Controller.Get();
    // A screen that is shown again while in front must not be parked, since it has just been moved
    // to the canvas. One that has already become invisible is left for UpdateModals to put back.
    if (former && former != &controller && former->IsVisible()) {
      former->Object().SetParent(_hiddenBuffer.Get(), false);
      covered.IsHidden = true;
    }
  }
  // Pushed before the controller becomes visible, so that a screen it opens in doing so is placed
  // above it.
  _modals.push_back(std::move(modal));
  _modalCanvas->Object().SetActive(canvas.Get() == _modalCanvas.Get());
  canvas->Object().SetActive(true);
  controller.SetVisible(true);
  UpdateInput();
}

void UiManager::Restore(const Modal& modal) {
  engine::SceneObject& object = modal.Controller->Object();
  // The parent comes first, because the size and position below are relative to it. UpdateModals
  // calls this only if the controller still exists.
  object.SetParent(modal.Parent.Get(), false);
  engine::RectTransform& rect = *engine::RectTransform::Of(object);
  rect.SetSizeDelta(modal.SizeDelta);
  rect.SetAnchoredPosition(modal.AnchoredPosition);
  rect.SetLocalRotation(modal.LocalRotation);
}

void UiManager::ShowLoading(const engine::LocalizedString& message) {
  ShowModal(*_loadingOverlay, {}, true);
  _loadingLocalizedString->SetString(message);
}

void UiManager::HideLoading() {
  // Only hides the overlay; its entry leaves the stack in UpdateModals, once it is in front.
  _loadingOverlay->SetVisible(false);
}

bool UiManager::IsAbleToDisplayMessage() const {
  const AbstractController* front = _modals.empty() ? nullptr : _modals.back().Controller.Get();
  // Only the entry in front is checked. Other kinds of modal screens there don't hold a message
  // back.
  return !engine::As<MessageBox>(front) && !engine::As<HintBoxController>(front) && !engine::As<EmptyController>(front);
}

void UiManager::OnUpdate() {
  UpdateModals();
  PressKeyButtons();  // last: a modal screen that closes now keeps the key from the other screens until the next frame
}

// Removes at most one entry per update. If B closes above A, this update removes B and activates
// A's canvas, and the next one moves A out of the hidden buffer. If A has closed in the meantime,
// it is removed then without being shown again.
void UiManager::UpdateModals() {
  if (_modals.empty()) return;
  Modal& front = _modals.back();
  AbstractController* controller = front.Controller.Get();
  if (controller && controller->IsVisible()) {
    if (std::exchange(front.IsHidden, false)) controller->Object().SetParent(&front.TargetCanvas->Object(), false);
    return;
  }
  // Taken out before pop_back, which ends the life of the entry that front refers to.
  const Modal closed = std::move(front);
  _modals.pop_back();
  // The controller may have been destroyed while it was open. Then there is nothing to put back,
  // but the entry still has to go.
  if (controller) Restore(closed);
  if (!_modals.empty()) {
    // Off first, then on: both entries may use the same canvas, which the reverse order would
    // leave inactive. With an empty stack, the canvas stays active for the fade and FinishModals
    // deals with it.
    closed.TargetCanvas->Object().SetActive(false);
    _modals.back().TargetCanvas->Object().SetActive(true);
  }
  UpdateInput();
  // The background changes in the way last chosen, so after ShowModalWithFade it also fades out.
  ShowBackground(_modals.empty() ? 0 : _modals.back().BackgroundOpacity, _fadeIsActivated);
}

void UiManager::ShowBackground(float opacity, bool fadeEnabled) {
  // A fade-out that is still running would end in FinishModals, and switch off the canvas below a
  // screen that has opened since.
  _fadeAnimation.Kill();
  _fadeIsActivated = fadeEnabled;
  if (!fadeEnabled) {
    _modalFade->SetAlpha(opacity);
    if (_modals.empty()) FinishModals();
    return;
  }
  _fadeAnimation = FadeTo(*_modalFade, opacity, _fadeDuration).SetEase(engine::Ease::OutQuad);
  // With an empty stack, the end is announced only after the fade, so listeners hear of it
  // _fadeDuration later than without one.
  if (_modals.empty()) _fadeAnimation.OnDone([this] { FinishModals(); });
}

void UiManager::FinishModals() {
  _modalCanvas->Object().SetActive(false);
  _fadeIsActivated = false;
  // After Shutdown there is no event manager, but a fade can still finish.
  if (_eventManager) _eventManager->Publish(AllPopupMessageClosedEventArgs());
}

// --- Message boxes

MessageBox& UiManager::ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration,
                                      std::function<void()> confirm, bool showCancelButton,
                                      std::function<void()> cancel, bool showCloseButton, std::function<void()> close) {
  return ShowMessageBox(messageConfiguration, {}, std::move(confirm), showCancelButton, {}, std::move(cancel),
                        showCloseButton, std::move(close));
}

MessageBox& UiManager::ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration,
                                      const std::optional<engine::LocalizedString>& confirmText,
                                      std::function<void()> confirm, bool showCancelButton,
                                      const std::optional<engine::LocalizedString>& cancelText,
                                      std::function<void()> cancel, bool showCloseButton, std::function<void()> close) {
  const battle::MessageBoxConfiguration& c = messageConfiguration;
  MessageBox& box = TakeMessageBox();
  box.SetMessage(c);
  if (confirmText) box.SetConfirmButtonText(*confirmText);
  if (cancelText) box.SetCancelButtonText(*cancelText);
  using namespace ButtonScriptingEvents;
  // The caller, the configuration or an event for the button can each make the cancel or close
  // button appear. With both flags false, a configured cancel event still brings the button,
  // without which it couldn't be clicked. OnMessageClose puts the box on the free list, from which
  // TakeMessageBox gives it out again.
  box.SetCallbacks(
      {.Confirm = std::move(confirm),
       .ShowCancelButton = showCancelButton || c.ShowCancelButton || HasOnCancelEvents(c.OnButtonClickEvents),
       .Cancel = std::move(cancel),
       .ShowCloseButton = showCloseButton || c.ShowCloseButton || HasOnCloseEvents(c.OnButtonClickEvents),
       .Close = std::move(close),
       .ConfirmButtonStyle = c.ConfirmButtonStyleId,
       .CancelButtonStyle = c.CancelButtonStyleId,
       .OnMessageClose = [this, &box] { _freeMessageBoxes.emplace_back(&box); }});
  box.SetAdditionalCallbacks(c.OnButtonClickEvents);
  box.SetOpenUrlOnClick(c.OpenUrlOnConfirmClick ? c.OpenUrlOnConfirm : std::string(),
                        c.OpenUrlOnCancelClick ? c.OpenUrlOnCancel : std::string());
  // Without an override, ShowModalWithFade uses the manager's default opacity.
  ShowModalWithFade(box, c.OverrideBackgroundOpacity ? std::optional(c.BackgroundOpacity) : std::nullopt);
  return box;
}

MessageBox& UiManager::ShowMessageBox(const engine::LocalizedString& message, std::function<void()> confirm,
                                      bool showCancelButton, std::function<void()> cancel, bool showCloseButton,
                                      int32_t confirmButtonStyle, int32_t cancelButtonStyle) {
  battle::MessageBoxConfiguration configuration;
  configuration.Message = message;
  configuration.ConfirmButtonStyleId = confirmButtonStyle;
  configuration.CancelButtonStyleId = cancelButtonStyle;
  return ShowMessageBox(configuration, std::move(confirm), showCancelButton, std::move(cancel), showCloseButton, {});
}

void UiManager::ShowMessageBox(const std::string& message, std::function<void()> confirm, bool showCancelButton,
                               std::function<void()> cancel, bool showCloseButton, int32_t confirmButtonStyle,
                               int32_t cancelButtonStyle) {
  // The box is first set up with an empty localized text, and then gets the finished text
  // directly, without a lookup.
  ShowMessageBox(engine::LocalizedString(), std::move(confirm), showCancelButton, std::move(cancel), showCloseButton,
                 confirmButtonStyle, cancelButtonStyle)
      .SetMessage(message);
}

void UiManager::CloseMessageBoxes() const {
  // Other modal screens stay open. The entries of the boxes remain on the stack until UpdateModals
  // finds them closed.
  for (const Modal& modal : _modals)
    if (auto* box = engine::As<MessageBox>(modal.Controller.Get())) box->AutoCloseAt(engine::UtcTime());
}

MessageBox& UiManager::TakeMessageBox() {
  // The box that was freed last is used first. References to boxes destroyed in the meantime are
  // dropped on the way.
  while (!_freeMessageBoxes.empty()) {
    MessageBox* box = _freeMessageBoxes.back().Get();
    _freeMessageBoxes.pop_back();
    if (box) return *box;
  }
  // A new box starts below the base canvas, so that is also where Restore puts it after each use.
  engine::SceneObject* object = engine::Instantiate(*_messageBoxTemplate, &BaseCanvas().Object());
  if (_container) InjectScreen(*_container, *object);
  return *object->Find<MessageBox>();
}

// --- Input

void UiManager::SetInputEnabled(bool value) {
  // Locks are counted: after two calls with false, only the second call with true gives the input
  // back. A surplus true at 0 is ignored, so it can't cancel a later lock.
  if (!value) {
    ++_inputLocks;
  } else if (_inputLocks > 0) {
    --_inputLocks;
  }
  UpdateInput();
}

void UiManager::UpdateInput() const {
  if (!_baseCanvas || !_modalCanvas) return;
  // Without locks, a modal screen in front takes the input from the base canvas but not from the
  // overlay canvas. With an overlay in front, the base canvas has input too. A single lock stops
  // all three.
  _baseCanvas->SetReceivesInput(_inputLocks == 0 && !HasModal());
  _overlayCanvas->SetReceivesInput(_inputLocks == 0);
  _modalCanvas->SetReceivesInput(_inputLocks == 0 && HasModal());  // its background covers the screens while it fades
}

void UiManager::PressKeyButtons() {
  _hasPressedKeyButton = false;
  if (!_inputManager) return;
  const engine::InputActionMap& keys = _inputManager->InputActions().GameplayUI.Get();
  // Close is tried before Confirm, and one pressed button ends the search, so a frame with both
  // keys presses only one.
  for (const engine::InputAction* action : {keys.Find("Close"), keys.Find("Confirm")}) {
    if (!action->TriggeredThisFrame()) continue;
    const std::vector<KeyButton*> buttons = Object().FindAllBelow<KeyButton>();
    // A button that refuses the key passes it on to the next one behind it.
    for (const KeyButton* button : std::views::reverse(buttons))  // the last object is in front
      if (button->TryPress(*action)) {
        _hasPressedKeyButton = true;
        return;
      }
  }
}

}  // namespace ui
