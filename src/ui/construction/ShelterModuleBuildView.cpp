/*
 * Displays what it is given about one module level and passes clicks on, without deciding anything
 * about the build itself. The click handlers are attached once in OnCreate and look up the current
 * callback at each click, so callbacks can be exchanged at any time. InitializeFrom has to run
 * before SetNewRecipes, because the recipe cells get their click handler from it.
 */
#include "ui/construction/ShelterModuleBuildView.h"

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/Timers.h"
#include "ui/framework/style/Switchers.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

// Only the parts of the view are registered here. The photo studio comes from InjectFrom, and the
// selection controller and callbacks are set at run time.
void ShelterModuleBuildView::Describe(engine::TypeBuilder<ShelterModuleBuildView>& t) {
  using Self = ShelterModuleBuildView;
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_newRecipeView", &Self::_newRecipeView);
  t.Field("_newRecipeList", &Self::_newRecipeList);
  t.Field("_moduleInformation", &Self::_moduleInformation);
  t.Field("_buildButton", &Self::_buildButton);
  t.Field("_buildDuration", &Self::_buildDuration);
  t.Field("_buildCountdown", &Self::_buildCountdown);
  t.Field("_unlockRequirementController", &Self::_unlockRequirementController);
  t.Field("_buildingSwitcher", &Self::_buildingSwitcher);
  t.Field("_closeButton", &Self::_closeButton);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
}

void ShelterModuleBuildView::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager);
}

void ShelterModuleBuildView::InitializeFrom(IItemSelectionController* itemSelectionController) {
  _itemSelectionController = itemSelectionController;
  // This overload only passes on the click target. The requirements follow with the other
  // overload, in SetRequirements.
  _unlockRequirementController->InitializeFrom(itemSelectionController);
}

void ShelterModuleBuildView::OnCreate() {
  _buildButton->OnClick().Add(this, [this] {
    const auto callback = _buildCallback;  // a copy: the call may set another one
    if (callback) callback();
  });
  _closeButton->OnClick().Add(this, [this] {
    // Copied for the same reason as the build callback.
    const auto callback = _closeCallback;
    if (callback) callback();
  });
}

void ShelterModuleBuildView::SetDescription(const core::LocalizedReference& localizedString) const {
  core::LocalizationUtils::CopyFrom(_moduleInformation->GetString(), localizedString);
}

void ShelterModuleBuildView::SetBuildingTime(float duration, float timeLeft) const {
  _buildCountdown->StartCountdown(duration, timeLeft);
}

void ShelterModuleBuildView::SetDuration(float duration) const {
  _buildDuration->SetTime(duration);
}

// The switcher separates a running build from all other states, and the style marks only
// CanBeBuild. NotMeetRequirements, NotEnoughResources and MaxLevelReached therefore look the same
// as far as this method goes.
void ShelterModuleBuildView::SetState(ModuleState state) const {
  _buildingSwitcher->SetState(state == ModuleState::BuildingInProgress);
  _uiStyleGroupConfig.SetValue(state == ModuleState::CanBeBuild);
}

void ShelterModuleBuildView::InitializeBuildButton(std::function<void()> callback,
                                                   std::function<engine::Task<>()> asyncCallback) {
  // The plain callback is kept here and called by the handler from OnCreate, while the task goes
  // to the button itself. Both are overwritten on each call, so an empty argument switches that
  // kind of click off.
  _buildCallback = std::move(callback);
  _buildButton->SetAsyncOnClickHandler(std::move(asyncCallback));
}

void ShelterModuleBuildView::SetNewRecipes(std::span<const core::UniqueId> items,
                                           const ItemDataProvider& itemDataProvider) {
  int32_t count = 0;
  for (const core::UniqueId& templateId : items) {
    const items::ItemPtr item = itemDataProvider(templateId);
    // Skipped before count goes up, so an unknown id leaves no gap: of three ids with the second
    // unknown, the first and third fill cells 0 and 1, and count ends at 2.
    if (!item) continue;
    ItemView& cell = *_newRecipeList.GetOrAdd(count++).Find<ItemView>();
    cell.InitializeFrom(item.get(), true, false);
    cell.ClickEventsHandler = _itemSelectionController;
    cell.SetQuantityVisible(false);
    cell.HideLevelArmor();
    _photoStudioManager->SetItemIcon(item.get(), cell, true);
  }
  // Drops cells left over from a level with more recipes. With no recipes at all, the whole
  // section is hidden.
  _newRecipeList.ClearAfter(count);
  _newRecipeView->SetVisible(count > 0);
}

void ShelterModuleBuildView::SetRequirements(const items::UnlockRequirement& unlockRequirement,
                                             const items::UnlockRequirementChecker& unlockRequirementChecker,
                                             const UnlockRequirementController::Sending& sending) const {
  _unlockRequirementController->InitializeFrom(unlockRequirement, unlockRequirementChecker, sending);
}

void ShelterModuleBuildView::SetCloseButtonVisible(bool visible) const {
  _closeButton->SetVisible(visible);
}

}  // namespace ui
