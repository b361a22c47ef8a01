#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace items {
class IItemsOperationProcessor;
class Item;
}  // namespace items
namespace meta {
class ShelterModulesManager;
}

namespace ui {

class ToggleController;

// The switch for a module's power. Shows the module's actual state; a tap only requests a change.
class ModulePowerView final : public BaseView {
 public:
  ENGINE_TYPE(ModulePowerView)

  // The odd values are for a selected row.
  enum class PowerGeneratorViewState {
    Off = 0,
    OffSelected = 1,
    On = 2,
    OnSelected = 3,
    Unavailable = 4,
    UnavailableSelected = 5
  };
  using OnToggleClick = std::function<void(const core::UniqueId& moduleId, bool value)>;

  void SetPowerSwitcherCallback(const core::UniqueId& moduleId, OnToggleClick callback) const;
  void SetPowerSwitcherVisible(bool visible) const;
  void SetPowerSwitcherState(bool isOn) const;
  void SetViewState(PowerGeneratorViewState state) const { _powerSwitcherStyleConfig.SetValue(state); }

 private:
  engine::Ref<ToggleController> _powerSwitcher;
  UiStyleGroupConfig<PowerGeneratorViewState> _powerSwitcherStyleConfig;
};
void Describe(engine::TypeBuilder<ModulePowerView::PowerGeneratorViewState>& t);

class ModulePowerController final : public GenericController<ModulePowerView> {
 public:
  ENGINE_TYPE(ModulePowerController)
  using OnToggleClick = ModulePowerView::OnToggleClick;

  void InjectFrom(engine::Scope& scope) override;
  // Modules that need no power never show a switch, whatever `visible` says.
  void InitializeFrom(const items::Item& module, bool visible, OnToggleClick onPowerSwitchCallback);
  void UpdateCurrentState(bool moduleAvailable, bool highlighted) const;

 private:
  const meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  core::UniqueId _moduleId;
  bool _visible = false;
};

}  // namespace ui
