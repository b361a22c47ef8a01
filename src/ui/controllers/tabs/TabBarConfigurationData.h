#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/model/IItemsFilter.h"

namespace ui {

// The tabs of a tab bar, their groups, and the requirements for opening them. Tabs are identified by the ids of their
// buttons; if several tabs have the same id, the first one counts.
struct TabBarConfigurationData {
  ENGINE_RECORD(TabBarConfigurationData)

  struct TabConfigurationData {
    ENGINE_RECORD(TabConfigurationData)
    std::string Alias;
    bool ShowAsHeaderIfOnlyTab = false;  // otherwise, a tab that is alone in its group is hidden
    int32_t TabUiElementId = 0;
    int32_t WindowUiElementId = 0;  // the id of the window that the tab opens
    bool HideIfUnavailable = false;
    bool IsLock = false;  // the tab is locked for all players
    core::LocalizedReference UnlockMessage;
    items::ItemsFilterPtr AccountRequirements;  // for the item that represents the account; may be null
    core::LocalizedReference UnlockAccountRequirementMessage;
    items::ItemsFilterPtr ShelterRequirements;  // at least one module of the shelter has to fit; may be null
    core::LocalizedReference UnlockShelterRequirementMessage;
    items::ItemsFilterPtr InteractableItemsFilter;  // the items that can be used on the tab's screen; may be null
  };

  struct TabGroupData {
    ENGINE_RECORD(TabGroupData)
    std::string Alias;
    std::vector<TabConfigurationData> Tabs;

    const TabConfigurationData* TryGetTabConfigurationData(int32_t tabId) const;
    bool ContainsWindowUiElementId(int32_t tabId) const { return TryGetTabConfigurationData(tabId); }
  };

  int32_t TabBarId = 0;  // the id of the tab bar's element
  std::string Alias;
  std::vector<TabGroupData> Groups;

  int32_t GetId() const { return TabBarId; }

  const TabConfigurationData* TryGetTabConfigurationData(int32_t tabId) const;
  const TabGroupData* TryGetTabGroupData(int32_t tabId) const;
  size_t GetTabsCountInGroup(int32_t tabId) const;  // 0 for an unknown tab
  bool IsInSameGroup(int32_t firstTabId, int32_t secondTabId) const;
};

using ITabBarConfigurationDataRepository = core::IMultiObjectDataRepository<TabBarConfigurationData, int32_t>;

class TabBarConfigurationDataRepository final
    : public core::MultiObjectDataRepository<TabBarConfigurationData, int32_t> {
 public:
  std::string_view FilePath() const override { return "tab_bar_configurations.json"; }
};

}  // namespace ui
