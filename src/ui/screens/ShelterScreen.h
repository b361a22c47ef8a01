#pragma once

#include <functional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scene/Ref.h"
#include "engine/types/TypeInfo.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/controllers/tabs/TabBarChecker.h"

namespace engine {
class CanvasGroup;
}
namespace items {
class Equipment;
class IItemsContainer;
class IItemsFilter;
}  // namespace items
namespace meta {
class AccountContext;
}

namespace ui {

class ItemsProviderCache;

// The services for a full screen of the shelter. They stay valid until its Shutdown; the functions may be copied.
struct ShelterScreenContext {
  const items::ItemsOperationContext::IDataProvider& DataProvider;
  meta::AccountContext& AccountContext;
  items::Equipment& Equipment;
  items::IItemsContainer& Inventory;
  ItemsProviderCache& ItemsCache;  // all items of the player, for screens that search them often
  // The filter for items that the player can use in the tab; may be null.
  const items::IItemsFilter* InteractableItemsFilter = nullptr;
  std::vector<engine::Ref<engine::CanvasGroup>> TabBarCanvasGroups;  // for screens that fade without the tab bar
  std::function<void(bool)> SetRetrievingInformation;                // shows or hides a cover with a sign of the wait
  std::function<void(bool)> SetTabBarCloseButtonVisible;
  std::function<void()> CloseShelterModule;
};

// A full screen of the shelter. Implemented by the controller of a tab, or by a component beside that controller. The
// host, ModulesUiController, provides the account once it is loaded, and opens and closes the screen like any
// controller. The screen has the space below the tab bar: the height of the canvas minus 84 units.
//
// To add a screen, edit `content/UI/Screens/ShelterView.json`: add a child to "Screens", with the name of its tab and
// the window id for quests (200 + ShelterTabId), and the host's reference to the screen:
//
//   "_mailboxController": {"ref": "mailbox/controller"},
//
//   { "id": "mailbox", "template": "UI/Screens/MailboxView",
//     "components": [
//       {"type": "TabBarItemInfo", "_windowUiElementId": 207, "_name": {"table": "ShelterHud", "key": "letters"}},
//       {"type": "ViewInteractionTracker", "_uiElementId": 207, "_trackOnOpen": true, "_trackOnClose": true} ] },
//
// These two components belong beside the controller. A screen that no tab exists for also needs:
// - a value of ShelterTabId
// - in ModulesUiController a field for the reference, and a row in the table of screens
// - in the host's "_shelterTabIdMap" the id of the tab's button (100 + ShelterTabId)
// - in `art/Repositories/tab_bar_configurations.json` a tab with both ids, in one of the groups
// - in `content/UI/Screens/ShelterHudView.json` a button, if it is to be opened from the room.
//
// If a screen can have alerts, its controller implements INotificationChecker (TabBarChecker.h). A screen that asks the
// player before it closes overrides CanBecomeInvisible.
class IShelterScreen {
 public:
  ENGINE_INTERFACE(IShelterScreen)

  virtual void InitializeFrom(const ShelterScreenContext& context) = 0;
  virtual void Shutdown() = 0;
  // Called after each opening, with the modules of the tab's block. There may be none.
  virtual void UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) { static_cast<void>(moduleIds); }
  // Whether the player may open the screen. Only asked if the design data doesn't lock its tab.
  virtual TabBarChecker::Availability CheckAvailability() const { return {}; }
};

}  // namespace ui
