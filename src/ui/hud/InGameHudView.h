/*
 * Declares the setters through which a raid's HUD is filled, and the asset that lists its
 * crosshairs. The view keeps little state of its own: which crosshair is active, whether it is
 * disabled and whether the player aims down sights. Setters that merely reach widgets behind
 * references are const, while those that change the repair buttons or the crosshair's mode are
 * not. A template fills the references; OnCreate makes the crosshairs, so the crosshair setters
 * have nothing to act on before it.
 */
#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/scene/Template.h"
#include "ui/hud/CrosshairController.h"
#include "ui/hud/HealButton.h"
#include "ui/hud/HudStatusBars.h"
#include "ui/items/views/equipment/HudEquipSlotView.h"

namespace engine {
class LocalizedString;
class LocalizedText;
}  // namespace engine
namespace meta {
// Declared with its underlying type, so that it can be passed by value here without its header.
// The type has to match the definition.
enum class PopupNotificationColor : int32_t;
}

namespace ui {

// Declarations are enough for types held through engine::Ref. HealButton is held by value, so its
// header is included.
class ButtonController;
class CharacterHealthView;
class InteractionProgressButtonController;
class MultiSwitcher;
class PopupMessageController;
class Switcher;

// The crosshairs that a screen offers; each weapon and sight names one by its type.
class CrosshairCollectionAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(CrosshairCollectionAsset)

  std::vector<engine::Ref<CrosshairController>> InstantiateAll(engine::SceneObject& parent) const;

 private:
  // The order matters: the first entry that can be created stands in for a type that no crosshair
  // has.
  std::vector<engine::AssetRef<engine::Template>> _collection;
};

// What the player sees all the time during a raid: body, weapons, breath and crosshair. InGameHudController fills it.
// Buttons and switches that a template leaves out are passed over.
class InGameHudView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(InGameHudView)
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  void InjectFrom(engine::Scope& scope) override;

  // --- The body

  void HideHealthStatus() const;
  void SetHealth(const items::IHealthDataProvider& health) const;
  void InitializeArmor(const items::Item* head, const items::Item* body) const;
  // With isArmsStaminaNeeded false the bar is treated as full, whatever the state says.
  void SetArmsStamina(const battle::ArmsStaminaState& state, bool isArmsStaminaNeeded, float deltaTime) const;
  void SetLegsStamina(const battle::LegsStaminaState& state, float deltaTime) const;

  // --- Repairs and reloads. The items are the kits that the buttons would use; null for none.

  void SetBodyHealthRepairAction(bool isVisible, const items::Item* item) { _healButton.SetStatus(isVisible, item); }
  // Offers the repair, while SetRepairLeaking reports its progress on the same button. The other
  // repairs are paired in the same way.
  void SetBodyLeakingStatusRepairAction(bool isVisible, const items::Item* item) {
    _leakageButton.SetStatus(isVisible, item);
  }
  void SetBodyJammedStatusRepairAction(bool isVisible, const items::Item* item) {
    _jamButton.SetStatus(isVisible, item);
  }
  void SetBodyDisabledStatusRepairAction(bool isVisible, const items::Item* item) {
    _restartButton.SetStatus(isVisible, item);
  }
  void SetRepairing(float timeLeft, bool canBeCanceled) { _healButton.SetInteraction(timeLeft, canBeCanceled); }
  void SetRepairJammed(float timeLeft, bool canBeCanceled) { _jamButton.SetInteraction(timeLeft, canBeCanceled); }
  // Repairs a part that was out of order.
  void SetRestarting(float timeLeft, bool canBeCanceled) { _restartButton.SetInteraction(timeLeft, canBeCanceled); }
  void SetRepairLeaking(float timeLeft, bool canBeCanceled) { _leakageButton.SetInteraction(timeLeft, canBeCanceled); }
  void SetReloading(float timeLeft, bool canBeCanceled) const;
  // The counterpart of the five progress setters above; it clears them together.
  void SetNoAction();

  // --- Weapons

  void SetAmmoReloadSupported(bool isSupported) const;
  void SetFireModeSupported(bool isSupported) const;
  void SetFireMode(items::WeaponFireMode fireMode) const;
  void SetAimingSupported(bool isSupported) const;
  void SetIsAiming(bool isAiming) const;
  void SetIsCrouching(bool isCrouching) const;
  void SetAutoShootEnabled(bool autoShootEnabled) const;
  void SetAimAssistEnabled(bool aimAssistEnabled) const;
  void SetShootButtonsActive(bool activate) const;
  void SetThrowAction(bool isVisible) const;
  void SetChangeThrowableAction(bool isVisible) const;
  void SetWeaponGlow(const battle::WeaponGlowData& glowData, float deltaTime) const;
  void SetAutoShootBlockedByHipLimitedDistance(bool blocked) const;

  // --- The strip of weapons. Ignores positions that it doesn't have.

  void SetSlotState(int32_t index, HudEquipSlotView::State state) const;
  void SetAvailability(int32_t index, bool available) const;
  ItemView& GetEquipmentSlotItemView(int32_t index) const;  // throws for a position that it doesn't have
  // Null when the template has no such slot, so check the result.
  HudEquipSlotView* GetThrowableSlotView() const { return _throwableSlot.Get(); }

  // --- Ammunition

  struct AmmoState {
    // If neither this nor MagazineFull is set, the magazine is partly filled. If both were set,
    // MagazineFull would decide, because it is tested first.
    bool MagazineEmpty = false;
    bool MagazineFull = false;
    bool HasSpareAmmo = false;
  };
  // The flags aren't remembered, so pass the complete state again whenever one of them changes.
  void SetupOutOfAmmoWarnings(const engine::LocalizedString& reloadRequired, const engine::LocalizedString& noAmmo,
                              const AmmoState& state, bool showHasSpareAmmoMessage) const;
  void DisableNoAmmoWarnings() const;

  // --- Crosshair and the object in view

  void SetActiveCrosshair(int32_t crosshairType);
  // After false, the crosshair stays hidden through changes of type until a call with true.
  void SetCrosshairVisible(bool visible);
  void SetIsInAimDownSightMode(bool isInAimDownSightState);
  void SetConeOfFire(float coneOfFireValue) const;
  void SetFireIsBlocked(bool fireIsBlocked) const;
  // Also moves the objects in _followCrosshair to the crosshair's new place.
  void SetAimPoint(engine::Vec3 aimPoint) const;
  void SetObstacleWarning(engine::Vec3 obstacleCollisionPosition) const;
  void DisableAllObstacleWarnings() const;
  void SetInteractiveObjectInView(bool value, bool dynamicPointerAnchor) const;

  // The ammunition warnings use the same popup, so they can hide or replace a message that was set
  // from outside.
  void SetBottomMessageVisible(bool visible) const;
  void ShowBottomMessageWith(const engine::LocalizedString& message, meta::PopupNotificationColor color) const;
  void SetSessionId(const std::string& sessionId) const;  // an empty id hides the label

  void OnCreate() override;

 private:
  // Switches the look of the reload button and whether it can be pressed in one step, so the two
  // agree.
  void ReloadingBlocked(bool value) const;

  std::vector<engine::Ref<CharacterHealthView>> _healthViews;
  engine::Ref<HudArmorBarController> _headArmorItem;
  engine::Ref<HudArmorBarController> _bodyArmorItem;
  HealButton _healButton;
  HealButton _jamButton;
  HealButton _leakageButton;
  HealButton _restartButton;
  engine::Ref<ButtonController> _reloadButton;
  engine::Ref<InteractionProgressButtonController> _reloadingProgress;
  engine::Ref<BaseView> _reloadRecommendedView;
  engine::Ref<BaseView> _reloadBlockedImage;
  engine::Ref<BaseView> _reloadBackground;
  engine::Ref<BaseView> _leftShootButton;
  engine::Ref<BaseView> _rightShootButton;
  engine::Ref<BaseView> _settingsStatusView;
  engine::Ref<BaseView> _aimSwitcherRecommendedView;
  engine::Ref<MultiSwitcher> _fireModeSwitcher;
  engine::Ref<Switcher> _crouchSwitcher;
  engine::Ref<Switcher> _aimSwitcher;
  engine::Ref<Switcher> _autoShootStatusSwitcher;
  engine::Ref<Switcher> _aimAssistStatusSwitcher;
  engine::Ref<engine::SceneObject> _throwButton;
  engine::Ref<engine::SceneObject> _changeThrowableButton;
  // The position in this list is the index that SetSlotState, SetAvailability and
  // GetEquipmentSlotItemView take.
  std::vector<engine::Ref<HudEquipSlotView>> _equipmentSlots;
  engine::Ref<HudEquipSlotView> _throwableSlot;
  engine::Ref<HudStaminaController> _legsStaminaController;
  engine::Ref<HudStaminaController> _armsStaminaController;
  engine::Ref<HudWeaponGlowController> _weaponGlowController;
  engine::AssetRef<CrosshairCollectionAsset> _crosshairCollectionAsset;
  engine::Ref<engine::SceneObject> _crosshairRoot;
  engine::Ref<CrosshairController> _debugCrosshairController;
  std::vector<engine::Ref<engine::SceneObject>> _followCrosshair;  // moved with the crosshair
  // While true, SetActiveCrosshair changes the crosshair without showing it. It is a described
  // field too, so a template can give its starting value.
  bool _crosshairDisabled = false;
  engine::Ref<ObstacleWarningControllerView> _obstacleWarningControllerView;
  engine::Ref<engine::SceneObject> _actionPointer;
  engine::Ref<PopupMessageController> _bottomPopupMessageController;
  engine::Ref<engine::LocalizedText> _sessionIdLocalizeStringEvent;
  // Made in OnCreate, in the order of the asset; empty if there is none.
  std::vector<engine::Ref<CrosshairController>> _crosshairControllers;
  // One of _crosshairControllers, or null if there are none, which is why the setters check it.
  engine::Ref<CrosshairController> _activeCrosshairController;
  int32_t _activeCrosshairType = -1;  // the wanted type; a missing one is replaced by the first crosshair
  // Read by SetActiveCrosshair and SetCrosshairVisible; a change of the flag doesn't touch the
  // crosshair by itself.
  bool _isInAimDownSightState = false;
};

}  // namespace ui
