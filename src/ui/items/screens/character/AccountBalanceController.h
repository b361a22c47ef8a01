#pragma once

#include "core/values/UniqueId.h"
#include "engine/base/Event.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace core {
class EventManager;
}
namespace engine {
class Label;
}
namespace items {
class IItemsManager;
}
namespace meta {
class IWallet;
}

namespace ui {

// The money that the player can spend. The labels change at most once a frame, however often the balance changes.
class AccountBalanceController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AccountBalanceController)

  enum class State { Normal = 0, NotEnough = 1 };

  void InjectFrom(engine::Scope& scope) override;
  // Shows the balance, and updates it until Shutdown.
  void InitializeFrom();
  void Shutdown();

  void SetState(State state) const { _uiStyleGroupConfig.SetValue(state); }
  void MarkAsDirty() { SetTicking(true); }

  void OnUpdate() override { Refresh(); }
  void OnDestroy() override { Shutdown(); }

 private:
  void Refresh();
  void OnContainerChanged(const core::UniqueId& containerItemId);
  void OnItemDropped(const core::UniqueId& itemId);

  engine::Ref<engine::Label> _balanceLabel;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  const meta::IWallet* _wallet = nullptr;
  engine::Subscription _languageChanges;
};
void Describe(engine::TypeBuilder<AccountBalanceController::State>& t);

}  // namespace ui
