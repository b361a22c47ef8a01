/*
 * Runs the screen where the player moves items from the equipment to the inventory after a
 * session. Opening it takes the item ids left in the account manager, looks them up in the
 * equipment and hands the found items to _moveItemsController, which calls back here for the move
 * request, the way back and a message. Leaving goes through Return, which may ask first, and then
 * Close. InitializeFrom must come before the first opening, since it supplies the equipment and
 * both shelter callbacks.
 */
#include "ui/loot/MoveItemsToInventoryAfterSessionController.h"

#include <memory>
#include <utility>

#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/events/TrustedEvents.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"
#include "meta/operations/SendTrustedGameEventArgsOperation.h"
#include "net/account/AccountManager.h"
#include "ui/loot/MoveItemsGroupsController.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("MoveItemsToInventoryAfterSessionController");

void MoveItemsToInventoryAfterSessionController::Describe(
    engine::TypeBuilder<MoveItemsToInventoryAfterSessionController>& t) {
  using C = MoveItemsToInventoryAfterSessionController;
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &C::_view);
  t.Field("_moveItemsController", &C::_moveItemsController);
  t.Field("_sourceContainersAreNotEmptyBeforeClose", &C::_sourceContainersAreNotEmptyBeforeClose);
  t.Field("_tookNotEverything", &C::_tookNotEverything);
}

void MoveItemsToInventoryAfterSessionController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_accountManager, _itemsOperationProcessor, _uiManager);
}

void MoveItemsToInventoryAfterSessionController::InitializeFrom(const ShelterScreenContext& context) {
  _equipment = &context.Equipment;
  _setTabBarCloseButtonVisibleCallback = context.SetTabBarCloseButtonVisible;
  _closeShelterModuleCallback = context.CloseShelterModule;
  _moveItemsController->InitializeFrom({.Container = context.Inventory,
                                        .OnMoveAllItems =
                                            [](std::vector<core::UniqueId> itemIds) {
                                              return std::make_shared<meta::MoveItemsToInventoryOperationRequest>(
                                                  std::move(itemIds));
                                            },
                                        .ReturnToPreviousView = [this] { Return(); },
                                        .ShowMessageTookNotEverything =
                                            [this] {
                                              if (!_tookNotEverything.IsEmpty())
                                                _uiManager->ShowMessageBox(_tookNotEverything, {});
                                            }});
}

void MoveItemsToInventoryAfterSessionController::Shutdown() {
  // Hides the screen while _moveItemsController is still set up. Without _equipment, a later
  // SetVisible(true) skips BeforeOpen.
  SetVisible(false);
  _moveItemsController->Shutdown();
  _equipment = nullptr;
  _waitingItemIds.clear();
}

void MoveItemsToInventoryAfterSessionController::SetVisible(bool value) {
  // The check has to come before the base call, while IsVisible still gives the former state. A
  // repeated SetVisible(true) therefore doesn't rebuild the list.
  if (value && !IsVisible() && _equipment) BeforeOpen();
  AbstractController::SetVisible(value);
  _moveItemsController->SetVisible(value);
}

void MoveItemsToInventoryAfterSessionController::BeforeOpen() {
  _setTabBarCloseButtonVisibleCallback(false);
  // Takes the ids out of the account manager, so the next opening finds none there and falls back
  // on _waitingItemIds.
  auto newItemIds = std::exchange(_accountManager->MoveItemsToInventoryAfterSessionIds, {});
  // Moving the list out doesn't reset newItemIds itself, so the tests below still tell new ids
  // from a later opening.
  if (newItemIds) _waitingItemIds = std::move(*newItemIds);
  std::vector<items::Item*> items;
  for (const core::UniqueId& itemId : _waitingItemIds) {
    if (items::Item* item = _equipment->FindItem(itemId)) {
      items.push_back(item);
    } else if (newItemIds) {  // on later openings, the item may have been moved or used
      kLog.Error("Can't find item to move in account (itemId={itemId})", itemId);
    }
  }
  if (newItemIds && items.empty()) kLog.Error("Can't find any source items (itemIds={itemIds})", _waitingItemIds);
  // Keeps only the ids that were found, for the next opening. With new ids A, B and C and no item
  // for B, B is logged and A and C stay. If A is gone by the next opening, only C stays and
  // nothing is logged.
  _waitingItemIds.clear();
  for (const items::Item* item : items) _waitingItemIds.push_back(item->Id());
  _moveItemsController->BeforeOpen(items);
}

void MoveItemsToInventoryAfterSessionController::Return() {
  if (_moveItemsController->IsEmptySource() || _sourceContainersAreNotEmptyBeforeClose.IsEmpty()) return Close();
  _uiManager->ShowMessageBox(
      _sourceContainersAreNotEmptyBeforeClose,
      [self = engine::Ref(this)] {
        if (self) self->Close();
      },
      true);
}

void MoveItemsToInventoryAfterSessionController::Close() {
  _itemsOperationProcessor->Execute(std::make_shared<meta::SendTrustedGameEventArgsOperation>(
      std::make_shared<meta::MoveItemsToInventoryAfterSessionControllerClosedEventArgs>()));
  // Undoes the hiding in BeforeOpen.
  _setTabBarCloseButtonVisibleCallback(true);
  _closeShelterModuleCallback();
}

}  // namespace ui
