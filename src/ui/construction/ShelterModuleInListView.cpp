/*
 * Drives one row of the module list: its texts, picture, upgrade button, timer and overall look.
 * The state setters store a flag and then run UpdateViewState, which derives the button text, the
 * timer's visibility and one ViewState from the stored flags together, so these setters can come
 * in any order. SetTimer also changes the timer's visibility, so it belongs after them. Taps on
 * the row, the select button and the upgrade button meet in OnClick, which runs the handler set by
 * the owner.
 */
#include "ui/construction/ShelterModuleInListView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/construction/UpgradeButtonWidgetController.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

using core::LocalizationUtils::CopyFrom;

// A new ViewState needs an entry here as well as in the enum; the state switcher and the style
// group are both typed on it.
void Describe(engine::TypeBuilder<ShelterModuleInListView::ViewState>& t) {
  using State = ShelterModuleInListView::ViewState;
  t.Value("Locked", State::Locked).Value("LockedSelected", State::LockedSelected);
  t.Value("CanBeBuild", State::CanBeBuild).Value("CanBeBuildSelected", State::CanBeBuildSelected);
  t.Value("Normal", State::Normal).Value("NormalSelected", State::NormalSelected);
  t.Value("BuildingInProgress", State::BuildingInProgress);
  t.Value("BuildingInProgressSelected", State::BuildingInProgressSelected);
  t.Value("CraftSomething", State::CraftSomething).Value("CraftSomethingSelected", State::CraftSomethingSelected);
  t.Value("WithAlert", State::WithAlert).Value("WithAlertSelected", State::WithAlertSelected);
  t.Value("MaxLevelReached", State::MaxLevelReached).Value("MaxLevelReachedSelected", State::MaxLevelReachedSelected);
}

// Nothing else in the class assigns the Ref fields listed here, so they depend on this
// registration. The shared title variables and the state flags stay out because the class sets
// them itself.
void ShelterModuleInListView::Describe(engine::TypeBuilder<ShelterModuleInListView>& t) {
  using Self = ShelterModuleInListView;
  t.Base<BaseView>().Implements<engine::IPointerHandler>();
  t.Field("_icon", &Self::_icon);
  t.Field("_guidelineView", &Self::_guidelineView);
  t.Field("_stateSwitcher", &Self::_stateSwitcher);
  t.Field("_selectButton", &Self::_selectButton);
  t.Field("_buildButtonText", &Self::_buildButtonText);
  t.Field("_openButtonText", &Self::_openButtonText);
  t.Field("_upgradeButton", &Self::_upgradeButton);
  t.Field("_titleLocalizeEvent", &Self::_titleLocalizeEvent);
  t.Field("_descriptionLocalizeEvent", &Self::_descriptionLocalizeEvent);
  t.Field("_selectedSwitcher", &Self::_selectedSwitcher);
  t.Field("_levelLocalizedString", &Self::_levelLocalizedString);
  t.Field("_uiStyleGroupConfig", &Self::_uiStyleGroupConfig);
  t.Field("_timerSwitcher", &Self::_timerSwitcher);
  t.Field("_countdownController", &Self::_countdownController);
  t.Field("_alertAnimation", &Self::_alertAnimation);
}

void ShelterModuleInListView::OnCreate() {
  _selectButton->OnClick().Add(this, [this] { OnClick(); });
  _upgradeButton->SetOnClickCallback([this] { OnClick(); });
  // The title receives shared pointers, not values. SetName later changes the objects behind them,
  // so connecting them once is enough.
  engine::VariableList& variables = _titleLocalizeEvent->GetString().Variables();
  variables.Set("module-name", _nameLocalizedString);
  variables.Set("module-level", _levelVariable);
}

void ShelterModuleInListView::OnClick() const {
  const auto callback = _onModuleClick;  // a copy: the call may set another one
  if (callback) callback();
}

// --- Name, picture and level

void ShelterModuleInListView::SetName(const core::LocalizedReference& name, int32_t level) const {
  CopyFrom(*_nameLocalizedString, name);
  engine::LocalizedString levelText = _levelLocalizedString;
  levelText.Variables().Set("module-level", std::make_shared<engine::IntVariable>(level));
  // Text() makes a plain string at this moment, so a change of language needs another SetName call
  // to renew it. Level 3 gives the level text with 3 in it; level 0 gives an empty string and the
  // title shows the name without a level.
  _levelVariable->Set(level < 1 ? std::string() : levelText.Text());
}

void ShelterModuleInListView::SetShortDescription(const core::LocalizedReference& description) const {
  engine::LocalizedText& text = *_descriptionLocalizeEvent;
  // An empty description hides the label and leaves its previous text in place.
  text.Object().SetActive(!description.IsEmpty());
  if (!description.IsEmpty()) CopyFrom(text.GetString(), description);
}

void ShelterModuleInListView::SetIcon(const std::string& atlasName, const std::string& spriteName) const {
  // The icon is optional: without one the call does nothing.
  if (AssetImageController* icon = _icon.Get()) icon->InitializeFrom(atlasName, spriteName);
}

void ShelterModuleInListView::SetNextLevel(int32_t nextLevel) const {
  _upgradeButton->SetupModuleLevel(nextLevel);
}

void ShelterModuleInListView::SetCanBeUpgraded(bool value) const {
  _upgradeButton->SetModuleCanBeUpgraded(value);
}

// --- State

void ShelterModuleInListView::SetModuleState(ModuleState state) {
  _moduleState = state;
  UpdateViewState();
}

void ShelterModuleInListView::SetSelected(bool selected) {
  _isSelected = selected;
  // Selection shows twice, in this switcher and in the odd ViewState values, so both are updated
  // together.
  _selectedSwitcher->SetState(selected);
  UpdateViewState();
}

void ShelterModuleInListView::SetAlertVisible(bool visible) {
  _hasAlert = visible;
  UpdateViewState();
}

void ShelterModuleInListView::SetMaxLevelReached(bool value) {
  _maxLevelReached = value;
  UpdateViewState();
}

// Reads _maxLevelReached from the row, while the other inputs are passed in. Example: Normal (2)
// gives 4, or 5 when selected; with the top level reached the same selected row gives 12 + 1 = 13.
ShelterModuleInListView::ViewState ShelterModuleInListView::GetViewState(ModuleState moduleState, bool isSelected,
                                                                         bool hasAlert) const {
  auto state = static_cast<ViewState>(2 * static_cast<int32_t>(moduleState));
  // An alert wins over everything else, even a build in progress. The top level comes next, but
  // gives way to crafting so that a running craft stays visible.
  if (hasAlert)
    state = ViewState::WithAlert;
  else if (_maxLevelReached && moduleState != ModuleState::CraftSomething)
    state = ViewState::MaxLevelReached;
  return static_cast<ViewState>(static_cast<int32_t>(state) + (isSelected ? 1 : 0));
}

void ShelterModuleInListView::UpdateViewState() {
  const bool isToBeBuilt = _moduleState == ModuleState::Locked || _moduleState == ModuleState::CanBeBuild;
  _selectButton->SetName(isToBeBuilt && !_maxLevelReached ? _buildButtonText : _openButtonText);
  // Overrides what SetTimer left: a later SetSelected, for instance, shows or hides the timer by
  // the module state alone.
  ShowTimer(_moduleState == ModuleState::BuildingInProgress);
  const ViewState state = GetViewState(_moduleState, _isSelected, _hasAlert);
  _stateSwitcher.SetState(state);
  _uiStyleGroupConfig.SetValue(state);
}

void ShelterModuleInListView::SetTimer(float duration) {
  ShowTimer(duration > 0);
  CountdownWithProgressController& countdown = *_countdownController;
  // The old callback goes first, so that an earlier countdown can't hide the timer after this
  // call.
  countdown.SetOnCountdownFinishedCallback({});
  if (duration <= 0) return;
  countdown.SetOnCountdownFinishedCallback([this] { ShowTimer(false); });
  // The total and the remaining time are the same here, because the row is told just the seconds
  // left.
  countdown.StartCountdown(duration, duration);
}

void ShelterModuleInListView::ShowTimer(bool visible) const {
  // The switcher's true state means "no timer". The button's name gives up its place while the
  // timer is shown.
  _timerSwitcher->SetState(!visible);
  _selectButton->SetNameVisible(!visible);
}

void ShelterModuleInListView::PlayAlertAnimation() const {
  if (engine::ClipPlayer* animation = _alertAnimation.Get()) animation->Play();
}

void ShelterModuleInListView::SetGuidelineVisible(bool value) const {
  _guidelineView->SetVisible(value);
}

}  // namespace ui
