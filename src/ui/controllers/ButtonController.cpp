/*
 * Turns the clicks of a Button into the controller's own events and shows its name, icon, busy
 * state, alert and guideline. OnButtonClicked drops clicks made during a drag or refused by the
 * guideline manager, then starts the asynchronous handler, if there is one, and raises _onClick.
 * OnPointer sees pointer clicks as well, to report those on a button that can't be pressed.
 * Whether it can be pressed follows from two flags, _isInteractable and _isOperationInProgress,
 * which are kept apart so that neither overwrites the other.
 */
#include "ui/controllers/ButtonController.h"

#include "engine/anim/ClipPlayer.h"
#include "engine/process/FrameClock.h"
#include "engine/ui/Label.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

namespace {

// Plays an animation from its start, or stops it there.
void Restart(const engine::Ref<engine::ClipPlayer>& animation, bool isPlaying) {
  // Stopping also begins with Play: Sample then applies the pose of the clip's start, and StopAll
  // leaves the object in it. With StopAll alone it would stay wherever the animation had got to.
  engine::ClipPlayer* player = animation.Get();
  if (!player || !player->Play() || isPlaying) return;
  player->Sample();
  player->StopAll();
}

}  // namespace

void ButtonController::Describe(engine::TypeBuilder<ButtonController>& t) {
  using C = ButtonController;
  t.Base<AbstractController>().Implements<engine::IPointerHandler>();
  t.Implements<battle::IQuestUiElementGuidelineController>();
  t.Mark(engine::Requires::kSiblings, {&engine::Button::StaticType()});
  t.Field("_view", &C::_view);
  t.Field("_name", &C::_name);
  t.Field("_nameLabels", &C::_nameLabels);
  t.Field("_fadeAnimation", &C::_fadeAnimation);
  t.Field("_busyIndicator", &C::_busyIndicator);
  t.Field("_disableOverlay", &C::_disableOverlay);
  t.Field("_assetImageController", &C::_assetImageController);
  t.Field("_styleController", &C::_styleController);
  t.Field("_alertView", &C::_alertView);
  t.Field("_alertAnimation", &C::_alertAnimation);
  t.Field("_guidelineView", &C::_guidelineView);
  t.Field("_additionalGuidelineAnimations", &C::_additionalGuidelineAnimations);
  t.Field("_preventClickWhenDragged", &C::_preventClickWhenDragged);
  t.Method("SetStyle", &C::SetStyle);
  t.Method("SetAlertVisible", &C::SetAlertVisible);
}

void ButtonController::OnCreate() {
  // During an operation the button is switched off, and reading that state here would keep it off
  // after the operation has ended.
  if (!_isOperationInProgress) _isInteractable = IsInteractable();  // as in the template
  Button().OnClick().Add(this, [this] { OnButtonClicked(); });
  // A hash other than zero means that a name was set before creation, which the template's name
  // must not replace.
  if (!_nameHash) SetName(_name);
}

void ButtonController::OnEnable() {
  UpdateAlertAnimation();
  UpdateGuidelineAnimation();
}

void ButtonController::OnDisable() {
  // The end of a drag may not reach a disabled button, and a flag left set would swallow its later
  // clicks.
  _dragged = false;
  SetGuidelineVisible(false, nullptr);
}

// --- Clicks

void ButtonController::OnButtonClicked() {
  // Noted before the early returns, so that OnPointer also counts a refused click as handled.
  _clickedFrame = engine::FrameClock::Get().FrameNumber();
  if (_dragged) return;
  if (_guidelineManager && !_guidelineManager->IsCorrectGuidelineUiElementInteraction(&Object(), true)) return;
  // The handler may destroy this button. The reference is then empty, and _onClick is not touched.
  const engine::Ref<ButtonController> self(this);
  if (_onClickAsyncHandler && !_isTaskInProgress) StartOperation();
  if (self) _onClick.Raise();
}

void ButtonController::StartOperation() {
  // Both flags are set before the handler runs, so a task that finishes at once still leaves them
  // false.
  _isTaskInProgress = true;
  SetOperationInProgress(true);
  const auto handler = _onClickAsyncHandler;  // a copy: the call may set another one
  handler().Then(*this, [this](const auto&) {
    _isTaskInProgress = false;
    SetOperationInProgress(false);
  });
}

engine::PointerKinds ButtonController::Handles() const {
  const engine::PointerKinds click = engine::Pointer::Click;
  return _preventClickWhenDragged ? click | engine::Pointer::AnyDrag : click;
}

void ButtonController::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  if (kind == engine::PointerKind::Click) {
    // OnButtonClicked has handled this click already, and may have made the button busy.
    const bool isTaken = _clickedFrame == engine::FrameClock::Get().FrameNumber();
    if (!isTaken && Button().IsActiveAndEnabled() && !IsInteractable()) _notInteractableClick.Raise();
    return;
  }
  if (kind == engine::PointerKind::BeginDrag) _dragged = true;
  if (kind == engine::PointerKind::EndDrag) _dragged = false;
  // By asking for drags the button takes them from the objects above it, so it passes them on; a
  // list around it, for example, can still scroll.
  if (engine::SceneObject* parent = Parent()) engine::SendUp(*parent, kind, e);
}

// --- Name, style and icon

void ButtonController::SetName(const engine::LocalizedString& name, bool animate) {
  // An empty name keeps the present one; to hide the name, use SetNameVisible.
  if (name.IsEmpty()) return;
  const uint32_t formerName = std::exchange(_nameHash, name.Hash());
  // Holds the name by value, because the fade may call this after SetName has returned.
  const auto apply = [this, name] {
    SetNameVisible(true);
    for (const auto& label : _nameLabels)
      if (engine::LocalizedText* text = label.Get()) text->SetString(name);
  };
  // Zero stands for no name yet. From none to "Buy", or from "Buy" to "Buy", the text is set
  // directly; from "Buy" to "Sell" it fades.
  if (animate && formerName && formerName != _nameHash) return _fadeAnimation.Play(apply);
  _fadeAnimation.ForceShow();
  apply();
}

void ButtonController::SetNameVisible(bool visible) const {
  for (const auto& label : _nameLabels)
    if (const engine::LocalizedText* text = label.Get()) text->Object().SetActive(visible);
}

void ButtonController::SetInteractable(bool interactable) const {
  // Keeps the wish even if it can't take effect yet. SetInteractable(true) during an operation
  // leaves the button off, and the end of the operation turns it on.
  _isInteractable = interactable;
  Button().SetInteractable(interactable && !_isOperationInProgress);
}

void ButtonController::SetOperationInProgress(bool inProgress) const {
  _isOperationInProgress = inProgress;
  SetInteractable(_isInteractable);
  BaseView* indicator = _busyIndicator.Get();
  // Without an indicator the name stays visible, as nothing would take its place.
  if (!indicator) return;
  indicator->SetVisible(inProgress);
  // Switches off the label, not its object, so that what SetNameVisible has set is still true
  // afterwards.
  for (const auto& label : _nameLabels)
    if (const engine::LocalizedText* text = label.Get()) text->Find<engine::Label>()->SetEnabled(!inProgress);
}

void ButtonController::SetDisableOverlayVisible(bool visible) const {
  if (BaseView* overlay = _disableOverlay.Get()) overlay->SetVisible(visible);
}

void ButtonController::SetSprite(const std::string& spriteName, const std::string& atlasName) const {
  // The two names change places here: the icon's controller takes the atlas first.
  if (AssetImageController* icon = _assetImageController.Get()) icon->InitializeFrom(atlasName, spriteName);
}

engine::AssetRef<ColorButtonStylePresetAsset> ButtonController::GetStylePreset() const {
  const auto* style = Find<ButtonStyleController>();
  return style ? style->Preset() : engine::AssetRef<ColorButtonStylePresetAsset>();
}

void ButtonController::SetStylePreset(const engine::AssetRef<ColorButtonStylePresetAsset>& preset) const {
  if (auto* style = Find<ButtonStyleController>()) style->SetPreset(preset, false);
}

// --- Alerts and guidelines. Screens repeat these calls: a mark that is already shown doesn't restart its animation.

void ButtonController::SetAlertVisible(bool visible) {
  if (BaseView* alert = _alertView.Get()) alert->SetVisible(visible);
  if (std::exchange(_playAlertAnimation, visible) != visible) UpdateAlertAnimation();
}

void ButtonController::UpdateAlertAnimation() const {
  // A mark set while the object is inactive doesn't play yet; OnEnable calls this again and starts
  // it.
  Restart(_alertAnimation, _playAlertAnimation && Object().IsActiveInHierarchy());
}

bool ButtonController::GetGuidelineVisible() const {
  const BaseView* guideline = _guidelineView.Get();
  return guideline && guideline->IsVisible();
}

void ButtonController::SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData*) {
  BaseView* guideline = _guidelineView.Get();
  // Without this check, repeated calls would start the animations over each time.
  if (!guideline || guideline->IsVisible() == visible) return;
  guideline->SetVisible(visible);
  UpdateGuidelineAnimation();
}

void ButtonController::UpdateGuidelineAnimation() const {
  const BaseView* guideline = _guidelineView.Get();
  if (!guideline) return;
  for (const auto& animation : _additionalGuidelineAnimations)
    Restart(animation, guideline->Object().IsActiveInHierarchy());
}

}  // namespace ui
