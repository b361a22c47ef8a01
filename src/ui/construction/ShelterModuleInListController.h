#pragma once

#include <functional>

#include "ui/construction/ModulePowerController.h"
#include "ui/construction/ShelterModuleInListView.h"

namespace ui {

// A row of the plain list of modules.
class ShelterModuleInListController final : public GenericController<ShelterModuleInListView> {
 public:
  ENGINE_TYPE(ShelterModuleInListController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const items::Item& shelterModule,
                      std::function<void(const core::UniqueId& foundationId)> onClickCallback, bool showPowerSwitch,
                      ModulePowerController::OnToggleClick onPowerSwitchCallback);
  // Call it after every change that can affect what the player can do with the module.
  void UpdateCurrentState() const;
  void SetSelected(bool isSelected);

  const core::UniqueId& ModuleFoundationId() const { return View().ModuleFoundationId; }
  const core::UniqueId& ModuleId() const { return View().ModuleId; }

 private:
  engine::Ref<ModulePowerController> _modulePowerController;
  const meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  bool _isSelected = false;
};

}  // namespace ui
