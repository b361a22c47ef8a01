#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "ui/controllers/tabs/TabBarView.h"

namespace ui {

class AbstractSwitcher;

// The kind of background that a screen has.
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

// Belongs beside the controller of a screen that a tab opens.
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

// Several screens in one place; the player opens one at a time by its tab. The owner's rules decide which tabs are
// shown, which tabs are locked, and which tabs have an alert.
class TabBarController final : public GenericController<TabBarView>, public TabBarView::IEventsHandler {
 public:
  ENGINE_TYPE(TabBarController)

  struct BackgroundDescription {
    ENGINE_RECORD(BackgroundDescription)
    BackgroundType Type = BackgroundType::Default;
    bool IsTransparent = false;
  };

  // The rules get the ids of tabs. There may be no selected tab.
  using TabVisibleCheck = std::function<bool(std::optional<int32_t> selectedId, int32_t tabId)>;
  using TabAvailableCheck = std::function<bool(int32_t tabId, bool showMessage)>;
  using TabAlertCheck = std::function<bool(AbstractController& controller)>;
  using TabGuidelineCheck = std::function<bool(int32_t tabId)>;
  using OnTabChangedCallback = std::function<void(AbstractController* previous, AbstractController* current)>;
  using OverrideCallback = std::function<void(int32_t index)>;

  // Call it once. Adds the screens that the template names; pass false if your code adds all screens itself.
  void InitializeFrom(bool initializeNested);
  void ClearView();
  // Hides the screen, and moves its view below the bar's view. With a callback, a click on the tab only calls the
  // callback. Without an id, the tab has the id from the screen's TabBarItemInfo.
  void AddTab(AbstractController& controller, OverrideCallback callback = {});
  void AddTab(AbstractController& controller, int32_t tabUiElementId, OverrideCallback callback = {});
  void AddTab(AbstractController& controller, const TabBarItemInfo* tabBarItemInfo, int32_t tabUiElementId,
              OverrideCallback callback);
  int32_t TabsCount() const { return static_cast<int32_t>(_nestedControllers.size()); }

  // Each rule may be empty. Without rules, all tabs are shown and can be opened, and none has an alert.
  void SetCheckers(TabVisibleCheck visible, TabAvailableCheck available, TabAlertCheck alert,
                   TabGuidelineCheck guideline);
  void SetOnTabChangedCallback(OnTabChangedCallback callback) { _tabChangedCallback = std::move(callback); }
  // Applies the rules again.
  void RefreshTabs() const;

  // Opens a screen once the current one has closed, then calls back. Does nothing if the tab isn't available.
  void SetSelected(int32_t index, std::function<void()> callback = {});
  bool CanSelectTabIndex(int32_t index, bool showErrorMessage) const;
  bool CanSelectTabId(int32_t tabUiElementId, bool showErrorMessage) const;
  bool IsCurrentTab(const AbstractController* controller) const;
  bool IsCurrentTab(int32_t index) const;

  // The index of the first tab with that id. Nothing if there is no such tab.
  std::optional<int32_t> TryGetIndex(int32_t tabUiElementId) const;
  std::optional<int32_t> TryGetFirstIndex(const AbstractController& controller) const;
  // The id of the selected tab. Nothing if no tab is selected, or if its id is -1.
  std::optional<int32_t> TryGetSelectedTabUiElementId() const;
  std::optional<int32_t> TryGetTabUiElementId(int32_t index) const;

  // Whether the selected tab has a transparent background.
  bool IsBackgroundTransparent() const;

  // Closing the bar clears the selection.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  void OnTabSelected(int32_t index) override;

 private:
  bool HasTab(int32_t index) const { return index >= 0 && index < TabsCount(); }
  bool CheckIndex(int32_t index) const;  // logs an invalid index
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
