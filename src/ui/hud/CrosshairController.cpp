/*
 * Places, sizes and styles a crosshair from what the game reports about aim and weapon.
 * SetConeOfFire only stores a wanted size, and OnUpdate moves the visible size towards it frame by
 * frame. State flags are stored side by side; a change to one makes UpdateState pick a single
 * winner by priority, which SetState hands to both the switcher and the style. Points of the world
 * reach the screen through FindPlaceOf, which the obstacle marker at the end uses as well.
 */
#include "ui/hud/CrosshairController.h"

#include <algorithm>
#include <limits>

#include "core/config/ConfigVarManager.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

namespace {

// RegisterConfigVars has to run before the first SetAimPoint, which reads the option through this
// pointer.
core::ConfigVar* _followAimPoint;

// Returns where a point of the world appears, in the coordinates of the element's parent; nothing without a camera.
std::optional<engine::Vec2> FindPlaceOf(engine::Vec3 point, const engine::RectTransform& element) {
  const engine::Camera* camera = engine::Camera::Main();
  const engine::RectTransform* parent = element.ParentRect();
  const engine::Canvas* canvas = engine::RootCanvas(element.Object());
  if (!camera || !parent || !canvas) return std::nullopt;
  const engine::Vec3 seenAt = camera->WorldToScreen(point);
  // Two cameras take part: the main camera projects the world point to the screen, and the
  // canvas's own camera turns that into the parent's coordinates.
  return parent->ScreenToLocal({seenAt.x, seenAt.y}, canvas->GetCamera());
}

}  // namespace

void Describe(engine::TypeBuilder<CrosshairController::State>& t) {
  using enum CrosshairController::State;
  t.Value("Normal", Normal).Value("ObstacleOnTheWay", ObstacleOnTheWay).Value("OutOfRange", OutOfRange);
  t.Value("ReloadRequired", ReloadRequired).Value("NoAmmo", NoAmmo).Value("FireBlocked", FireBlocked);
  t.Value("AutoShootBlockedByHipLimitedDistance", AutoShootBlockedByHipLimitedDistance).Value("Max", Max);
}

void CrosshairController::Describe(engine::TypeBuilder<CrosshairController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &CrosshairController::_view);
  t.Field("_type", &CrosshairController::_type);
  t.Field("_minCrosshairSize", &CrosshairController::_minCrosshairSize);
  t.Field("_maxCrosshairSize", &CrosshairController::_maxCrosshairSize);
  t.Field("_pixelsPerConeOfFireAngle", &CrosshairController::_pixelsPerConeOfFireAngle);
  t.Field("_smoothSpeed", &CrosshairController::_smoothSpeed);
  t.Field("_crosshair", &CrosshairController::_crosshair);
  t.Field("_stateSwitcher", &CrosshairController::_stateSwitcher);
  t.Field("_statePriority", &CrosshairController::_statePriority);
  t.Field("_styleStates", &CrosshairController::_styleStates);
}

void CrosshairController::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_followAimPoint,
                         {"ui.crosshair_follow_aim_point", "false", "Crosshair is trying to follow aim point"});
}

void CrosshairController::OnCreate() {
  // The target begins at the size from the template, so nothing moves before the first
  // SetConeOfFire.
  _targetSize = _crosshair->Size().x;
  SetState(State::Normal);
}

void CrosshairController::SetConeOfFire(float value) {
  const float cone = value > 0 ? value : 0;  // NaN becomes 0, too
  // With the default fields, a cone of 2 gives 100 + 2 * 50 = 200, while a cone of 5 would give
  // 350 and is cut to 300.
  _targetSize = std::clamp(_minCrosshairSize + cone * _pixelsPerConeOfFireAngle, _minCrosshairSize, _maxCrosshairSize);
}

void CrosshairController::OnUpdate() {
  const float size = _crosshair->Size().x;
  // The exact comparison works because the code below sets the size to the target itself once it
  // is close.
  if (size == _targetSize) return;
  // At the default speed of 30, a frame of 1/60 s closes half of the gap. From 1/30 s on, the
  // clamp to 1 lands on the target instead of overshooting.
  const float step = std::clamp(_smoothSpeed * engine::FrameClock::Get().Delta(), 0.0f, 1.0f);
  const float next = size + (_targetSize - size) * step;
  // Moving by a fraction of the gap would only creep towards the target, so the last 0.1 is
  // skipped.
  const float shown = std::abs(next - _targetSize) < 0.1f ? _targetSize : next;
  _crosshair->SetSize({shown, shown});
}

void CrosshairController::SetAimPoint(engine::Vec3 aimPoint) {
  // A hidden crosshair keeps its former position, and so does one whose option is off.
  if (!_followAimPoint->BoolValue() || !IsVisible()) return;
  if (const auto place = FindPlaceOf(aimPoint, *_crosshair)) _crosshair->SetLocalPosition({place->x, place->y, 0});
}

engine::Vec3 CrosshairController::GetCrosshairLocalPosition() const {
  return IsVisible() ? _crosshair->LocalPosition() : engine::Vec3();
}

void CrosshairController::SetStateActivity(State state, bool active) {
  const auto index = static_cast<size_t>(state);
  // Max equals the array's size and is turned away here, as are negative values, which become huge
  // when cast to size_t.
  if (index >= _stateActivity.size()) return;
  _stateActivity[index] = active;
  UpdateState();
}

void CrosshairController::UpdateState() {
  State chosen = State::Normal;
  int32_t best = std::numeric_limits<int32_t>::min();
  for (size_t i = 0; i < _stateActivity.size(); ++i) {
    const int32_t priority = i < _statePriority.size() ? _statePriority[i] : 0;
    // Of two active states with equal priority the lower number wins, as a later one has to be
    // strictly greater. With priorities 0, 5, 5 and both ObstacleOnTheWay and OutOfRange active,
    // ObstacleOnTheWay is chosen. With no active state, Normal remains.
    if (!_stateActivity[i] || priority <= best) continue;
    chosen = static_cast<State>(i);
    best = priority;
  }
  SetState(chosen);
}

void CrosshairController::SetState(State state) {
  _stateSwitcher->SetState(static_cast<int32_t>(state));
  _styleStates.SetValue(state);
}

// --- ObstacleWarningControllerView

void ObstacleWarningControllerView::Describe(engine::TypeBuilder<ObstacleWarningControllerView>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ObstacleWarningControllerView::_view);
  t.Field("_obstacleWarningView", &ObstacleWarningControllerView::_obstacleWarningView);
}

void ObstacleWarningControllerView::SetObstacleWarning(engine::Vec3 position) const {
  // When the point can't be projected, the marker stays where it was.
  if (const auto place = FindPlaceOf(position, *_obstacleWarningView))
    _obstacleWarningView->SetLocalPosition({place->x, place->y, 0});
}

}  // namespace ui
