#pragma once

#include <functional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/scene/Ref.h"
#include "engine/types/TypeInfo.h"
#include "items/operations/processing/ItemsOperationContext.h"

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

// What a full screen of the shelter works with. All of it stays until the screen's Shutdown; the functions may be kept.
struct ShelterScreenContext {
  const items::ItemsOperationContext::IDataProvider& DataProvider;
  meta::AccountContext& AccountContext;
  items::Equipment& Equipment;
  items::IItemsContainer& Inventory;
  ItemsProviderCache& ItemsCache;  // all that the player has, for those who ask for many things
  // The tab's own rule for items that can be used there; null without one.
  const items::IItemsFilter* InteractableItemsFilter = nullptr;
  std::vector<engine::Ref<engine::CanvasGroup>> TabBarCanvasGroups;  // for screens that fade alone
  std::function<void(bool)> SetRetrievingInformation;                // the cover with the spinner
  std::function<void(bool)> SetTabBarCloseButtonVisible;
  std::function<void()> CloseShelterModule;
};

// A full screen of the shelter: the controller of a tab implements it besides, or a component beside the controller
// does. The host, ModulesUiController, gives it the account once that is there, and opens and closes it as any
// controller. It has the room below the tab bar: 84 units less than the canvas is high.
//
// The host knows all screens of the shelter by the names of its fields; tabs, their groups, buttons and names are there
// already. So a screen joins by its place in `content/UI/Screens/ShelterView.json`: a child of "Screens", which also
// tells the name of its tab and the window that quests know (200 + ShelterTabId), and the host's reference to it.
//
//   "_mailboxController": {"ref": "mailbox/controller"},
//
//   { "id": "mailbox", "template": "UI/Screens/MailboxView",
//     "components": [
//       {"type": "TabBarItemInfo", "_windowUiElementId": 207, "_name": {"table": "ShelterHud", "key": "letters"}},
//       {"type": "ViewInteractionTracker", "_uiElementId": 207, "_trackOnOpen": true, "_trackOnClose": true} ] },
//
// These two lie beside the controller. When something new waits on a screen, its controller tells so as an
// INotificationChecker (TabBarChecker.h). Who asks the player before the screen closes answers CanBecomeInvisible.
class IShelterScreen {
 public:
  ENGINE_INTERFACE(IShelterScreen)

  virtual void InitializeFrom(const ShelterScreenContext& context) = 0;
  virtual void Shutdown() = 0;
  // After each opening: the modules of the tab's block, of which there may be none.
  virtual void UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) { static_cast<void>(moduleIds); }
};

}  // namespace ui
