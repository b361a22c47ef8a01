#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/Switchers.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class RectTransform;
}

namespace ui {

// The crosshair for one kind of sight. Its size follows the weapon's cone of fire, and its look the most important of
// the active states.
class CrosshairController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CrosshairController)
  static constexpr int32_t kDefaultType = 0;
  static constexpr int32_t kDefaultNotArmed = 1;  // without a weapon in hand

  enum class State : int32_t {
    Normal = 0,
    ObstacleOnTheWay = 1,
    OutOfRange = 2,
    ReloadRequired = 3,
    NoAmmo = 4,
    FireBlocked = 5,
    AutoShootBlockedByHipLimitedDistance = 6,
    Max = 7
  };

  static void RegisterConfigVars(core::ConfigVarManager& vars);

  int32_t Type() const { return _type; }
  // In degrees. The size changes over the following frames.
  void SetConeOfFire(float value);
  // Moves the crosshair to where the player sees that point, if the player has chosen so.
  void SetAimPoint(engine::Vec3 aimPoint);
  engine::Vec3 GetCrosshairLocalPosition() const;  // zero while the crosshair is hidden

  void SetBlockingObstacleWarning(bool value) { SetStateActivity(State::ObstacleOnTheWay, value); }
  void SetOutOfRange(bool value) { SetStateActivity(State::OutOfRange, value); }
  void SetReloadRequired(bool value) { SetStateActivity(State::ReloadRequired, value); }
  void SetNoAmmo(bool value) { SetStateActivity(State::NoAmmo, value); }
  void SetFireBlocked(bool value) { SetStateActivity(State::FireBlocked, value); }
  void SetAutoShootBlockedByHipLimitedDistance(bool value) {
    SetStateActivity(State::AutoShootBlockedByHipLimitedDistance, value);
  }
  // Ignores values that are no state.
  void SetStateActivity(State state, bool active);
  // The other crosshair shows its new states with its next change.
  void CopyStateActivityTo(CrosshairController& other) const { other._stateActivity = _stateActivity; }

  void OnCreate() override;
  void OnUpdate() override;

 private:
  void UpdateState();
  void SetState(State state);

  int32_t _type = kDefaultType;
  float _minCrosshairSize = 100;
  float _maxCrosshairSize = 300;
  float _pixelsPerConeOfFireAngle = 50;
  float _smoothSpeed = 30;
  engine::Ref<engine::RectTransform> _crosshair;
  engine::Ref<AbstractSwitcher> _stateSwitcher;
  std::vector<int32_t> _statePriority;  // by state; missing entries are 0
  UiStyleGroupConfig<State> _styleStates;
  std::array<bool, static_cast<size_t>(State::Max)> _stateActivity{};
  float _targetSize = 0;
};
void Describe(engine::TypeBuilder<CrosshairController::State>& t);

// Marks the obstacle that keeps the weapon from hitting the aim point.
class ObstacleWarningControllerView final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ObstacleWarningControllerView)
  void SetObstacleWarning(engine::Vec3 position) const;

 private:
  engine::Ref<engine::RectTransform> _obstacleWarningView;
};

}  // namespace ui
