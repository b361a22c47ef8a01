/*
 * Describes the fields of the tab bar records and searches them by tab id. TryGetTabGroupData
 * finds a group by asking each one for the tab, and the bar's other lookups start from that group.
 * The pointers returned lead into the Groups and Tabs vectors, so they hold only while those
 * vectors stay unchanged.
 */
#include "ui/controllers/tabs/TabBarConfigurationData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"

namespace ui {

using Data = TabBarConfigurationData;

void Data::TabConfigurationData::Describe(engine::TypeBuilder<TabConfigurationData>& t) {
  using Tab = TabConfigurationData;
  t.Field("Alias", &Tab::Alias);
  t.Field("ShowAsHeaderIfOnlyTab", &Tab::ShowAsHeaderIfOnlyTab);
  t.Field("TabUiElementId", &Tab::TabUiElementId);
  t.Field("WindowUiElementId", &Tab::WindowUiElementId);
  t.Field("HideIfUnavailable", &Tab::HideIfUnavailable);
  t.Field("IsLock", &Tab::IsLock);
  t.Field("UnlockMessage", &Tab::UnlockMessage);
  t.Field("AccountRequirements", &Tab::AccountRequirements);
  t.Field("UnlockAccountRequirementMessage", &Tab::UnlockAccountRequirementMessage);
  t.Field("ShelterRequirements", &Tab::ShelterRequirements);
  t.Field("UnlockShelterRequirementMessage", &Tab::UnlockShelterRequirementMessage);
  t.Field("InteractableItemsFilter", &Tab::InteractableItemsFilter);
}

void Data::TabGroupData::Describe(engine::TypeBuilder<TabGroupData>& t) {
  t.Field("Alias", &TabGroupData::Alias);
  t.Field("Tabs", &TabGroupData::Tabs);
}

void Data::Describe(engine::TypeBuilder<TabBarConfigurationData>& t) {
  t.Field("TabBarId", &Data::TabBarId);
  t.Field("Alias", &Data::Alias);
  t.Field("Groups", &Data::Groups);
}

const Data::TabConfigurationData* Data::TabGroupData::TryGetTabConfigurationData(int32_t tabId) const {
  const auto tab = std::ranges::find(Tabs, tabId, &TabConfigurationData::TabUiElementId);
  return tab == Tabs.end() ? nullptr : &*tab;
}

const Data::TabConfigurationData* Data::TryGetTabConfigurationData(int32_t tabId) const {
  const TabGroupData* group = TryGetTabGroupData(tabId);
  return group ? group->TryGetTabConfigurationData(tabId) : nullptr;
}

const Data::TabGroupData* Data::TryGetTabGroupData(int32_t tabId) const {
  // If an id is in two groups, the first group counts: with {10, 11} and {11, 12}, id 11 gives
  // {10, 11}.
  const auto group = std::ranges::find_if(
      Groups, [&](const TabGroupData& each) { return each.TryGetTabConfigurationData(tabId) != nullptr; });
  return group == Groups.end() ? nullptr : &*group;
}

size_t Data::GetTabsCountInGroup(int32_t tabId) const {
  const TabGroupData* group = TryGetTabGroupData(tabId);
  // Counts the records of the group, including tabs that are locked or hidden on the bar.
  return group ? group->Tabs.size() : 0;
}

bool Data::IsInSameGroup(int32_t firstTabId, int32_t secondTabId) const {
  // The first id picks the group, so the order matters if an id is in two groups: with {10, 11}
  // and {11, 12}, the ids 12 and 11 give true, but 11 and 12 give false.
  const TabGroupData* group = TryGetTabGroupData(firstTabId);
  return group && group->TryGetTabConfigurationData(secondTabId);
}

}  // namespace ui
