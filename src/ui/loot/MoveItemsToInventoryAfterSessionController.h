#pragma once

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"
#include "ui/screens/ShelterScreen.h"

namespace items {
class IItemsOperationProcessor;
}
namespace net {
class AccountManager;
}

namespace ui {

class MoveItemsGroupsController;
class UiManager;

// The items that the player has brought home from a raid, and still carries. An item stays in the list until the player
// has moved or used it. The list isn't offered again later, but the screen keeps it.
class MoveItemsToInventoryAfterSessionController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(MoveItemsToInventoryAfterSessionController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 private:
  void BeforeOpen();
  void Return();
  void Close();

  engine::Ref<MoveItemsGroupsController> _moveItemsController;
  battle::MessageBoxConfiguration _sourceContainersAreNotEmptyBeforeClose;  // may be empty, like the other message
  battle::MessageBoxConfiguration _tookNotEverything;

  items::Equipment* _equipment = nullptr;
  std::vector<core::UniqueId> _waitingItemIds;
  std::function<void(bool)> _setTabBarCloseButtonVisibleCallback;
  std::function<void()> _closeShelterModuleCallback;

  net::AccountManager* _accountManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  UiManager* _uiManager = nullptr;
};

}  // namespace ui
