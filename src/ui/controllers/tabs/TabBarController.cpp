/*
 * Shows one of several screens at a time and keeps a bar of tabs in step with them. AddTab gives a
 * screen and its tab the same index, which is also the key in _overrideCallbacks. A click reaches
 * OnTabSelected, which runs the tab's callback or goes on to SetSelected; this asks the rules,
 * closes the open screen and leaves the rest to ShowSelected. The close may end later, so its
 * callback looks at the selection again before it opens anything.
 */
#include "ui/controllers/tabs/TabBarController.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "ui/framework/style/Switchers.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("TabBarController");

// There is no Type8, so the last names and numbers differ: Type9 is 8 and Type10 is 9.
// ShowSelected passes the number to the switcher, so the switcher's states have to follow the
// numbers.
void Describe(engine::TypeBuilder<BackgroundType>& t) {
  using Type = BackgroundType;
  t.Value("Default", Type::Default).Value("Type1", Type::Type1).Value("Type2", Type::Type2);
  t.Value("Type3", Type::Type3).Value("Type4", Type::Type4).Value("Type5", Type::Type5);
  t.Value("Type6", Type::Type6).Value("Type7", Type::Type7).Value("Type9", Type::Type9);
  t.Value("Type10", Type::Type10);
}

void TabBarItemInfo::Describe(engine::TypeBuilder<TabBarItemInfo>& t) {
  t.Base<engine::Component>();
  t.Field("_windowUiElementId", &TabBarItemInfo::_windowUiElementId);
  t.Field("_backgroundType", &TabBarItemInfo::_backgroundType);
  t.Field("_name", &TabBarItemInfo::_name);
}

void TabBarController::BackgroundDescription::Describe(engine::TypeBuilder<BackgroundDescription>& t) {
  t.Field("Type", &BackgroundDescription::Type);
  t.Field("IsTransparent", &BackgroundDescription::IsTransparent);
}

void TabBarController::Describe(engine::TypeBuilder<TabBarController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &TabBarController::_view);
  t.Field("_blockReopening", &TabBarController::_blockReopening);
  t.Field("_nestedControllers", &TabBarController::_nestedControllers);
  t.Field("_backgrounds", &TabBarController::_backgrounds);
  t.Field("_backgroundSwitcher", &TabBarController::_backgroundSwitcher);
}

// --- Tabs

void TabBarController::InitializeFrom(bool initializeNested) {
  View().EventsHandler = this;
  // A copy, because ClearView empties _nestedControllers and AddTab fills it again.
  const auto nested = _nestedControllers;
  ClearView();
  if (!initializeNested) return;
  for (const auto& controller : nested) AddTab(*controller);
}

void TabBarController::ClearView() {
  View().RemoveTabs();
  _nestedControllers.clear();
  // These callbacks are found by index, and the next tab added gets index 0 again.
  _overrideCallbacks.clear();
}

void TabBarController::AddTab(AbstractController& controller, OverrideCallback callback) {
  const auto* info = controller.Find<TabBarItemInfo>();
  // Without a TabBarItemInfo, the id is 0, and the tab gets an empty name and the default
  // background.
  AddTab(controller, info, info ? info->WindowUiElementId() : 0, std::move(callback));
}

void TabBarController::AddTab(AbstractController& controller, int32_t tabUiElementId, OverrideCallback callback) {
  AddTab(controller, controller.Find<TabBarItemInfo>(), tabUiElementId, std::move(callback));
}

void TabBarController::AddTab(AbstractController& controller, const TabBarItemInfo* tabBarItemInfo,
                              int32_t tabUiElementId, OverrideCallback callback) {
  controller.SetVisible(false);
  _controllerBackgrounds[&controller] = tabBarItemInfo ? tabBarItemInfo->Background() : BackgroundType::Default;
  // Has to be read before the screen is added: with two tabs present, the new one gets index 2,
  // but the count is 3 right afterwards.
  const int32_t index = TabsCount();
  _nestedControllers.emplace_back(&controller);
  if (callback) _overrideCallbacks[index] = std::move(callback);
  View().AddTab(&controller.View(), index, tabUiElementId,
                tabBarItemInfo ? tabBarItemInfo->Name() : engine::LocalizedString());
}

bool TabBarController::CheckIndex(int32_t index) const {
  if (HasTab(index)) return true;
  kLog.Error("Index {Index} should be less than {ActualSize}. {Stack}", index, TabsCount(), engine::CurrentStackText());
  return false;
}

std::optional<int32_t> TabBarController::TryGetIndex(int32_t tabUiElementId) const {
  for (int32_t i = 0; i < TabsCount(); ++i)
    if (View().GetTabUiElementId(i) == tabUiElementId) return i;
  return std::nullopt;
}

std::optional<int32_t> TabBarController::TryGetFirstIndex(const AbstractController& controller) const {
  for (int32_t i = 0; i < TabsCount(); ++i)
    if (ControllerAt(i) == &controller) return i;
  return std::nullopt;
}

std::optional<int32_t> TabBarController::TryGetSelectedTabUiElementId() const {
  return _selectedTabIndex ? TryGetTabUiElementId(*_selectedTabIndex) : std::nullopt;
}

std::optional<int32_t> TabBarController::TryGetTabUiElementId(int32_t index) const {
  // Uses HasTab instead of CheckIndex, so an index out of range gives nothing and logs no error.
  if (!HasTab(index)) return std::nullopt;
  const int32_t id = View().GetTabUiElementId(index);
  return id == -1 ? std::nullopt : std::optional(id);
}

bool TabBarController::IsBackgroundTransparent() const {
  const auto background = std::ranges::find(_backgrounds, _currentBackgroundType, &BackgroundDescription::Type);
  // A type that isn't listed in _backgrounds counts as opaque.
  return background != _backgrounds.end() && background->IsTransparent;
}

// --- Checks

void TabBarController::SetCheckers(TabVisibleCheck visible, TabAvailableCheck available, TabAlertCheck alert,
                                   TabGuidelineCheck guideline) {
  _tabVisibleCheck = std::move(visible);
  _tabAvailableCheck = std::move(available);
  _tabAlertCheck = std::move(alert);
  _tabGuidelineCheck = std::move(guideline);
  RefreshTabs();
}

void TabBarController::RefreshTabs() const {
  const TabBarView& view = View();
  const std::optional<int32_t> selectedId = TryGetSelectedTabUiElementId();
  for (int32_t i = 0; i < TabsCount(); ++i) {
    const int32_t id = view.GetTabUiElementId(i);
    AbstractController* controller = ControllerAt(i);
    const bool isSelected = IsCurrentTab(controller);
    // Passes false, since a refresh asks about every tab and must not open message boxes.
    view.SetTabLocked(i, !CanSelectTabId(id, false));
    view.SetTabVisible(i, !_tabVisibleCheck || _tabVisibleCheck(selectedId, id));
    view.SetAlertVisible(i, !isSelected && controller && _tabAlertCheck && _tabAlertCheck(*controller));
    view.SetGuidelineVisible(i, _tabGuidelineCheck && _tabGuidelineCheck(id));
  }
}

bool TabBarController::CanSelectTabIndex(int32_t index, bool showErrorMessage) const {
  return CheckIndex(index) && CanSelectTabId(View().GetTabUiElementId(index), showErrorMessage);
}

bool TabBarController::CanSelectTabId(int32_t tabUiElementId, bool showErrorMessage) const {
  return !_tabAvailableCheck || _tabAvailableCheck(tabUiElementId, showErrorMessage);
}

// --- Selected tab

bool TabBarController::IsCurrentTab(const AbstractController* controller) const {
  // Compares screens, not indices: if one screen was added under two tabs, both count as current
  // while it is selected.
  return controller && controller == _selectedController.Get();
}

bool TabBarController::IsCurrentTab(int32_t index) const {
  return CheckIndex(index) && IsCurrentTab(ControllerAt(index));
}

void TabBarController::OnTabSelected(int32_t index) {
  const auto entry = _overrideCallbacks.find(index);
  // A tab with a callback skips SetSelected, so neither the availability rule nor the selection
  // comes into play. Code that calls SetSelected directly passes these callbacks by.
  if (entry == _overrideCallbacks.end()) return SetSelected(index);
  const OverrideCallback callback = entry->second;  // a copy: the call may rebuild the tabs
  callback(index);
}

void TabBarController::SetSelected(int32_t index, std::function<void()> callback) {
  if (!CanSelectTabIndex(index, true)) return;
  const engine::Ref<AbstractController> previous = _selectedController;
  // Returns without calling back. If _blockReopening is off, the open screen is closed and then
  // shown again.
  if (_blockReopening && IsCurrentTab(ControllerAt(index))) return;
  if (!previous || !previous->IsVisible()) return ShowSelected(index, callback);

  // The previous tab may ask the player before it closes, and close only after this bar is gone.
  const engine::Ref<TabBarController> self(this);
  // Suppose tab 0 is closing for tab 1 when tab 2 is clicked, and both callbacks run in that
  // order. The first still finds screen 0 selected and opens 1. The second finds screen 1 instead
  // of 0 and calls SetSelected(2), which closes 1 before 2 opens.
  previous->SetVisible(false, [self, previous, index, callback = std::move(callback)] {
    TabBarController* bar = self.Get();
    if (!bar || !bar->_selectedController) return;  // the bar was closed meanwhile
    if (bar->_selectedController == previous) return bar->ShowSelected(index, callback);
    bar->SetSelected(index, callback);  // another tab was selected meanwhile: it closes first
  });
}

void TabBarController::ShowSelected(int32_t index, const std::function<void()>& callback) {
  // Checked again because the tabs may have been rebuilt while the previous screen was closing.
  // The availability rule isn't asked again.
  if (!CheckIndex(index)) return;
  kLog.Info("Set selected tab index (TabIndex={TabIndex})", index);
  AbstractController* previous = _selectedController.Get();
  AbstractController* selected = ControllerAt(index);
  // The selection is set before the screen opens, so code that runs during the opening already
  // sees the new tab as current.
  _selectedController = selected;
  _selectedTabIndex = index;
  if (selected) {
    selected->SetVisible(true);
    if (AbstractSwitcher* switcher = _backgroundSwitcher.Get()) {
      _currentBackgroundType = _controllerBackgrounds[selected];
      switcher->SetState(static_cast<int32_t>(_currentBackgroundType));
    }
  }
  View().SetSelected(index);
  OnTabChanged(previous, selected);
  if (callback) callback();
}

void TabBarController::OnTabChanged(AbstractController* previous, AbstractController* current) const {
  // Comes before the callback, so that the owner finds the tabs already updated for the new
  // selection.
  RefreshTabs();
  if (_tabChangedCallback) _tabChangedCallback(previous, current);
}

void TabBarController::SetVisible(bool value) {
  if (AbstractController* selected = _selectedController.Get(); selected && !value) {
    if (selected->IsVisible()) selected->SetVisible(false);
    // If a close ends after this, its callback finds no selection and opens nothing, so a closed
    // bar doesn't bring up another screen.
    _selectedController = nullptr;
    _selectedTabIndex = std::nullopt;
  }
  AbstractController::SetVisible(value);
}

}  // namespace ui
