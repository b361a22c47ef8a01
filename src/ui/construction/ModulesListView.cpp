/*
 * Binds the list's view data to scene objects at three nested levels: the whole list, an account
 * level, and a module's level within it. Each view binds and subscribes in Initialize and undoes
 * this in Cleanup, so the same view can later show other data. Scrolling works through the view
 * data: a module's view records its scene object there while it is bound, and the list's view
 * scrolls to that object.
 */
#include "ui/construction/ModulesListView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

// --- ModulesListView

void ModulesListView::Describe(engine::TypeBuilder<ModulesListView>& t) {
  t.Base<BaseView>();
  t.Field("_autoScrollTo", &ModulesListView::_autoScrollTo);
  t.Field("_modulesList", &ModulesListView::_modulesList);
}

void ModulesListView::Initialize(ModulesLevelsListViewData& viewData) {
  _modulesList.Bind(viewData.LevelsList.Map().AsIndexed());
}

void ModulesListView::Cleanup(ModulesLevelsListViewData&) {
  _modulesList.Clear();
}

void ModulesListView::ScrollTo(const ModuleInListViewData& module) const {
  // The object is set only while a view is bound to the entry; without one, the call does nothing.
  if (const engine::SceneObject* entry = module.ElementObject.Get())
    _autoScrollTo->ScrollToWithDelay(*engine::RectTransform::Of(*entry), {.Animate = false}, 1, 0);
}

// --- LevelInListView

void Describe(engine::TypeBuilder<LevelInListView::ModuleListLevelStyle>& t) {
  using Style = LevelInListView::ModuleListLevelStyle;
  t.Value("NotAvailable", Style::NotAvailable).Value("Available", Style::Available);
}

void LevelInListView::Describe(engine::TypeBuilder<LevelInListView>& t) {
  t.Base<BaseView>();
  t.Field("_styles", &LevelInListView::_styles);
  t.Field("_levelView", &LevelInListView::_levelView);
  t.Field("_modulesList", &LevelInListView::_modulesList);
}

void LevelInListView::Initialize(ModulesLevelUnlockViewData& viewData) {
  const auto showLevel = [this](int32_t level) { _levelView->SetText(std::to_string(level)); };
  const auto showAvailable = [this](bool available) {
    _styles.SetValue(available ? ModuleListLevelStyle::Available : ModuleListLevelStyle::NotAvailable);
  };
  _levelChanges = viewData.AccountLevel.Subscribe(showLevel);
  _availableChanges = viewData.Available.Subscribe(showAvailable);
  // The current values are applied directly, so the view is right from the start and doesn't have
  // to wait for the first change.
  showLevel(viewData.AccountLevel.Value());
  showAvailable(viewData.Available.Value());
  _modulesList.Bind(viewData.Modules.Map().AsIndexed());
}

void LevelInListView::Cleanup(ModulesLevelUnlockViewData&) {
  _modulesList.Clear();
  // The handlers capture this view, so they have to end here; otherwise the old data could still
  // change a view that shows another level.
  _levelChanges.End();
  _availableChanges.End();
}

// --- ModuleLevelView

void Describe(engine::TypeBuilder<ModuleLevelView::ModuleViewState>& t) {
  using State = ModuleLevelView::ModuleViewState;
  t.Value("Locked", State::Locked).Value("LockedSelected", State::LockedSelected);
  t.Value("CanBeBuild", State::CanBeBuild).Value("CanBeBuildSelected", State::CanBeBuildSelected);
  t.Value("Normal", State::Normal).Value("NormalSelected", State::NormalSelected);
  t.Value("BuildingInProgress", State::BuildingInProgress);
  t.Value("BuildingInProgressSelected", State::BuildingInProgressSelected);
}

void ModuleLevelView::Describe(engine::TypeBuilder<ModuleLevelView>& t) {
  using Self = ModuleLevelView;
  t.Base<BaseView>();
  t.Field("_alertView", &Self::_alertView);
  t.Field("_guidelineView", &Self::_guidelineView);
  t.Field("_icon", &Self::_icon);
  t.Field("_stateSwitcher", &Self::_stateSwitcher);
  t.Field("_selectButton", &Self::_selectButton);
  t.Field("_titleLocalizeEvent", &Self::_titleLocalizeEvent);
  t.Field("_levelLocalizedString", &Self::_levelLocalizedString);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
  t.Field("_timerSwitcher", &Self::_timerSwitcher);
  t.Field("_countdownController", &Self::_countdownController);
  t.Field("_itemsList", &Self::_itemsList);
}

void ModuleLevelView::OnCreate() {
  // The texts are nested: the title's "module-level" is itself a localized string, whose own
  // "module-level" is the number. The title gets a copy of that string, so the number's variable
  // has to be set before the copy is made. The wiring is done once; later updates change only the
  // values of the variables.
  _levelLocalizedString.Variables().Set("module-level", _levelValueVariable);
  engine::VariableList& variables = _titleLocalizeEvent->GetString().Variables();
  variables.Set("module-name", _nameLocalizedString);
  variables.Set("module-level", std::make_shared<engine::LocalizedString>(_levelLocalizedString));
}

void ModuleLevelView::Initialize(ModuleInListViewData& moduleInList) {
  // Lets ModulesListView::ScrollTo find this entry.
  moduleInList.ElementObject = &Object();
  _alertView.Bind(moduleInList.ShowAlert);
  _guidelineView.Bind(moduleInList.GuidelineVisible);
  _icon.Bind(moduleInList.Icon);
  _countdownController.Bind(moduleInList.BuildTime);
  _selectButton.Bind(moduleInList.SelectCommand);
  _itemsList.Bind(moduleInList.NewItems.Map().AsIndexed());
  _nameChanges = moduleInList.Name.Subscribe([this](const auto& name) { UpdateModuleName(name); });
  // State and selection share one handler, because the style depends on both. The handler ignores
  // the value it is given and reads both from the view data.
  _stateChanges = moduleInList.State.Subscribe([this](auto) { UpdateState(); });
  _selectedChanges = moduleInList.Selected.Subscribe([this](bool) { UpdateState(); });
  UpdateModuleName(moduleInList.Name.Value());
  // UpdateState reads ViewData() and not the argument, so ViewData() must already return this
  // entry's data when Initialize runs.
  UpdateState();
}

void ModuleLevelView::Cleanup(ModuleInListViewData& moduleInList) {
  // Once this view is released it may show another entry, and scrolling to the old one must not
  // lead here.
  moduleInList.ElementObject = nullptr;
  _alertView.Clear();
  _guidelineView.Clear();
  _icon.Clear();
  _countdownController.Clear();
  _selectButton.Clear();
  _itemsList.Clear();
  _nameChanges.End();
  _stateChanges.End();
  _selectedChanges.End();
}

// The values of ModuleState must equal those of the unselected ModuleViewState entries, with each
// selected value one higher: a state with the value 2 is styled as 3 when selected. Only the style
// gets the selected value; the state switcher gets the plain one. The timer switcher gets false
// only while the level is being built.
void ModuleLevelView::UpdateState() {
  const auto state = static_cast<int32_t>(ViewData()->State.Value());
  _timerSwitcher->SetState(ViewData()->State.Value() != ModuleInListViewData::ModuleState::Building);
  _stateSwitcher.SetState(static_cast<ModuleViewState>(state));
  _uiStyleGroupConfig.SetValue(static_cast<ModuleViewState>(state + (ViewData()->Selected.Value() ? 1 : 0)));
}

void ModuleLevelView::UpdateModuleName(const ModuleInListViewData::LeveledName& name) const {
  // The title holds this same string object as its "module-name", so the new name is copied into
  // it. Pointing _nameLocalizedString at another object would leave the title with the old name.
  core::LocalizationUtils::CopyFrom(*_nameLocalizedString, name.Module);
  _levelValueVariable->Set(name.Level);
}

}  // namespace ui
