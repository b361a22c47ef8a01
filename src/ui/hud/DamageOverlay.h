#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/tween/Tween.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"

namespace battle {
class Blit;
class ICameraManager;
class IHudDataProvider;
}  // namespace battle
namespace engine {
class Image;
class Transform;
}  // namespace engine

namespace ui {

class AlertGridAnimator;

// An arrow that points to where a shot came from, until it fades out.
class DamageDirectionView final : public BaseView {
 public:
  ENGINE_TYPE(DamageDirectionView)

  float Lifetime() const { return _lifetime; }
  void InitializeFrom();
  // In degrees; positive turns the arrow counterclockwise.
  void SetAngle(float degrees) const;

  void OnCreate() override;

 private:
  std::vector<engine::Ref<engine::Image>> _images;  // fade one after the other
  float _lifetime = 1;                              // seconds
  float _fadeInTime = 0.4f;                         // fraction of the lifetime
  float _fadeInPause = 0.05f;                       // seconds from image to image
  float _fadeOutPause = 0.05f;
  std::vector<engine::Color> _imagesColors;  // as they were in the template
  engine::Tween _fading;
};

// Shows an arrow for each shot that has hit the player, and turns the arrows while the player turns.
class DirectDamageDirectionsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(DirectDamageDirectionsController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(const battle::IHudDataProvider& hudDataProvider, const battle::ICameraManager& cameraManager);
  void StartAlert(engine::Vec3 damageSourcePosition);
  void Shutdown();

  void OnUpdate() override;

 private:
  struct HitData {
    engine::Vec3 SourcePosition;
    float LifeTime = 0;  // seconds that are left
  };
  void Turn(int32_t arrow) const;

  GenericListController _arrows;
  std::vector<HitData> _directions;  // one for each arrow
  const battle::IHudDataProvider* _hudDataProvider = nullptr;
  engine::Ref<const engine::Transform> _cameraTransform;
};

// Flashes the screen's picture for a moment.
class OnScreenDamageView final : public BaseView {
 public:
  ENGINE_TYPE(OnScreenDamageView)

  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  std::string _postEffectName;
  float _showTime = 0.5f;  // seconds
  engine::Ref<battle::Blit> _postEffect;
  float _timer = 0;
};

// Tells the player of damage to the character: by an arrow to the assaulter, or by an alert on the whole screen when
// the damage has no direction, such as bleeding.
class DamageOverlayController final : public GenericController<OnScreenDamageView> {
 public:
  ENGINE_TYPE(DamageOverlayController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(const battle::IHudDataProvider& hudDataProvider, const battle::ICameraManager& cameraManager);
  // No damage is shown any more.
  void DisableForTutorial();
  void Shutdown();

  void OnUpdate() override;

 private:
  engine::Ref<DirectDamageDirectionsController> _directDamageController;
  engine::Ref<AlertGridAnimator> _internalDamageController;
  const battle::IHudDataProvider* _hudDataProvider = nullptr;
  uint32_t _lastDamageTick = 0;
  bool _isTutorial = false;
};

}  // namespace ui
