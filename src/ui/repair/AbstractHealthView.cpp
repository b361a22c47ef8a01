/*
 * Holds the health and its maximum as floats and derives from them the whole numbers that
 * subclasses display. Both setters compare the whole number before and after the change and call
 * the subclass's UpdateView only if it differs. The status comes from the exact share of health,
 * looked up in the settings that InjectFrom stores.
 */
#include "ui/repair/AbstractHealthView.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void AbstractHealthView::Describe(engine::TypeBuilder<AbstractHealthView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
}

void AbstractHealthView::InjectFrom(engine::Scope& scope) {
  _bodyPartHealthVisualizationSettingsData =
      &scope.Get<items::IGameplayConstantsDataRepository>().GetData().BodyPartHealthVisualizationSettings;
}

void AbstractHealthView::SetMaxHealth(float value) {
  const int32_t former = MaxHealth();
  _maxHealth = value;
  if (MaxHealth() != former) UpdateView();
}

void AbstractHealthView::SetHealth(float value) {
  const int32_t former = Health();
  _health = value;
  if (Health() != former) UpdateView();
}

int32_t AbstractHealthView::MaxHealth() const {
  return engine::TruncToInt32(std::floor(_maxHealth));
}

int32_t AbstractHealthView::Health() const {
  // With both values at 49.5, the health rounds up to 50 and the maximum down to 49, so the cap
  // gives 49/49.
  return std::min(engine::TruncToInt32(std::ceil(_health)), MaxHealth());
}

float AbstractHealthView::HealthPercent() const {
  return _maxHealth <= 0 ? 0 : std::clamp(_health / _maxHealth, 0.0f, 1.0f);
}

AbstractHealthView::Status AbstractHealthView::GetHealthVisualizationStatus() const {
  return _bodyPartHealthVisualizationSettingsData
             ? _bodyPartHealthVisualizationSettingsData->GetHealthVisualizationStatus(HealthPercent() * 100)
             : Status::Invalid;
}

}  // namespace ui
