/*
 * Shows a block of the shelter: its name and, for ordinary blocks, a line for each module with its
 * level or its building progress. InitializeFrom finds the block through any of its modules and
 * rebuilds the lines from a pool. Both buttons lead to the one callback that the owner sets. The
 * module manager comes from InjectFrom, which has to run first.
 */
#include "ui/shelter/BlockInformationPanelView.h"

#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/components/ShelterComponents.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "ui/construction/ShelterModuleInfoView.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

void BlockInformationPanelView::Describe(engine::TypeBuilder<BlockInformationPanelView>& t) {
  using Self = BlockInformationPanelView;
  t.Base<BaseView>();
  t.Field("_specialBlockSwitcher", &Self::_specialBlockSwitcher);
  t.Field("_moduleNameLocalizeStringEvent", &Self::_moduleNameLocalizeStringEvent);
  t.Field("_moduleInfoRoot", &Self::_moduleInfoRoot);
  t.Field("_selectBlockButton", &Self::_selectBlockButton);
  t.Field("_deployButton", &Self::_deployButton);
  t.Field("_moduleViews", &Self::_moduleViewPool);
}

void BlockInformationPanelView::InjectFrom(engine::Scope& scope) {
  scope.Get(_moduleManager);
}

void BlockInformationPanelView::OnCreate() {
  _selectBlockButton->OnClick().Add(this, [this] { OnSelectClick(); });
  _deployButton->OnClick().Add(this, [this] { OnSelectClick(); });
}

// A click is dropped if the current id is empty or there is no callback. Before the first
// InitializeFrom there is no id at all, and the click goes through.
void BlockInformationPanelView::OnSelectClick() const {
  const bool isNothingShown = _currentModule && _currentModule->IsEmpty();
  if (!isNothingShown && _selectModuleCallback) _selectModuleCallback();
}

void BlockInformationPanelView::SetGuidelineVisible(bool value) const {
  _selectBlockButton->SetGuidelineVisible(value, nullptr);
}

void BlockInformationPanelView::InitializeFrom(const core::UniqueId& moduleId) {
  const std::optional<meta::TabData> tabData = _moduleManager->GetTabDataFromModuleId(moduleId);
  // For a module without a block, the panel keeps the previous block and its lines.
  if (!tabData) return;
  _currentModule = moduleId;
  core::LocalizationUtils::CopyFrom(_moduleNameLocalizeStringEvent->GetString(), tabData->BlockHeader);
  const bool isSpecial = _moduleManager->IsSpecialBlockType(moduleId);
  // The switcher gets true for ordinary blocks and false for special ones.
  _specialBlockSwitcher->SetState(!isSpecial);
  const bool hasLines = !isSpecial && !tabData->ModuleUniqueIds.empty();
  _moduleInfoRoot->SetActive(hasLines);
  // Also done when no new lines follow, so that those of the previous block don't stay under the
  // hidden root.
  ClearLines();
  if (!hasLines) return;
  for (const core::UniqueId& id : tabData->ModuleUniqueIds) AddLine(id);
}

// --- Lines for the block's modules

void BlockInformationPanelView::ClearLines() {
  // Each line goes back to the pool before its reference is dropped.
  for (; !_moduleViews.empty(); _moduleViews.pop_back()) _moduleViewPool.Destroy(_moduleViews.back()->Object());
}

void BlockInformationPanelView::AddLine(const core::UniqueId& foundationId) {
  const meta::ShelterModuleFoundationData* foundation = _moduleManager->TryGetShelterModuleFoundation(foundationId);
  const items::ShelterModuleComponent* module = _moduleManager->TryGetShelterModuleComponent(foundationId);
  // A module that lacks its foundation or its component gets no line; the others still do.
  if (!foundation || !module) return;
  auto& line = _moduleViewPool.Instantiate<ShelterModuleInfoView>(*_moduleInfoRoot);
  _moduleViews.emplace_back(&line);
  const int32_t level = module->CurrentLevel;
  // The requirements of the level being built give the total time: for a module at level 2, those
  // of level 3.
  const meta::ShelterModuleBuildRequirement* next = foundation->GetBuildRequirementsFor(level + 1);
  if (module->Status == items::ShelterModuleStatus::Building && module->WillBeReadyAtUtc && next) {
    const float duration = _moduleManager->GetBuildDuration(*next);
    const engine::Duration left = *module->WillBeReadyAtUtc - core::DateTimeUtils::UtcNow();
    // With a duration of 600 and 150 seconds left, the line gets 600 and 150. A duration of zero
    // or less becomes 1, so the total stays positive; the time left turns negative once the ready
    // time has passed.
    line.InitializeFrom(foundation->LocalizedName, level, duration > 0 ? duration : 1,
                        static_cast<float>(left.Seconds()));
  } else {
    line.InitializeFrom(foundation->LocalizedName, level, module->IsModuleBuilt());
  }
  line.SetVisible(true);
}

}  // namespace ui
