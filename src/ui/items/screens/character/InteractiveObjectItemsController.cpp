/*
 * Leads the player through giving items to an object: a row presents it, a window collects the
 * choice, and a derived class acts on that choice in OnConfirmClick. ShowObject has to come first,
 * as it stores the callbacks that the later steps use. While the items are chosen, the raycast
 * blocker is active and the state handler has been told that the list is not in its normal state.
 */
#include "ui/items/screens/character/InteractiveObjectItemsController.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void InteractiveObjectItemsController::Describe(engine::TypeBuilder<InteractiveObjectItemsController>& t) {
  using Self = InteractiveObjectItemsController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_itemsSelectionController", &Self::_itemsSelectionController);
  t.Field("_interactiveObjectActionsListViewRaycastBlocker", &Self::_interactiveObjectActionsListViewRaycastBlocker);
  t.Field("_informationObjectView", &Self::_informationObjectView);
  t.Field("_placeItemFallbackLabel", &Self::_placeItemFallbackLabel);
}

void InteractiveObjectItemsController::SetVisible(bool value) {
  AbstractController::SetVisible(value);
  // A hidden row no longer waits for an answer, so the window must not stay marked as busy.
  if (!value) ItemsSelection().SetOperationInProgress(false);
}

void InteractiveObjectItemsController::ShowObject(const engine::LocalizedString& localizedName,
                                                  InformationObjectView::State state,
                                                  const engine::LocalizedString& status,
                                                  std::function<void()> serverConfirmationCallback,
                                                  SetState setStateHandler) {
  // Both callbacks replace those of the object shown before, so a later Finish reports to the
  // present object only.
  _serverConfirmationCallback = std::move(serverConfirmationCallback);
  _setStateHandler = std::move(setStateHandler);
  if (localizedName.IsEmpty())
    _informationObjectView->InitializeFrom(_placeItemFallbackLabel, state);
  else
    _informationObjectView->InitializeFrom(localizedName, state, status);
}

void InteractiveObjectItemsController::OpenItemsSelection() {
  // The handler is set before the window becomes visible, so that no confirmation can come without
  // it.
  ItemsSelection().SetOnConfirmClick(
      [this](const MultipleItemsSelectionController::ItemIds& selectedItems) { OnConfirmClick(selectedItems); });
  ItemsSelection().SetOperationInProgress(false);  // the answer to an earlier choice may have been lost
  ItemsSelection().SetVisible(true);
  if (_setStateHandler) _setStateHandler(false);
  _interactiveObjectActionsListViewRaycastBlocker->SetActive(true);
}

void InteractiveObjectItemsController::CloseItemsSelection() {
  ItemsSelection().SetOperationInProgress(false);
  _interactiveObjectActionsListViewRaycastBlocker->SetActive(false);
  if (_setStateHandler) _setStateHandler(true);
}

void InteractiveObjectItemsController::Finish() {
  ItemsSelection().SetVisible(false);
  ItemsSelection().SetOperationInProgress(false);
  _interactiveObjectActionsListViewRaycastBlocker->SetActive(false);
  // Called last, when the window and the blocker are already off, so that the callback can start
  // something new without having it undone here.
  if (_serverConfirmationCallback) _serverConfirmationCallback();
}

}  // namespace ui
