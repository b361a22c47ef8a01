/*
 * Turns the sign by 45 degrees whenever the interval has passed, and sets it upright when it is
 * enabled.
 */
#include "ui/framework/animation/BusyIndicatorView.h"

#include "engine/math/Rotation.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void BusyIndicatorView::Describe(engine::TypeBuilder<BusyIndicatorView>& t) {
  t.Base<BaseView>().Mark(engine::Steps::kUpdate);
  t.Field("_updateInterval", &BusyIndicatorView::_updateInterval);
}

void BusyIndicatorView::OnEnable() {
  GetTransform().SetLocalRotation(engine::Quat());
}

void BusyIndicatorView::OnUpdate() {
  _timer += engine::FrameClock::Get().Delta();
  if (_timer < _updateInterval) return;
  // Drops the time beyond the interval, so a slow frame gives one step, not several.
  _timer = 0;
  GetTransform().SetLocalRotation(GetTransform().LocalRotation() * engine::Quat::Euler(0, 0, -45));
}

}  // namespace ui
