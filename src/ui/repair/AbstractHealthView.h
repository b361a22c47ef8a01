#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/data/GameplayConstantsData.h"
#include "ui/framework/BaseView.h"

namespace ui {

// Shows the health of a character or of a part of its body. All of these tell by the same thresholds how bad it is.
class AbstractHealthView : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(AbstractHealthView)
  using Status = items::BodyPartHealthVisualizationSettingsData::Status;

  void InjectFrom(engine::Scope& scope) override;

  // It is drawn anew when the number that the player reads has changed.
  void SetMaxHealth(float value);
  void SetHealth(float value);
  virtual void UpdateView() = 0;

  // The numbers that the player reads. A part that lives has at least 1.
  int32_t MaxHealth() const;
  int32_t Health() const;
  float HealthPercent() const;                  // 0 to 1
  Status GetHealthVisualizationStatus() const;  // Invalid before it was injected

 private:
  const items::BodyPartHealthVisualizationSettingsData* _bodyPartHealthVisualizationSettingsData = nullptr;
  float _maxHealth = 0;
  float _health = 0;
};

}  // namespace ui
