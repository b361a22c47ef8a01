#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/tabs/TabBarConfigurationData.h"

namespace battle {
class IUiManager;
}
namespace meta {
class AccountContext;
}

namespace ui {

class AbstractController;
class LocalizationHelper;

// For screens that know themselves whether they have something new for the player.
class INotificationChecker {
 public:
  virtual ~INotificationChecker() = default;
  virtual bool HasNotification() const = 0;
};

// Provides the rules of a TabBarController from the design data: a bar shows the tabs in the same group as the selected
// one, and locks the tabs that the account hasn't reached. Tabs are identified by their ids. If the design data has no
// record for the bar, all tabs are shown and can be opened.
class TabBarChecker final {
 public:
  struct Availability {
    bool IsAvailable = true;
    std::optional<engine::LocalizedString> ErrorMessage = {};  // nothing: no message is shown
  };
  using AdditionalAvailabilityChecker = std::function<Availability()>;

  // All arguments have to outlive the checker.
  TabBarChecker(meta::AccountContext& context, int32_t tabBarId,
                const ITabBarConfigurationDataRepository& tabBarConfigurations, battle::IUiManager& uiManager,
                const LocalizationHelper& localizationHelper);

  bool IsVisible(std::optional<int32_t> selectedId, int32_t controllerId) const;
  // With `showErrorMessage`, a message box may tell the player why the tab isn't available.
  bool IsAvailable(int32_t controllerId, bool showErrorMessage) const;
  static bool HasAlert(const AbstractController& controller);

  bool IsInSameGroup(int32_t first, int32_t second) const;
  int32_t GetTabElementIdByWindowId(int32_t windowId) const;  // the tab that opens the window; -1 if there is none

  // Adds a check for a tab that the design data allows. Checks run in the order of adding; the first refusal counts.
  void AddAdditionalAvailabilityCheck(int32_t controllerId, AdditionalAvailabilityChecker checker) {
    _additionalCheckers[controllerId].push_back(std::move(checker));
  }

 private:
  Availability CheckAvailability(const TabBarConfigurationData::TabConfigurationData& tab) const;
  Availability Refuse(const core::LocalizedReference& message, const items::IItemsFilter* requirement) const;

  meta::AccountContext& _context;
  const TabBarConfigurationData* _tabBarConfigurationData;  // may be null
  battle::IUiManager& _uiManager;
  const LocalizationHelper& _localizationHelper;
  std::unordered_map<int32_t, std::vector<AdditionalAvailabilityChecker>> _additionalCheckers;
};

}  // namespace ui
