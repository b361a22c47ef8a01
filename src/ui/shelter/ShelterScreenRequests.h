#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "meta/state/ShelterTabId.h"

namespace core {
class EventManager;
class INotificationData;
}  // namespace core
namespace meta {
class IShelterBlockDataRepository;
struct TabData;
}  // namespace meta

namespace ui {

class ModulesUiController;
class ShelterHudController;

// Opens the full screens of the shelter for events: what the player has chosen in the HUD, or a notification that he
// has tapped. The screen then shows what the notification is about, such as its letter.
class ShelterScreenRequests {
 public:
  // Called when the player wants to enter a tab, also if he may not.
  using AccessReport = std::function<void(meta::ShelterTabId tabId, bool isLocked)>;

  // All arguments but the function have to outlive the object.
  ShelterScreenRequests(ui::ModulesUiController& modulesUiController, ui::ShelterHudController& shelterHudController,
                        core::EventManager& eventManager,
                        const meta::IShelterBlockDataRepository& shelterBlockDataRepository,
                        AccessReport reportAccess = {});
  ~ShelterScreenRequests();

  // Opens a screen without asking whether the player may enter. The screen itself may still refuse.
  void Open(const meta::TabData& tabData, bool isForQuest = false) const;
  // Events open no screen while the player is on his way to a raid.
  void SetSearchingRaid(bool value) { _isSearchingRaid = value; }

 private:
  using Action = std::function<void()>;

  // Calls `beforeEnter` and `afterEnter` only if the player may enter.
  void EnterShelterModule(const meta::TabData& tabData, const Action& afterEnter = {}, const Action& beforeEnter = {},
                          bool isForQuest = false);
  void OpenQuest(const core::UniqueId& questId);
  void OnClickNotification(const core::INotificationData& notificationData);
  template <class Screen>
  void With(const std::function<void(Screen&)>& action) const;

  ui::ModulesUiController& _modulesUiController;
  ui::ShelterHudController& _shelterHudController;
  core::EventManager& _eventManager;
  const meta::IShelterBlockDataRepository& _shelterBlockDataRepository;
  const AccessReport _reportAccess;
  bool _isSearchingRaid = false;
};

}  // namespace ui
