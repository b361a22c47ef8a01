/*
 * Answers whether a tab is shown, whether it can be opened and whether it has an alert. IsVisible
 * and IsAvailable look up the tab's record, and IsVisible also asks IsAvailable if the tab is to
 * be hidden while unavailable. IsAvailable combines CheckAvailability with the added checks; a
 * refusal carries its message along until it is shown or dropped. The bar's record is looked up
 * once, in the constructor.
 */
#include "ui/controllers/tabs/TabBarChecker.h"

#include "battle/client/services/IUiManager.h"
#include "core/locale/LocalizationUtils.h"
#include "meta/account/AccountContext.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui {

TabBarChecker::TabBarChecker(meta::AccountContext& context, int32_t tabBarId,
                             const ITabBarConfigurationDataRepository& tabBarConfigurations,
                             battle::IUiManager& uiManager, const LocalizationHelper& localizationHelper)
    : _context(context),
      _tabBarConfigurationData(tabBarConfigurations.TryGetData(tabBarId)),
      _uiManager(uiManager),
      _localizationHelper(localizationHelper) {}

bool TabBarChecker::IsVisible(std::optional<int32_t> selectedId, int32_t controllerId) const {
  if (!_tabBarConfigurationData) return true;
  if (!selectedId) return false;
  const auto* tab = _tabBarConfigurationData->TryGetTabConfigurationData(controllerId);
  // A tab without a record is hidden here, although IsAvailable lets it be opened.
  if (!tab) return false;
  // An unknown selected tab has a count of 0 and ends up here too. Its id can't equal that of a
  // tab with a record, so the result is false.
  if (_tabBarConfigurationData->GetTabsCountInGroup(*selectedId) < 2)
    return controllerId == selectedId && tab->ShowAsHeaderIfOnlyTab;
  if (!IsInSameGroup(*selectedId, controllerId)) return false;
  // Passes false, so that deciding what to show opens no message box.
  return !tab->HideIfUnavailable || IsAvailable(controllerId, false);
}

bool TabBarChecker::IsAvailable(int32_t controllerId, bool showErrorMessage) const {
  const auto* tab =
      _tabBarConfigurationData ? _tabBarConfigurationData->TryGetTabConfigurationData(controllerId) : nullptr;
  // Returns before the added checks, so a check for a tab without a record has no effect.
  if (!tab) return true;
  Availability availability = CheckAvailability(*tab);
  if (const auto checkers = _additionalCheckers.find(controllerId); checkers != _additionalCheckers.end())
    for (const AdditionalAvailabilityChecker& checker : checkers->second)
      if (availability.IsAvailable) availability = checker();
  if (!availability.IsAvailable && showErrorMessage && availability.ErrorMessage)
    _uiManager.ShowMessageBox(*availability.ErrorMessage);
  return availability.IsAvailable;
}

TabBarChecker::Availability TabBarChecker::CheckAvailability(
    const TabBarConfigurationData::TabConfigurationData& tab) const {
  // The order decides the message: a tab that is locked for all players and also fails its account
  // filter gives UnlockMessage.
  if (tab.IsLock) return Refuse(tab.UnlockMessage, nullptr);

  const items::Item* account = _context.GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot();
  // Without an account item, the tab is refused even if it has no account filter; Refuse then gets
  // null and adds no variables.
  if (!account || !items::IsNullOrCompatible(tab.AccountRequirements, *account))
    return Refuse(tab.UnlockAccountRequirementMessage, tab.AccountRequirements.get());

  if (!tab.ShelterRequirements) return {};
  std::vector<items::Item*> modules;
  _context.GatherShelterModules(modules);
  if (tab.ShelterRequirements->IsCompatible(modules, items::FilterPolicy::WithAny)) return {};
  return Refuse(tab.UnlockShelterRequirementMessage, tab.ShelterRequirements.get());
}

TabBarChecker::Availability TabBarChecker::Refuse(const core::LocalizedReference& message,
                                                  const items::IItemsFilter* requirement) const {
  engine::LocalizedString text = core::LocalizationUtils::CreateLocalizedString(message);
  if (requirement) _localizationHelper.AddVariableFromFilter(text, *requirement);
  return {.IsAvailable = false, .ErrorMessage = std::move(text)};
}

bool TabBarChecker::HasAlert(const AbstractController& controller) {
  // A screen that doesn't implement INotificationChecker has no alert.
  const auto* checker = dynamic_cast<const INotificationChecker*>(&controller);
  return checker && checker->HasNotification();
}

bool TabBarChecker::IsInSameGroup(int32_t first, int32_t second) const {
  return _tabBarConfigurationData && _tabBarConfigurationData->IsInSameGroup(first, second);
}

int32_t TabBarChecker::GetTabElementIdByWindowId(int32_t windowId) const {
  if (!_tabBarConfigurationData) return -1;
  // Goes through the groups in order, so the first tab counts if several open the same window.
  for (const auto& group : _tabBarConfigurationData->Groups)
    for (const auto& tab : group.Tabs)
      if (tab.WindowUiElementId == windowId) return tab.TabUiElementId;
  return -1;
}

}  // namespace ui
