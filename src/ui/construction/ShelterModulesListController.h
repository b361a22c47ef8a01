#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "ui/construction/ModulePowerController.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/guidance/QuestGuidelineManager.h"

namespace engine {
class ScrollView;
}

namespace ui {

class ScrollViewAutoScrollTo;
class ShelterModuleInListController;

// A list of the shelter's modules, one of which is selected. Screens for modules put the list beside the page of the
// selected module, and give it callbacks that can refuse a selection.
class ShelterModulesListController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShelterModulesListController)

  // The order of modules in the list. The first field that is set, and in which two modules differ, decides.
  struct ModuleSorting {
    bool SortBuild = false;
    bool SortCanBuild = false;
    bool SortUnlockRequirementForBuild = false;
    bool SortHasResourcesForBuild = false;

    // Equal modules keep their order; modules that aren't in the shelter come last.
    std::vector<core::UniqueId> SortModules(std::vector<core::UniqueId> modules,
                                            const meta::ShelterModulesManager& shelterModulesManager) const;
  };
  using ModuleCheck = std::function<bool(const core::UniqueId& moduleId, const core::UniqueId& foundationId)>;
  // All callbacks may be empty.
  struct Options {
    ModuleCheck OnModuleSelected;  // returns false to refuse the selection
    ModulePowerController::OnToggleClick OnPowerSwitchCallback;
    bool ShowPowerSwitcher = false;
    bool ShowAlerts = false;
    ModuleCheck OnHasAlertCheck;
    ModuleCheck OnAlertDeactivation;  // the player has looked at the module; true if it had an alert
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(Options options) { _options = std::move(options); }
  void Shutdown();

  // By default built modules come first.
  void SetModuleSorting(std::optional<ModuleSorting> moduleSorting) { _moduleSorting = moduleSorting; }
  void UpdateWithDisplayList(std::vector<core::UniqueId> moduleDisplayList, bool firstModuleAutoSelection);
  void ShowAllModules();

  // An empty id clears the selection.
  void SelectModule(const core::UniqueId& moduleFoundationId);
  const core::UniqueId& SelectedModuleFoundationId() const { return _selectedModuleFoundationId; }
  // Call it after modules were replaced. With `sendSelectedEvent`, quests are told of the selected module again.
  void RefreshViews(bool autoSelectModule, bool sendSelectedEvent);
  // Updates the shown states of all modules with the next frame.
  void SetSelectedModuleAsDirty() { _isDirtySelectedModule = true; }
  void UpdateSelectedModuleIfDirty();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

  void OnEnable() override { UpdateSelectedModuleIfDirty(); }
  void OnUpdate() override { UpdateSelectedModuleIfDirty(); }

 protected:
  void OnBeforeOpen() override;
  void OnAfterClose() override;

 private:
  ShelterModuleInListController& Row(int32_t index) const;
  ShelterModuleInListController* FindRow(const core::UniqueId& foundationId) const;
  core::UniqueId FindModuleId(const core::UniqueId& foundationId) const;
  void InitializeViews();
  void UpdateSelectedModule();
  void UpdateAlerts() const;
  void UpdateGuidelines();

  GenericListController _listController;
  engine::Ref<engine::ScrollView> _scrollRect;
  engine::Ref<ScrollViewAutoScrollTo> _autoScrollTo;
  std::vector<QuestUiElementGuideline> _questGuidelineUiElements;  // the guidelines for the selected module

  const meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;

  Options _options;
  core::UniqueId _selectedModuleFoundationId;
  std::optional<std::vector<core::UniqueId>> _moduleDisplayList;  // lists all modules if not set
  std::optional<ModuleSorting> _moduleSorting;
  bool _isDirtySelectedModule = false;
};

}  // namespace ui
