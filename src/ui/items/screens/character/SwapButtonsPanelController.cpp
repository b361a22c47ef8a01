/*
 * Offers exchanges for the item that the player drags or holds. Highlighting an item collects the
 * candidates, gives each a button as far as there are buttons, and binds the candidate's id to it;
 * a drop on that button then performs the exchange. InitializeFrom has to come before
 * highlighting, since it supplies the equipment, the selection and the other side. Each
 * highlighting starts by clearing the offers of the one before.
 */
#include "ui/items/screens/character/SwapButtonsPanelController.h"

#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

using items::SwapItemsOperation;

static bool IsBodyPart(const items::Item& item) {
  return item.HasComponent<items::BodyPartComponent>();
}

void SwapButtonsPanelController::Describe(engine::TypeBuilder<SwapButtonsPanelController>& t) {
  t.Base<AbstractController>().Implements<IHighlightingHandler>();
  t.Field("_view", &SwapButtonsPanelController::_view);
  t.Field("_slotSpecificButtons", &SwapButtonsPanelController::_slotSpecificButtons);
  t.Field("_defaultSwapButton", &SwapButtonsPanelController::_defaultSwapButton);
}

void SwapButtonsPanelController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsInteractionManager, _itemsOperationContext);
}

void SwapButtonsPanelController::InitializeFrom(items::Equipment& equipment,
                                                ItemSelectionController& selectionController,
                                                ItemActionListController* actionListController,
                                                const Options& options) {
  _equipment = &equipment;
  _selection = &selectionController;
  _itemActionListController = actionListController;
  _options = options;
  for (const auto& button : _slotSpecificButtons) button->SetVisible(false);
  _defaultSwapButton->InitializeFrom(selectionController, {});
}

// Another character's equipment is enough by itself, but a container counts only once it is
// inspected.
bool SwapButtonsPanelController::Initialized() const {
  return _options.OtherEquipment || (_options.Container && _options.Container->IsInspected());
}

void SwapButtonsPanelController::SetVisible(bool value) {
  // A container that is not inspected yet already lets the panel appear, although Initialized is
  // still false and nothing is offered.
  AbstractController::SetVisible(value && (_options.OtherEquipment || _options.Container));
}

// Gathers worn items of both sides that the given item could replace, then, for an item worn by
// the character, fitting items in the container. The order matters: if buttons run short, the last
// candidates are left out.
std::vector<items::Item*> SwapButtonsPanelController::FindCandidates(items::Item& item) const {
  std::vector<items::Item*> candidates;
  items::ItemsOperationContext& context = *_itemsOperationContext;
  for (const items::Equipment* equipment : {_equipment, _options.OtherEquipment}) {
    if (!equipment || IsBodyPart(item)) continue;
    for (const auto& [slotIndex, worn] : equipment->GetEquippedItems())
      if (&worn != &item && SwapItemsOperation::CanExecute(worn.Id(), item.Id(), context)) candidates.push_back(&worn);
  }
  // Here the direction is reversed: the worn item is the one to be moved, and the container's item
  // is its partner.
  if (_options.Container && _options.CanSwapFromEquipment && _equipment->IsEquipped(item)) {
    for (items::Item& other : _options.Container->GetItems(true))
      if (!IsBodyPart(other) && SwapItemsOperation::CanExecute(item.Id(), other.Id(), context))
        candidates.push_back(&other);
  }
  return candidates;
}

void SwapButtonsPanelController::UpdateOutlineHighlighters(items::Item& item) {
  if (!Initialized()) return;
  DisableOutlineHighlighters();
  // Set up anew without a handler, as an earlier Offer may have bound this button to another
  // candidate.
  _defaultSwapButton->InitializeFrom(*_selection, {});
  const std::vector<items::Item*> candidates = FindCandidates(item);
  if (candidates.empty()) return;
  // A single candidate uses the default button; several hide it and use the specific ones. With
  // five candidates and three such buttons, the first three are offered.
  if (candidates.size() == 1) return Offer(*_defaultSwapButton, *candidates.front());
  _defaultSwapButton->SetVisible(false);
  for (size_t i = 0; i < candidates.size() && i < _slotSpecificButtons.size(); ++i)
    Offer(*_slotSpecificButtons[i], *candidates[i]);
}

void SwapButtonsPanelController::DisableOutlineHighlighters() {
  if (!Initialized()) return;
  for (const auto& button : _slotSpecificButtons) {
    button->DisableOutlineHighlighters();
    button->SetVisible(false);
  }
  _defaultSwapButton->DisableOutlineHighlighters();
  _defaultSwapButton->SetVisible(true);
}

void SwapButtonsPanelController::Offer(SwapItemsController& button, const items::Item& candidate) {
  // The button keeps the id, not a pointer, because the candidate may be gone by the time of the
  // drop. Swap looks it up again.
  button.InitializeFrom(*_selection, [this, id = candidate.Id()](items::Item& droppedItem) { Swap(id, droppedItem); });
  button.SetVisible(true);
  button.Highlight();
}

void SwapButtonsPanelController::Swap(const core::UniqueId& candidateId, items::Item& droppedItem) {
  items::Item* candidate = _itemsOperationContext->FindItem(candidateId);
  if (!Initialized() || !candidate || IsBodyPart(*candidate)) return;
  items::ErrorInfo error;
  // If the exchange is refused, the selection and the action list stay as they are, so the player
  // can try something else.
  if (!_itemsInteractionManager->Interact<SwapItemsOperation>(&droppedItem, candidate, error, {}, {})) return;
  if (ItemActionListController* actionList = _itemActionListController.Get()) {
    actionList->StopInteraction(candidateId);
    actionList->StopInteraction(droppedItem.Id());
  }
  _selection->StopInteraction();
}

}  // namespace ui
