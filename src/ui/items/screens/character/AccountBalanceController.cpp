/*
 * Keeps a label equal to the wallet's currency text. Balance, item and language events only turn
 * ticking on; the next update rewrites the label and turns ticking off again, so several changes
 * within a frame cost one rewrite. InitializeFrom begins the subscriptions and Shutdown ends them.
 */
#include "ui/items/screens/character/AccountBalanceController.h"

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/locale/StringTables.h"
#include "engine/scope/Scope.h"
#include "engine/ui/Label.h"
#include "items/components/EconomicComponents.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "meta/payments/IWallet.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<AccountBalanceController::State>& t) {
  using State = AccountBalanceController::State;
  t.Value("Normal", State::Normal).Value("NotEnough", State::NotEnough);
}

void AccountBalanceController::Describe(engine::TypeBuilder<AccountBalanceController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &AccountBalanceController::_view);
  t.Field("_balanceLabel", &AccountBalanceController::_balanceLabel);
  t.Field("_uiStyleGroupConfig", &AccountBalanceController::_uiStyleGroupConfig);
}

void AccountBalanceController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _wallet);
}

void AccountBalanceController::InitializeFrom() {
  // Ends the subscriptions of an earlier call, so that initializing twice doesn't leave two sets
  // of them.
  Shutdown();
  _eventManager->Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { MarkAsDirty(); }, this);
  _eventManager->Subscribe<items::DropItemEventArgs>([this](const auto& e) { OnItemDropped(e.ItemId); }, this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& e) { OnContainerChanged(e.ContainerItemId); }, this);
  _languageChanges = engine::StringTables::Shared().OnChanged([this] { MarkAsDirty(); });
  Refresh();
}

void AccountBalanceController::Shutdown() {
  // The language subscription stands for the event subscriptions as well, as they begin and end
  // together. A call before InitializeFrom, or a second one from OnDestroy, therefore does
  // nothing.
  if (!_languageChanges.IsActive()) return;
  _languageChanges.End();
  _eventManager->UnsubscribeByKey(this);
}

void AccountBalanceController::Refresh() {
  SetTicking(false);
  if (_wallet) _balanceLabel->SetText(_wallet->GetCurrenciesAsString());
}

void AccountBalanceController::OnItemDropped(const core::UniqueId& itemId) {
  // An item that the manager can't find, or one without the currency component, leaves the label
  // as it is.
  const items::Item* item = _itemsManager->Find(itemId);
  if (item && item->HasComponent<items::CurrencyComponent>()) MarkAsDirty();
}

void AccountBalanceController::OnContainerChanged(const core::UniqueId& containerItemId) {
  items::Item* owner = _itemsManager->Find(containerItemId);
  // Compares the outermost item, so a change in a container nested inside the wallet's item counts
  // as well.
  if (owner && items::ItemUtils::GetRoot(*owner).Id() == _wallet->Id()) MarkAsDirty();
}

}  // namespace ui
