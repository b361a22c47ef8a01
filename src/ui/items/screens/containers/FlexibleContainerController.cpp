/*
 * Lays out a list of items in a grid of fixed width whose height follows from the items. The items
 * are first turned where needed and given to the size calculator; only then are the views created,
 * at the cells it found. Dragging goes to the shared drag controller, while taps go to this grid's
 * own selection controller, which finds items by id in the stored list.
 */
#include "ui/items/screens/containers/FlexibleContainerController.h"

#include <algorithm>
#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/information/ItemActionListController.h"

namespace ui {

void FlexibleContainerController::Describe(engine::TypeBuilder<FlexibleContainerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &FlexibleContainerController::_view);
  t.Field("_containerWidth", &FlexibleContainerController::_containerWidth);
  t.Field("_itemSelectionController", &FlexibleContainerController::_itemSelectionController);
  t.Field("_itemActionList", &FlexibleContainerController::_itemActionList);
}

void FlexibleContainerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  // The photo studio is optional: without it, the cells get no icons from here.
  _photoStudioManager = scope.TryGet<battle::IPhotoStudio>();
  scope.Get(_draggableItemController);
}

void FlexibleContainerController::InitializeFrom(
    std::vector<items::ItemPtr> items, std::function<void(ItemView&)> itemViewModifier,
    ItemSelectionController::AdditionalOnSelectItemHandler selectionHandler) {
  _items = std::move(items);
  _itemViewModifier = std::move(itemViewModifier);
  // Searches the list as it is at the time of the call, and gives null for an id that is not in
  // it.
  const auto findItem = [this](const core::UniqueId& itemId) {
    const auto found = std::ranges::find(_items, itemId, [](const items::ItemPtr& item) { return item->Id(); });
    return found == _items.end() ? nullptr : found->get();
  };
  // Asked before the handler is moved into the options, since it may be empty afterwards.
  const bool enableClickInteraction = selectionHandler != nullptr;
  _itemSelectionController->InitializeFrom(
      findItem, _itemActionList.Get(),
      {.EnableClickInteraction = enableClickInteraction, .AdditionalOnSelectHandler = std::move(selectionHandler)});
  _itemActionList->InitializeFrom(*_itemSelectionController, {});
  BuildGrid();
}

void FlexibleContainerController::BuildGrid() {
  _containerSizeCalculator.InitializeFrom(_containerWidth);
  for (const items::ItemPtr& item : _items) {
    // With 8 columns, an item 10 wide and 2 high is turned to 2 by 10. One of 10 by 9 is still too
    // wide after turning and gets no cell. The turn is made on the item itself, not just on its
    // view.
    if (item->SizeWithRotation().Width > _containerWidth) item->SetRotated(!item->IsRotated());
    _containerSizeCalculator.AddItem(*item, true);
  }
  ItemsContainerView& view = View();
  // The size is final only after all items were added, hence the second loop for the views.
  view.Initialize(_containerSizeCalculator.Width(), _containerSizeCalculator.Height(), {});
  for (const items::ItemPtr& item : _items) {
    const items::Cell position = _containerSizeCalculator.FindItemCell(item->Id());
    if (position == items::Cell::None) continue;  // too large for any grid of this width
    ItemView& itemView = view.AddItemView();
    itemView.EventsHandler = _draggableItemController;
    itemView.ClickEventsHandler = _itemSelectionController.Get();
    itemView.InitializeFrom(item.get(), true, true);
    itemView.SetRotated(item->IsRotated());
    // Read after any turn, so that the view covers the same cells as the calculator reserved.
    const items::ItemSize size = item->SizeWithRotation();
    itemView.SetSize(size.Width, size.Height);
    view.SetItemViewPosition(itemView, position);
    if (_photoStudioManager) _photoStudioManager->SetItemIcon(item.get(), itemView, true);
    // The modifier sees a finished cell, and its changes are made before the cell is shown.
    if (_itemViewModifier) _itemViewModifier(itemView);
    itemView.SetVisible(true);
  }
}

}  // namespace ui
