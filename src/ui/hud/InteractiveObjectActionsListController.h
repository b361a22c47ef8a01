#pragma once

#include <functional>

#include "ui/controllers/AbstractController.h"
#include "ui/hud/InGameUiEvents.h"
#include "ui/hud/InteractiveObjectActionsListView.h"

namespace battle {
class IHudDataProvider;
}
namespace items {
class Equipment;
}

namespace ui {

// Offers what the player can do with the object in view.
class InteractiveObjectActionsListController final : public GenericController<InteractiveObjectActionsListView> {
 public:
  ENGINE_TYPE(InteractiveObjectActionsListController)
  // Gets the action's index, and the player at whom it is aimed; -1 for nobody.
  using ActionCallback = std::function<void(int32_t action, int32_t targetPlayerId)>;

  // The arguments have to be valid until Shutdown.
  void InitializeFrom(items::Equipment* equipment, battle::IHudDataProvider& dataProvider,
                      std::function<void(const InGameUiEventArgs&)> onUiEvent);
  void Shutdown();

  // Call it once a frame. Returns whether the list is shown. While the character is busy, all actions are disabled.
  bool TryShowInteractiveActionView(const ActionCallback& onActionCallback, bool isDisabled);
  void Cancel();
  // Clicks one of the buttons, in the order in which they are shown. Does nothing for a missing one.
  void InvokeAction(size_t index);
  bool IsInputBlock() const;
  bool IsDynamicPointerAnchorEnabled() const;  // the pointer follows a point of the world
  void SetVisible(bool value) override;
};

}  // namespace ui
