#pragma once

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class CanvasGroup;
class Label;
class SequencePlayer;
}  // namespace engine

namespace ui {

class AbstractSwitcher;
class LevelArmorView;
class ProgressBarController;

// The class and the durability of a piece of armor.
class HudArmorBarController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HudArmorBarController)
  // With null or something that doesn't protect, the bar is empty and dim.
  void InitializeFrom(const items::Item* item) const;

 private:
  engine::Ref<ProgressBarController> _healthProgressBar;
  engine::Ref<engine::Label> _durability;
  engine::Ref<LevelArmorView> _bodyArmorView;
  engine::Ref<engine::CanvasGroup> _group;
};

// A group that fades in while there is something to tell, and out when there isn't. Keeps a running fade to the same
// end.
class HudFade {
 public:
  void To(engine::CanvasGroup& group, float alpha, float seconds);
  void Set(engine::CanvasGroup& group, float alpha);

 private:
  float _target = -1;
  engine::Tween _tween;
};

// The breath of arms or legs. The bar is hidden while it is full, and flashes when the character wants more than it
// has.
class HudStaminaController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HudStaminaController)

  void SetStamina(float current, float max, float lowLevel, bool isFull, float deltaTimeSinceLastUpdate);
  // `lackOfStaminaTick` is the tick in which the character last wanted more than it had.
  void SetDepletedState(bool isDepleted, uint32_t lackOfStaminaTick);

 private:
  engine::Ref<ProgressBarController> _progressBar;
  engine::Ref<engine::CanvasGroup> _progressBarGroup;
  engine::Ref<engine::SceneObject> _normalState;
  engine::Ref<engine::SceneObject> _depletedState;
  engine::Ref<engine::SequencePlayer> _lackOfStaminaAnimation;
  float _fadeDuration = 0.3f;  // seconds
  engine::Ref<AbstractSwitcher> _lowStaminaSwitcher;
  uint32_t _cachedLackOfStaminaTick = 0;
  float _cachedCurrentValue = -1;
  float _cachedMaxValue = -1;
  bool _cachedIsDepleted = false;
  bool _cachedIsFull = false;
  bool _isInitialized = false;  // a value has been shown
  HudFade _fade;
};

// How far automatic shooting has aimed at a target: at the end of the bar the weapon fires.
class HudWeaponGlowController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HudWeaponGlowController)

  void SetWeaponGlow(const battle::WeaponGlowData& weaponGlowData, float deltaTimeSinceLastUpdate);
  void SetAutoShootBlockedByHipLimitedDistance(bool blocked);

  void OnStart() override;

 private:
  void Fade(float current, float previous);

  engine::Ref<ProgressBarController> _progressBar;
  engine::Ref<engine::CanvasGroup> _progressBarGroup;
  bool _showCoolingAnimation = false;  // the bar stays while the glow falls
  bool _showOnlyWhenTargetInSight = false;
  float _fadeDuration = 0.2f;  // seconds
  float _backwardFadeDuration = 0.5f;
  float _cachedCurrentValue = -1;
  float _maxValue = 1;
  bool _autoShootIsBlocked = false;
  HudFade _fade;
};

// Visible while the character sprints.
class ShowSprintController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShowSprintController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(const battle::IHudDataProvider& hudDataProvider) { _hudDataProvider = &hudDataProvider; }
  void Shutdown() { _hudDataProvider = nullptr; }

  void OnUpdate() override;

 private:
  const battle::IHudDataProvider* _hudDataProvider = nullptr;
};

}  // namespace ui
