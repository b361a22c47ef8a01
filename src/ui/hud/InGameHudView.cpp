/*
 * Turns the state of a raid into what the HUD shows: health, stamina, repairs, ammunition and the
 * crosshair. InjectFrom hands the photo studio to the repair buttons, OnCreate builds the
 * crosshairs from a settings asset, and callers then push values in through the setters. The
 * crosshair setters share the active crosshair, its type, a disabled flag and an aim-down-sight
 * flag. Parts reached through SetActive and SetState may be absent, while the stamina bars, the
 * weapon glow, the reload progress and the bottom message are used unchecked, so a template has to
 * supply them.
 */
#include "ui/hud/InGameHudView.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/notifications/PopupNotificationConfiguration.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/Switchers.h"
#include "ui/hud/InteractionProgressButtonController.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/repair/CharacterHealthView.h"
#include "ui/voices/PopupMessageController.h"

namespace ui {

namespace {

// Null until RegisterConfigVars has run. SetCrosshairVisible and SetConeOfFire dereference it
// before they look for a debug crosshair, so they need the registration even in a HUD that has
// none.
core::ConfigVar* _showDebugConeOfFire;

// For parts that are scene objects themselves. Overload resolution prefers this plain function to
// the template below, which goes through a component's Object().
void SetActive(const engine::Ref<engine::SceneObject>& object, bool value) {
  if (object) object->SetActive(value);
}
template <class T>
void SetActive(const engine::Ref<T>& component, bool value) {
  if (component) component->Object().SetActive(value);
}
// The flag stands for the switcher's normal state, not for "on": SetIsAiming and SetIsCrouching
// pass the negated value, SetAutoShootEnabled and SetAimAssistEnabled pass it straight.
template <class T>
void SetState(const engine::Ref<T>& switcher, bool isNormal) {
  if (switcher) switcher->SetState(isNormal);
}

// A template, so that the separate state types of arms and legs can share it through members of
// the same name. The caller works out isFull, because the two have different rules for it.
template <class State>
void ShowStamina(HudStaminaController& bar, const State& state, bool isFull, float deltaTime) {
  bar.SetVisible(state.IsInitialized());
  if (!state.IsInitialized()) return;
  bar.SetStamina(state.Stamina, state.MaxStamina, state.LowStaminaLevel, isFull, deltaTime);
  bar.SetDepletedState(state.IsDepleted(), state.NotEnoughTick);
}

}  // namespace

// --- CrosshairCollectionAsset

void CrosshairCollectionAsset::Describe(engine::TypeBuilder<CrosshairCollectionAsset>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_collection", &CrosshairCollectionAsset::_collection);
}

// Creates the crosshairs in the order of _collection. An entry that is unset, can't be
// instantiated or holds no controller is logged and left out, so the result can be shorter than
// the collection: of three entries with a broken second one, the first and the third come back.
std::vector<engine::Ref<CrosshairController>> CrosshairCollectionAsset::InstantiateAll(
    engine::SceneObject& parent) const {
  static const engine::Logger kLog = engine::Logger::Get("CrosshairCollectionAsset");
  std::vector<engine::Ref<CrosshairController>> crosshairs;
  for (const engine::AssetRef<engine::Template>& prototype : _collection) {
    engine::SceneObject* object = prototype ? engine::Instantiate(*prototype, &parent) : nullptr;
    auto* crosshair = object ? object->FindBelow<CrosshairController>() : nullptr;
    if (!crosshair) {
      kLog.Error("Can't create CrosshairController instance");
      continue;
    }
    crosshairs.push_back(crosshair);
  }
  return crosshairs;
}

// --- InGameHudView

void InGameHudView::Describe(engine::TypeBuilder<InGameHudView>& t) {
  // Left out below are _crosshairControllers, _activeCrosshairController, _activeCrosshairType and
  // _isInAimDownSightState, which are worked out at run time.
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_healthViews", &InGameHudView::_healthViews);
  t.Field("_headArmorItem", &InGameHudView::_headArmorItem);
  t.Field("_bodyArmorItem", &InGameHudView::_bodyArmorItem);
  t.Field("_healButton", &InGameHudView::_healButton);
  t.Field("_jamButton", &InGameHudView::_jamButton);
  t.Field("_leakageButton", &InGameHudView::_leakageButton);
  t.Field("_restartButton", &InGameHudView::_restartButton);
  t.Field("_reloadButton", &InGameHudView::_reloadButton);
  t.Field("_reloadingProgress", &InGameHudView::_reloadingProgress);
  t.Field("_reloadRecommendedView", &InGameHudView::_reloadRecommendedView);
  t.Field("_reloadBlockedImage", &InGameHudView::_reloadBlockedImage);
  t.Field("_reloadBackground", &InGameHudView::_reloadBackground);
  t.Field("_leftShootButton", &InGameHudView::_leftShootButton);
  t.Field("_rightShootButton", &InGameHudView::_rightShootButton);
  t.Field("_settingsStatusView", &InGameHudView::_settingsStatusView);
  t.Field("_aimSwitcherRecommendedView", &InGameHudView::_aimSwitcherRecommendedView);
  t.Field("_fireModeSwitcher", &InGameHudView::_fireModeSwitcher);
  t.Field("_crouchSwitcher", &InGameHudView::_crouchSwitcher);
  t.Field("_aimSwitcher", &InGameHudView::_aimSwitcher);
  t.Field("_autoShootStatusSwitcher", &InGameHudView::_autoShootStatusSwitcher);
  t.Field("_aimAssistStatusSwitcher", &InGameHudView::_aimAssistStatusSwitcher);
  t.Field("_throwButton", &InGameHudView::_throwButton);
  t.Field("_changeThrowableButton", &InGameHudView::_changeThrowableButton);
  t.Field("_equipmentSlots", &InGameHudView::_equipmentSlots);
  t.Field("_throwableSlot", &InGameHudView::_throwableSlot);
  t.Field("_legsStaminaController", &InGameHudView::_legsStaminaController);
  t.Field("_armsStaminaController", &InGameHudView::_armsStaminaController);
  t.Field("_weaponGlowController", &InGameHudView::_weaponGlowController);
  t.Field("_crosshairCollectionAsset", &InGameHudView::_crosshairCollectionAsset);
  t.Field("_crosshairRoot", &InGameHudView::_crosshairRoot);
  t.Field("_debugCrosshairController", &InGameHudView::_debugCrosshairController);
  t.Field("_followCrosshair", &InGameHudView::_followCrosshair);
  t.Field("_crosshairDisabled", &InGameHudView::_crosshairDisabled);
  t.Field("_obstacleWarningControllerView", &InGameHudView::_obstacleWarningControllerView);
  t.Field("_actionPointer", &InGameHudView::_actionPointer);
  t.Field("_bottomPopupMessageController", &InGameHudView::_bottomPopupMessageController);
  t.Field("_sessionIdLocalizeStringEvent", &InGameHudView::_sessionIdLocalizeStringEvent);
}

// Static, because it fills a pointer shared by the whole file and has to come before an OnCreate
// that finds a debug crosshair.
void InGameHudView::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_showDebugConeOfFire,
                         {"weapon.show_debug_cone_of_fire", "false", "Show always visible debug Cone of Fire"});
}

void InGameHudView::InjectFrom(engine::Scope& scope) {
  auto& photoStudio = scope.Get<battle::IPhotoStudio>();
  // The buttons are members held by value, so the loop takes their addresses; a list of the
  // buttons themselves would initialize copies.
  for (HealButton* button : {&_healButton, &_jamButton, &_leakageButton, &_restartButton})
    button->InitializeFrom(photoStudio);
}

// Makes the first crosshair active before SetActiveCrosshair runs, so that call already has a
// previous one to take state from. Without an asset, or with an empty result, no crosshair is
// active and the later setters pass it over.
void InGameHudView::OnCreate() {
  // The root is dereferenced here, so a template that names a collection has to name the root too.
  if (_crosshairCollectionAsset) _crosshairControllers = _crosshairCollectionAsset->InstantiateAll(*_crosshairRoot);
  for (const auto& crosshair : _crosshairControllers) crosshair->SetVisible(false);
  if (!_crosshairControllers.empty()) _activeCrosshairController = _crosshairControllers.front();
  SetInteractiveObjectInView(false, false);
  _armsStaminaController->SetVisible(false);
  SetActiveCrosshair(CrosshairController::kDefaultNotArmed);
  if (_debugCrosshairController) _debugCrosshairController->SetVisible(_showDebugConeOfFire->BoolValue());
}

// --- Health, armor and stamina

void InGameHudView::HideHealthStatus() const {
  for (const auto& view : _healthViews) view->SetVisible(false);
}

void InGameHudView::SetHealth(const items::IHealthDataProvider& health) const {
  for (const auto& view : _healthViews) view->Show(health);
}

void InGameHudView::InitializeArmor(const items::Item* head, const items::Item* body) const {
  _bodyArmorItem->InitializeFrom(body);
  _headArmorItem->InitializeFrom(head);
}

void InGameHudView::SetArmsStamina(const battle::ArmsStaminaState& state, bool isArmsStaminaNeeded,
                                   float deltaTime) const {
  // Arms whose stamina isn't needed count as full, whatever the value. When it is needed, a full
  // but unavailable state still counts as not full.
  const bool isFull = !isArmsStaminaNeeded || (state.IsFull() && state.IsAvailable());
  ShowStamina(*_armsStaminaController, state, isFull, deltaTime);
}

// Also sets the bar's visibility, as SetIsInAimDownSightMode does, so the later of the two calls
// decides whether the bar shows.
void InGameHudView::SetLegsStamina(const battle::LegsStaminaState& state, float deltaTime) const {
  ShowStamina(*_legsStaminaController, state, state.IsFull(), deltaTime);
}

// --- Repairs and reloads

void InGameHudView::SetReloading(float timeLeft, bool canBeCanceled) const {
  _reloadingProgress->StartInteraction(timeLeft, canBeCanceled);
}

// Resets the four repair buttons and the reload progress together, so the caller needn't know
// which interaction was running.
void InGameHudView::SetNoAction() {
  for (HealButton* button : {&_jamButton, &_healButton, &_leakageButton, &_restartButton}) button->ResetInteraction();
  _reloadingProgress->ResetInteraction();
}

// --- Weapons

void InGameHudView::SetAmmoReloadSupported(bool isSupported) const {
  SetActive(_reloadButton, isSupported);
}
void InGameHudView::SetFireModeSupported(bool isSupported) const {
  SetActive(_fireModeSwitcher, isSupported);
}
void InGameHudView::SetFireMode(items::WeaponFireMode fireMode) const {
  // The enum's number selects the state, so the switcher's states in the template have to follow
  // the numbering of WeaponFireMode.
  if (_fireModeSwitcher) _fireModeSwitcher->SetState(static_cast<int32_t>(fireMode));
}
void InGameHudView::SetAimingSupported(bool isSupported) const {
  SetActive(_aimSwitcher, isSupported);
}
void InGameHudView::SetIsAiming(bool isAiming) const {
  SetState(_aimSwitcher, !isAiming);
}
void InGameHudView::SetIsCrouching(bool isCrouching) const {
  SetState(_crouchSwitcher, !isCrouching);
}
void InGameHudView::SetAutoShootEnabled(bool autoShootEnabled) const {
  SetState(_autoShootStatusSwitcher, autoShootEnabled);
}
void InGameHudView::SetAimAssistEnabled(bool aimAssistEnabled) const {
  SetState(_aimAssistStatusSwitcher, aimAssistEnabled);
}
void InGameHudView::SetShootButtonsActive(bool activate) const {
  // The braced list needs a single element type, which holds because the three members are
  // references to BaseView.
  for (const auto& view : {_settingsStatusView, _leftShootButton, _rightShootButton}) SetActive(view, activate);
}
void InGameHudView::SetThrowAction(bool isVisible) const {
  SetActive(_throwButton, isVisible);
}
void InGameHudView::SetChangeThrowableAction(bool isVisible) const {
  SetActive(_changeThrowableButton, isVisible);
}
void InGameHudView::SetWeaponGlow(const battle::WeaponGlowData& glowData, float deltaTime) const {
  _weaponGlowController->SetWeaponGlow(glowData, deltaTime);
}
void InGameHudView::SetAutoShootBlockedByHipLimitedDistance(bool blocked) const {
  if (_activeCrosshairController) _activeCrosshairController->SetAutoShootBlockedByHipLimitedDistance(blocked);
  SetActive(_aimSwitcherRecommendedView, blocked);
  _weaponGlowController->SetAutoShootBlockedByHipLimitedDistance(blocked);
}

// --- Weapon strip

void InGameHudView::SetSlotState(int32_t index, HudEquipSlotView::State state) const {
  // The sign is tested before the cast, because a negative index would become a huge size_t. With
  // four slots, 0 to 3 are used, while -1 and 4 do nothing.
  if (index >= 0 && static_cast<size_t>(index) < _equipmentSlots.size())
    _equipmentSlots[static_cast<size_t>(index)]->SetSlotState(state);
}

void InGameHudView::SetAvailability(int32_t index, bool available) const {
  if (index >= 0 && static_cast<size_t>(index) < _equipmentSlots.size())
    _equipmentSlots[static_cast<size_t>(index)]->SetAvailabilityHighlighting(available);
}

// Returns a reference, which leaves no empty answer for a bad index, so it throws where the two
// setters above ignore it. The number in the message is the count of slots: index 7 of four slots
// gives "out of range 4".
ItemView& InGameHudView::GetEquipmentSlotItemView(int32_t index) const {
  if (index < 0 || static_cast<size_t>(index) >= _equipmentSlots.size())
    throw engine::Argument(engine::Format("out of range {0}", _equipmentSlots.size()));
  return _equipmentSlots[static_cast<size_t>(index)]->ItemView();
}

// --- Ammunition

void InGameHudView::ReloadingBlocked(bool value) const {
  // The background and the blocked image replace each other.
  SetActive(_reloadBackground, !value);
  SetActive(_reloadBlockedImage, value);
  if (_reloadButton) _reloadButton->SetInteractable(!value);
}

// Goes back to the look of a weapon without ammunition trouble, which includes an interactable
// reload button. SetupOutOfAmmoWarnings starts from this reset when the magazine is full.
void InGameHudView::DisableNoAmmoWarnings() const {
  SetBottomMessageVisible(false);
  if (_activeCrosshairController) {
    _activeCrosshairController->SetNoAmmo(false);
    _activeCrosshairController->SetReloadRequired(false);
  }
  ReloadingBlocked(false);
  SetActive(_reloadRecommendedView, false);
}

// A partly filled magazine without spare ammo just blocks reloading; an empty one also warns on
// the crosshair and, as a rule, in the bottom message. For example, an empty magazine with spare
// ammo makes canReload true: the crosshair and the recommended view ask for a reload, and the
// message joins them if showHasSpareAmmoMessage is set.
void InGameHudView::SetupOutOfAmmoWarnings(const engine::LocalizedString& reloadRequired,
                                           const engine::LocalizedString& noAmmo, const AmmoState& state,
                                           bool showHasSpareAmmoMessage) const {
  if (state.MagazineFull) {
    // Has to come first, because it makes the reload button interactable; the lines after it take
    // that back, as a full magazine leaves nothing to reload.
    DisableNoAmmoWarnings();
    if (!state.HasSpareAmmo) return ReloadingBlocked(true);
    if (_reloadButton) _reloadButton->SetInteractable(false);
    return;
  }
  const bool canReload = state.MagazineEmpty && state.HasSpareAmmo;
  if (_activeCrosshairController) {
    _activeCrosshairController->SetNoAmmo(state.MagazineEmpty && !state.HasSpareAmmo);
    _activeCrosshairController->SetReloadRequired(canReload);
  }
  ReloadingBlocked(!state.HasSpareAmmo);
  SetActive(_reloadRecommendedView, canReload);
  // An empty magazine with spare ammo and the flag off matches none of the branches, so the bottom
  // message stays as it was.
  if (!state.MagazineEmpty) {
    SetBottomMessageVisible(false);
  } else if (!state.HasSpareAmmo) {
    ShowBottomMessageWith(noAmmo, meta::PopupNotificationColor::Negative);
  } else if (showHasSpareAmmoMessage) {
    ShowBottomMessageWith(reloadRequired, meta::PopupNotificationColor::Warning);
  }
}

// --- Crosshair and the object in view

void InGameHudView::SetActiveCrosshair(int32_t crosshairType) {
  // A reference of its own, since the member is overwritten below while the old crosshair is still
  // needed to hand over its state.
  const engine::Ref<CrosshairController> previous = _activeCrosshairController;
  // With the type unchanged, the call just brings the visibility in line with the aim-down-sight
  // flag. If the player aims and the crosshair is visible, both values are true and it gets
  // hidden; if they differ, it is already right.
  if (previous && _activeCrosshairType == crosshairType) {
    if (!_crosshairDisabled && previous->IsVisible() == _isInAimDownSightState)
      previous->SetVisible(!_isInAimDownSightState);
    return;
  }
  if (_crosshairControllers.empty()) return;
  // Keeps the wanted type even if no crosshair has it. With types 1, 2 and 3 on offer and 5
  // wanted, the first crosshair becomes active and 5 is stored, so the next call with 5 takes the
  // short way above. If two crosshairs share a type, the later one wins, as the loop runs to its
  // end.
  _activeCrosshairType = crosshairType;
  _activeCrosshairController = _crosshairControllers.front();
  for (const auto& crosshair : _crosshairControllers) {
    crosshair->SetVisible(false);
    if (crosshair->Type() == crosshairType) _activeCrosshairController = crosshair;
  }
  // The setters reach the active crosshair alone, so the new one has missed their calls and takes
  // over state from the old one. A fallback to the same crosshair has nothing to copy.
  if (previous && previous != _activeCrosshairController) previous->CopyStateActivityTo(*_activeCrosshairController);
  if (!_crosshairDisabled) _activeCrosshairController->SetVisible(true);
}

// Showing is put off while the player aims down sights, but the disabled flag is cleared anyway,
// so a later SetActiveCrosshair can bring the crosshair back.
void InGameHudView::SetCrosshairVisible(bool visible) {
  if (_activeCrosshairController && !(visible && _isInAimDownSightState))
    _activeCrosshairController->SetVisible(visible);
  _crosshairDisabled = !visible;
  // The debug crosshair stays on even while the normal one is being hidden.
  if (_showDebugConeOfFire->BoolValue() && _debugCrosshairController) _debugCrosshairController->SetVisible(true);
}

void InGameHudView::SetIsInAimDownSightMode(bool isInAimDownSightState) {
  _isInAimDownSightState = isInAimDownSightState;
  // Equal values mean that the bar is the wrong way round: visible while aiming, or hidden while
  // not. The crosshair itself waits for the next SetActiveCrosshair.
  if (_legsStaminaController->IsVisible() == isInAimDownSightState)
    _legsStaminaController->SetVisible(!isInAimDownSightState);
}

void InGameHudView::SetConeOfFire(float coneOfFireValue) const {
  if (_activeCrosshairController) _activeCrosshairController->SetConeOfFire(coneOfFireValue);
  if (_showDebugConeOfFire->BoolValue() && _debugCrosshairController)
    _debugCrosshairController->SetConeOfFire(coneOfFireValue);
}

void InGameHudView::SetFireIsBlocked(bool fireIsBlocked) const {
  if (_activeCrosshairController) _activeCrosshairController->SetFireBlocked(fireIsBlocked);
}

void InGameHudView::SetAimPoint(engine::Vec3 aimPoint) const {
  if (!_activeCrosshairController) return;
  _activeCrosshairController->SetAimPoint(aimPoint);
  // Read back after the aim point is set, because the crosshair works out its own place. Followers
  // get it as a local position, so they meet the crosshair only if their parents share its
  // coordinate space.
  const engine::Vec3 place = _activeCrosshairController->GetCrosshairLocalPosition();
  for (const auto& follower : _followCrosshair) follower->GetTransform().SetLocalPosition(place);
}

void InGameHudView::SetObstacleWarning(engine::Vec3 obstacleCollisionPosition) const {
  // Placed before it is shown, so that the warning doesn't come up at its former spot.
  _obstacleWarningControllerView->SetObstacleWarning(obstacleCollisionPosition);
  _obstacleWarningControllerView->SetVisible(true);
  if (_activeCrosshairController) _activeCrosshairController->SetBlockingObstacleWarning(true);
}

void InGameHudView::DisableAllObstacleWarnings() const {
  if (_activeCrosshairController) _activeCrosshairController->SetBlockingObstacleWarning(false);
  _obstacleWarningControllerView->SetVisible(false);
}

void InGameHudView::SetInteractiveObjectInView(bool value, bool dynamicPointerAnchor) const {
  SetActive(_actionPointer, value && dynamicPointerAnchor);
}

// --- Texts

void InGameHudView::SetBottomMessageVisible(bool visible) const {
  if (_bottomPopupMessageController->IsVisible() != visible) _bottomPopupMessageController->SetVisible(visible);
}

void InGameHudView::ShowBottomMessageWith(const engine::LocalizedString& message,
                                          meta::PopupNotificationColor color) const {
  // Filled before it is shown, so that the popup doesn't come up with the previous message.
  _bottomPopupMessageController->InitializeFrom(message, color, 0);
  SetBottomMessageVisible(true);
}

void InGameHudView::SetSessionId(const std::string& sessionId) const {
  engine::LocalizedText* label = _sessionIdLocalizeStringEvent.Get();
  if (!label) return;
  // An empty id hides the label and leaves the variable at its last value. The name "session-id"
  // has to match the one that the localized text uses.
  label->Object().SetActive(!sessionId.empty());
  if (!sessionId.empty())
    label->GetString().Variables().Set("session-id", std::make_shared<engine::StringVariable>(sessionId));
}

}  // namespace ui
