#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "ui/framework/data/BaseView.h"

namespace ui {

// Shows the health of a character or of a body part. All health views use the same thresholds for their status.
class AbstractHealthView : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(AbstractHealthView)
  using Status = items::BodyPartHealthVisualizationSettingsData::Status;

  void InjectFrom(engine::Scope& scope) override;

  // Updates the view only if the displayed number has changed.
  void SetMaxHealth(float value);
  void SetHealth(float value);
  virtual void UpdateView() = 0;

  // The displayed numbers. A body part that isn't destroyed has at least 1.
  int32_t MaxHealth() const;
  int32_t Health() const;
  float HealthPercent() const;                  // 0 to 1
  Status GetHealthVisualizationStatus() const;  // Invalid before InjectFrom

 private:
  const items::BodyPartHealthVisualizationSettingsData* _bodyPartHealthVisualizationSettingsData = nullptr;
  float _maxHealth = 0;
  float _health = 0;
};

}  // namespace ui
