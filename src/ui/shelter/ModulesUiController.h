#pragma once

#include <optional>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tween/Tween.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/shelter/ShelterBlockData.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/items/views/containers/ItemsProviderCache.h"

namespace core {
class EventManager;
}
namespace engine {
class CanvasGroup;
}
namespace meta {
class IAlertNotificationManager;
class ShelterModulesManager;
}  // namespace meta

namespace ui {

class ButtonController;
class IShelterScreen;
class QuestGuidelineManager;
class TabBarController;
class UiManager;
class UpgradeButtonWidgetController;

// Contains the full screens of the shelter behind one tab bar, which is visible while a screen is open. At most one
// screen is open. A screen may refuse to close; until it agrees, the player can't enter another screen.
//
// The table in the source file lists all screens, in the order of their tabs. Tabs whose screen the template doesn't
// name are ignored.
class ModulesUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ModulesUiController)

  // Assigns to a tab the id that the tab bar, its design data and quests use.
  struct ShelterTabIdMap {
    ENGINE_RECORD(ShelterTabIdMap)
    meta::ShelterTabId ShelterTabId = meta::ShelterTabId::NullTab;
    int32_t TabUiElementId = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  // Gives the screens the player's account. The provider has to stay valid until Shutdown. Then opens the screen again
  // that was open before.
  void InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  // Does nothing if the open screen refuses to close. If the tab is locked, or a guideline points at another tab, tells
  // the player so. If the shelter has no open screen, Orders opens the battle pass instead, if there is one, unless the
  // player wants to see a certain quest.
  void EnterShelterModule(const meta::TabData& tabData, bool isForQuest = false);
  void CloseShelterModule();
  bool CanEnterModule(const meta::TabData& tabData, bool showError) const;

  bool HasTab(meta::ShelterTabId tabId) const { return _controllerMap.Has(tabId); }
  bool IsTabAvailable(meta::ShelterTabId tabId) const;  // false if the tab is locked
  bool IsTabsInSameGroup(int32_t firstUiElementId, int32_t secondUiElementId) const;
  bool IsTabsInSameGroup(meta::ShelterTabId first, meta::ShelterTabId second) const;
  // Whether the screen has an alert.
  bool HasTabNotification(const AbstractController& controller) const;

  // --- The tab bar

  bool IsTabBarVisible() const;
  bool HandleUserInput() const { return IsTabBarVisible(); }
  bool IsTabBarBackgroundTransparent() const;
  bool IsTabVisible(int32_t uiElementId) const;         // whether it is the selected tab
  bool IsTabVisibleInGroup(int32_t uiElementId) const;  // whether it is in the same group as the selected tab
  int32_t GetTabsCount() const;
  std::optional<int32_t> TryGetTabUiElementId(int32_t index) const;
  int32_t GetTabUiElementId(meta::ShelterTabId tabId) const;             // 0 if the tab has no id
  meta::ShelterTabId GetShelterTabIdByWindowId(int32_t windowId) const;  // NullTab if no tab opens the window
  void SetTabBarCloseButtonVisible(bool visible) const;

  // Covers everything while the player has to wait for data.
  void SetRetrievingInformation(bool retrieving);

  // Returns the first screen of that class, or null.
  template <class T>
  T* TryGetController() const {
    for (const auto& [tab, controller] : _controllerMap)
      if (T* found = engine::As<T>(controller.Get())) return found;
    return nullptr;
  }

  void OnCreate() override;

 private:
  struct Screen;
  static const std::vector<Screen>& Screens();

  // All screens that implement IShelterScreen, each with its first tab.
  engine::OrderedMap<IShelterScreen*, meta::ShelterTabId> ShelterScreens() const;
  AbstractController* OpenController() const;                           // null if no screen is open
  bool IsModuleBlockedByGuideline(const meta::TabData& tabData) const;  // also tells the player so
  const items::IItemsFilter* GetTabInteractableItemsFilter(meta::ShelterTabId tabId) const;
  void AddTabs();
  void SetTabBarCheckers();
  void ProceedOpenModule(meta::TabData tabData);
  void UpdateOpenScreen();
  void UpdateUpgradeButton();
  void OnModuleExited();

  engine::Ref<engine::CanvasGroup> _retrievingInformationView;
  int32_t _tabBarUiElementId = 0;
  engine::Ref<TabBarController> _tabBarController;
  engine::Ref<ButtonController> _tabBarBackButton;
  std::vector<engine::Ref<engine::CanvasGroup>> _tabBarElementsCanvasGroups;
  std::vector<ShelterTabIdMap> _shelterTabIdMap;
  engine::Ref<UpgradeButtonWidgetController> _upgradeButtonController;  // upgrades the module of the open screen

  engine::Ref<AbstractController> _battlePassController;
  engine::Ref<AbstractController> _inventoryController;
  engine::Ref<AbstractController> _characterStatusAndItemsController;
  engine::Ref<AbstractController> _skillHubController;
  engine::Ref<AbstractController> _characterBodyPartReplacementController;
  engine::Ref<AbstractController> _characterCustomizationController;
  engine::Ref<AbstractController> _weaponTuningController;
  engine::Ref<AbstractController> _bodyPartTuningController;
  engine::Ref<AbstractController> _shoppingController;
  engine::Ref<AbstractController> _craftHub;
  engine::Ref<AbstractController> _missionsController;
  engine::Ref<AbstractController> _lobbyQuestHubController;
  engine::Ref<AbstractController> _mailboxController;
  engine::Ref<AbstractController> _buildHubController;
  engine::Ref<AbstractController> _moveItemsToInventoryAfterSessionController;
  engine::Ref<AbstractController> _marketController;
  engine::Ref<AbstractController> _leaderboardController;
  engine::Ref<AbstractController> _friendsController;
  engine::Ref<AbstractController> _dailyTab;
  engine::Ref<AbstractController> _contractTab;

  UiManager* _uiManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const meta::IShelterBlockDataRepository* _shelterBlockDataRepository = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  const meta::ShelterModulesManager* _shelterModulesManager = nullptr;
  const ITabBarConfigurationDataRepository* _tabBarConfigurationDataRepository = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  const LocalizationHelper* _localizationHelper = nullptr;

  engine::OrderedMap<meta::ShelterTabId, engine::Ref<AbstractController>> _controllerMap;  // in the order of the tabs
  std::optional<meta::TabData> _lastModuleEnteredTabData;                                  // the tab of the open screen
  std::optional<TabBarChecker> _tabBarChecker;
  std::optional<ItemsProviderCache> _itemsCache;
  engine::Tween _retrievingInformationTweener;
};

}  // namespace ui
