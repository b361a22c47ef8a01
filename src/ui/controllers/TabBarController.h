#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "ui/controllers/TabBarView.h"

namespace ui {

class AbstractSwitcher;

// What may lie behind a screen.
enum class BackgroundType : int32_t {
  Default = 0,
  Type1 = 1,
  Type2 = 2,
  Type3 = 3,
  Type4 = 4,
  Type5 = 5,
  Type6 = 6,
  Type7 = 7,
  Type9 = 8,
  Type10 = 9
};
void Describe(engine::TypeBuilder<BackgroundType>& t);

// Beside the controller of a screen that a tab opens.
class TabBarItemInfo final : public engine::Component {
 public:
  ENGINE_TYPE(TabBarItemInfo)

  int32_t WindowUiElementId() const { return _windowUiElementId; }
  BackgroundType Background() const { return _backgroundType; }
  const engine::LocalizedString& Name() const { return _name; }

 private:
  int32_t _windowUiElementId = 0;
  BackgroundType _backgroundType = BackgroundType::Default;
  engine::LocalizedString _name;
};

// Several screens in one place, of which the player opens one at a time by its tab. Rules that the owner gives tell
// which tabs there are, which can't be opened yet, and where something new waits.
class TabBarController final : public GenericController<TabBarView>, public TabBarView::IEventsHandler {
 public:
  ENGINE_TYPE(TabBarController)

  struct BackgroundDescription {
    ENGINE_RECORD(BackgroundDescription)
    BackgroundType Type = BackgroundType::Default;
    bool IsTransparent = false;
  };

  // Tabs are known to them by their ids, the selected one may be none.
  using TabVisibleCheck = std::function<bool(std::optional<int32_t> selectedId, int32_t tabId)>;
  using TabAvailableCheck = std::function<bool(int32_t tabId, bool showMessage)>;
  using TabAlertCheck = std::function<bool(AbstractController& controller)>;
  using TabGuidelineCheck = std::function<bool(int32_t tabId)>;
  using OnTabChangedCallback = std::function<void(AbstractController* previous, AbstractController* current)>;
  using OverrideCallback = std::function<void(int32_t index)>;

  // Once, with the screens that the template names or, for code that adds all by itself, without.
  void InitializeFrom(bool initializeNested);
  void ClearView();
  // Hides the screen, and takes its view into the bar's. With a callback the tab only calls that. Without an id the tab
  // has that of the screen's TabBarItemInfo.
  void AddTab(AbstractController& controller, OverrideCallback callback = {});
  void AddTab(AbstractController& controller, int32_t tabUiElementId, OverrideCallback callback = {});
  void AddTab(AbstractController& controller, const TabBarItemInfo* tabBarItemInfo, int32_t tabUiElementId,
              OverrideCallback callback);
  int32_t TabsCount() const { return static_cast<int32_t>(_nestedControllers.size()); }

  // Any of them may be empty: then all tabs are there, can be opened, and have no marks.
  void SetCheckers(TabVisibleCheck visible, TabAvailableCheck available, TabAlertCheck alert,
                   TabGuidelineCheck guideline);
  void SetOnTabChangedCallback(OnTabChangedCallback callback) { _tabChangedCallback = std::move(callback); }
  // Asks the rules again.
  void RefreshTabs() const;

  // Opens a screen once the present one has closed, and then calls back. Nothing for a tab that isn't available.
  void SetSelected(int32_t index, std::function<void()> callback = {});
  bool CanSelectTabIndex(int32_t index, bool showErrorMessage) const;
  bool CanSelectTabId(int32_t tabUiElementId, bool showErrorMessage) const;
  bool IsCurrentTab(const AbstractController* controller) const;
  bool IsCurrentTab(int32_t index) const;

  // The first one; none when there is no such tab.
  std::optional<int32_t> TryGetIndex(int32_t tabUiElementId) const;
  std::optional<int32_t> TryGetFirstIndex(const AbstractController& controller) const;
  // None also for tabs with the id -1.
  std::optional<int32_t> TryGetSelectedTabUiElementId() const;
  std::optional<int32_t> TryGetTabUiElementId(int32_t index) const;

  // Whether one sees through the background of the selected tab.
  bool IsBackgroundTransparent() const;

  // Closed, it forgets which tab was selected.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  void OnTabSelected(int32_t index) override;

 private:
  bool HasTab(int32_t index) const { return index >= 0 && index < TabsCount(); }
  bool CheckIndex(int32_t index) const;  // logs a wrong one
  AbstractController* ControllerAt(int32_t index) const { return _nestedControllers[static_cast<size_t>(index)].Get(); }
  void ShowSelected(int32_t index, const std::function<void()>& callback);
  void OnTabChanged(AbstractController* previous, AbstractController* current) const;

  bool _blockReopening = false;
  std::vector<engine::Ref<AbstractController>> _nestedControllers;  // in the order of the tabs
  std::vector<BackgroundDescription> _backgrounds;
  engine::Ref<AbstractSwitcher> _backgroundSwitcher;

  std::unordered_map<const AbstractController*, BackgroundType> _controllerBackgrounds;
  std::unordered_map<int32_t, OverrideCallback> _overrideCallbacks;
  BackgroundType _currentBackgroundType = BackgroundType::Default;
  engine::Ref<AbstractController> _selectedController;
  std::optional<int32_t> _selectedTabIndex;
  OnTabChangedCallback _tabChangedCallback;
  TabVisibleCheck _tabVisibleCheck;
  TabAvailableCheck _tabAvailableCheck;
  TabAlertCheck _tabAlertCheck;
  TabGuidelineCheck _tabGuidelineCheck;
};

}  // namespace ui
