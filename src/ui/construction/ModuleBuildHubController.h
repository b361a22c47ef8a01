#pragma once

#include <functional>
#include <optional>
#include <span>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/animation/FadeAnimation.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace items {
class ShelterModuleComponent;
}
namespace meta {
class IAlertNotificationManager;
class ShelterModulesManager;
struct ShelterModuleFoundationData;
}  // namespace meta

namespace ui {

class ButtonController;
class IUiItemsManager;
class ItemActionListController;
class ItemSelectionController;
class MultipleItemsSelectionController;
class QuestGuidelineManager;
class ShelterModuleBuildController;
class ShelterModuleView;
class ShelterModulesBuildListController;
class UiManager;

// The screen for building the shelter: a list of all levels that can be built and, for each, a page with its
// requirements and benefits. The list and the page fade into each other; the screen opens with the list.
class ModuleBuildHubController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(ModuleBuildHubController)
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  enum class State { ModulesList = 0, Information = 1, BuildingRequirements = 2 };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;
  // Lists only these modules, or all modules if there are no ids.
  void UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) override;

  // Opens the page of the module's next level.
  void SetModuleSelected(const core::UniqueId& moduleFoundationId);
  // Closing a level's page calls this instead of showing the list. Holds until the list is shown again.
  void OverrideCloseCallback(std::function<void()> callback) { _overrideCloseCallback = std::move(callback); }

  using AbstractController::SetVisible;
  void SetVisible(bool value) override { SetVisible(value, {}); }
  // When closing, calls back after the fade.
  void SetVisible(bool value, const std::function<void()>& successCallback) override;

  bool CanBecomeInvisible() const override;

  void OnCreate() override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  bool OnModuleSelected(const meta::ModuleLeveledId& module);
  bool CanView(const meta::ShelterModuleFoundationData& foundation, const items::ShelterModuleComponent& module,
               int32_t level);
  void ShowHeader(const meta::ShelterModuleFoundationData& foundation, const items::ShelterModuleComponent& module,
                  int32_t level) const;
  void OnCloseModuleBuild();
  void SetState(State state);
  void UpdateGuidelines();
  void StopFollowingGuidelines();

  GenericSwitcher<State> _stateSwitcher;
  engine::Ref<ShelterModuleView> _moduleView;
  engine::Ref<ShelterModuleBuildController> _moduleBuildController;
  engine::Ref<ShelterModulesBuildListController> _modulesListController;
  engine::Ref<ButtonController> _infoCloseButton;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<MultipleItemsSelectionController> _multipleItemsSelectionController;
  FadeAnimation _fadeAnimation;
  battle::MessageBoxConfiguration _buildPreviousLevelMessage;  // with {module-name} and {module-level}

  const meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  UiManager* _uiManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  std::function<void(bool)> _setCloseButtonVisibleCallback;  // shows or hides the close button of the tab bar
  std::function<void()> _overrideCloseCallback;
  State _state = State::ModulesList;
};
void Describe(engine::TypeBuilder<ModuleBuildHubController::State>& t);

}  // namespace ui
