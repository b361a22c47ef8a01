#pragma once

#include <functional>
#include <span>

#include "core/values/LocalizedReference.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "ui/construction/UnlockRequirementController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace ui {

class AbstractSwitcher;
class AbstractTimerView;
class CountdownWithProgressController;

// One level of a module that can be built: its requirements and benefits, and the build button or the time left.
class ShelterModuleBuildView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(ShelterModuleBuildView)

  enum class ModuleState {
    NotMeetRequirements = 0,
    NotEnoughResources = 1,
    CanBeBuild = 2,
    BuildingInProgress = 3,
    MaxLevelReached = 4
  };
  using ItemDataProvider = UnlockRequirementController::ItemDataProvider;

  void InjectFrom(engine::Scope& scope) override;
  // The controller is told about taps on the view's items.
  void InitializeFrom(IItemSelectionController* itemSelectionController);

  void SetDescription(const core::LocalizedReference& localizedString) const;
  void SetBuildingTime(float duration, float timeLeft) const;  // seconds
  void SetDuration(float duration) const;                      // seconds that the whole build takes
  void SetState(ModuleState state) const;
  // The build button calls the callback, or begins the task. Both arguments may be empty.
  void InitializeBuildButton(std::function<void()> callback, std::function<engine::Task<>()> asyncCallback);
  void SetNewRecipes(std::span<const core::UniqueId> items, const ItemDataProvider& itemDataProvider);
  void SetRequirements(const items::UnlockRequirement& unlockRequirement,
                       const items::UnlockRequirementChecker& unlockRequirementChecker,
                       const UnlockRequirementController::Sending& sending) const;
  void SetOnCloseButtonClickCallback(std::function<void()> callback) { _closeCallback = std::move(callback); }
  void SetCloseButtonVisible(bool visible) const;

  void OnCreate() override;

 private:
  engine::Ref<BaseView> _newRecipeView;
  GenericListController _newRecipeList;
  engine::Ref<engine::LocalizedText> _moduleInformation;
  engine::Ref<ButtonController> _buildButton;
  engine::Ref<AbstractTimerView> _buildDuration;
  engine::Ref<CountdownWithProgressController> _buildCountdown;
  engine::Ref<UnlockRequirementController> _unlockRequirementController;
  engine::Ref<AbstractSwitcher> _buildingSwitcher;
  engine::Ref<ButtonController> _closeButton;
  UiStyleGroupConfig<bool> _uiStyleGroupConfig;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;
  std::function<void()> _buildCallback;
  std::function<void()> _closeCallback;
};

}  // namespace ui
