#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "items/filters/IItemsFilter.h"

namespace ui {

// Which tabs a tab bar has, how they belong together, and when they can be opened. Tabs are known by the ids of their
// buttons; of several with one id the first one counts.
struct TabBarConfigurationData {
  ENGINE_RECORD(TabBarConfigurationData)

  struct TabConfigurationData {
    ENGINE_RECORD(TabConfigurationData)
    std::string Alias;
    bool ShowAsHeaderIfOnlyTab = false;  // else a tab that is alone in its group isn't shown
    int32_t TabUiElementId = 0;
    int32_t WindowUiElementId = 0;  // of what it opens
    bool HideIfUnavailable = false;
    bool IsLock = false;  // for everybody
    core::LocalizedReference UnlockMessage;
    items::ItemsFilterPtr AccountRequirements;  // for the item that stands for the account; may be null
    core::LocalizedReference UnlockAccountRequirementMessage;
    items::ItemsFilterPtr ShelterRequirements;  // for any one module of the shelter; may be null
    core::LocalizedReference UnlockShelterRequirementMessage;
    items::ItemsFilterPtr InteractableItemsFilter;  // what can be used on its screen; may be null
  };

  struct TabGroupData {
    ENGINE_RECORD(TabGroupData)
    std::string Alias;
    std::vector<TabConfigurationData> Tabs;

    const TabConfigurationData* TryGetTabConfigurationData(int32_t tabId) const;
    bool ContainsWindowUiElementId(int32_t tabId) const { return TryGetTabConfigurationData(tabId); }
  };

  int32_t TabBarId = 0;  // of the bar's own element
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
