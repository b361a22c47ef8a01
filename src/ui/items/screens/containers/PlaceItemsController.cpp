/*
 * Lets the player choose items to place in an object for a quest objective and sends the choice to
 * the server. InitializeFrom stores the objective's data, ShowItemsSelection opens the selection
 * with it, and OnConfirmClick turns the chosen ids into a request. The outcome arrives later in
 * HandleOperation, which finishes the interaction or closes the selection.
 */
#include "ui/items/screens/containers/PlaceItemsController.h"

#include <algorithm>

#include "core/wire/OperationProcessor.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "net/rpc/RpcConnectionId.h"

namespace ui {

void PlaceItemsController::Describe(engine::TypeBuilder<PlaceItemsController>& t) {
  t.Base<InteractiveObjectItemsController>();
  t.Field("_placeItemStatusLabel", &PlaceItemsController::_placeItemStatusLabel);
}

void PlaceItemsController::InjectFrom(engine::Scope& scope) {
  InteractiveObjectItemsController::InjectFrom(scope);
  scope.Get(_itemsManager, _operationProcessor);
  // From here on the processor refers to this object, so Shutdown has to run before it is
  // destroyed.
  _operationProcessor->RegisterOperationHandler(*this);
}

void PlaceItemsController::Shutdown() {
  if (_operationProcessor) _operationProcessor->UnregisterOperationHandler(*this);
  // Makes a second call do nothing, as when OnDestroy follows an explicit Shutdown.
  _operationProcessor = nullptr;
}

void PlaceItemsController::InitializeFrom(HudPlaceItemsInfo info, std::function<void()> serverConfirmationCallback,
                                          SetState setStateHandler, const engine::LocalizedString& localizedName) {
  _info = std::move(info);
  ShowObject(localizedName, InformationObjectView::State::PlaceItem, _placeItemStatusLabel,
             std::move(serverConfirmationCallback), std::move(setStateHandler));
}

void PlaceItemsController::ShowItemsSelection() {
  ItemsSelection().InitializeFrom(_info.ItemsForSelector, _info.RequiredItemCount,
                                  MultipleItemsSelectionController::Selection::AllowPartial,
                                  [this] { CloseItemsSelection(); });
  ItemsSelection().SetPreselectedItems(_info.PreselectedItems);
  OpenItemsSelection();
}

void PlaceItemsController::OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) {
  ItemsSelection().SetOperationInProgress(true);
  battle::PlaceItemRequest request;
  request.DestinationObjectId = _info.DestinationId;
  request.QuestId = _info.QuestId;
  request.StageIndex = _info.StageIndex;
  request.ObjectiveIndex = _info.ObjectiveIndex;
  int32_t missing = _info.RequiredItemCount;
  // Takes units in the order of selection. If 5 are required and the stacks hold 3 and 4, the
  // request gets 3 and then min(4, 2) = 2, and further stacks are left out.
  for (const core::UniqueId& itemId : selectedItems) {
    if (missing <= 0) break;
    const items::Item* item = _itemsManager->Find(itemId);
    // A chosen item no longer exists, so nothing is sent, not even the items already collected.
    if (!item) return CloseItemsSelection();
    const int32_t units = std::min(items::ItemUtils::GetQuantity(*item), missing);
    request.DesiredItemsToPlace.push_back({.Value = itemId, .Count = units});
    missing -= units;
  }
  _operationProcessor->Send(request, net::RpcConnectionId::Empty());
}

void PlaceItemsController::HandleOperation(const battle::PlaceItemResponse& operation, const core::ConnectionIdPtr&) {
  // A response that arrives while none is awaited is ignored.
  if (IsWaiting()) operation.Confirmed ? Finish() : CloseItemsSelection();
}

}  // namespace ui
