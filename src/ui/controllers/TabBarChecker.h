#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/TabBarConfigurationData.h"

namespace battle {
class IUiManager;
}
namespace meta {
class AccountContext;
}

namespace ui {

class AbstractController;
class LocalizationHelper;

// For screens that know themselves whether something new waits there.
class INotificationChecker {
 public:
  virtual ~INotificationChecker() = default;
  virtual bool HasNotification() const = 0;
};

// Answers the questions of a TabBarController from the design data: a bar shows the tabs that belong together with the
// selected one, and locks those that the account hasn't reached. Tabs are named by their ids. Without a record for the
// bar, all of them are there and can be opened.
class TabBarChecker final {
 public:
  struct Availability {
    bool IsAvailable = true;
    std::optional<engine::LocalizedString> ErrorMessage = {};  // none: nothing is shown
  };
  using AdditionalAvailabilityChecker = std::function<Availability()>;

  // All of them have to outlive it.
  TabBarChecker(meta::AccountContext& context, int32_t tabBarId,
                const ITabBarConfigurationDataRepository& tabBarConfigurations, battle::IUiManager& uiManager,
                const LocalizationHelper& localizationHelper);

  bool IsVisible(std::optional<int32_t> selectedId, int32_t controllerId) const;
  // May tell the player why not, in a message box.
  bool IsAvailable(int32_t controllerId, bool showErrorMessage) const;
  static bool HasAlert(const AbstractController& controller);

  bool IsInSameGroup(int32_t first, int32_t second) const;
  int32_t GetTabElementIdByWindowId(int32_t windowId) const;  // -1 when no tab opens it

  // Asked, in the order of adding, once the design data allows the tab; the first refusal counts.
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
