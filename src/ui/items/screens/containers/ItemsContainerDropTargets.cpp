// Where an item would land when it is dropped on a container, and the highlighting that shows it.
#include <algorithm>

#include "items/containers/SlotItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

using items::Cell;
using items::ItemSize;
using CellCorner = ItemsContainerView::CellCorner;
using Highlighting = HighlightingView::Highlighting;

namespace {

// Returns an item's size in its current rotation, with its modules.
ItemSize SizeOf(const items::Item& item) {
  return items::ItemUtils::CalculateSizeWithExtension(item, items::ItemUtils::GetSizeExtensionFromChildren(item));
}

// Returns the first cell of an item, along one axis, when the pointer holds the item's middle.
int32_t Center(int32_t cell, int32_t length, bool isInSecondHalf, int32_t available) {
  // An odd length has one middle cell: for cell 5 and length 3, begin is 5 - 1 = 4. An even length
  // has its middle between two cells, so the half under the pointer decides: for cell 5 and length
  // 2, the first half gives 4 and the second half gives 5.
  const int32_t begin = cell - length / 2 + (length % 2 == 0 && isInSecondHalf ? 1 : 0);
  // Pulls the item back inside: at cell 9 of 10 with length 4, begin is 7 and becomes 10 - 4 = 6.
  // An item longer than the axis ends up at 0, so the result doesn't prove that the item fits;
  // FindPlace asks CanFit for that.
  return std::clamp(std::min(begin, available - length), 0, available - 1);
}

}  // namespace

// Handles the cases in order: no cell, slots, another item under the pointer, then free cells.
// Cell is in the container's coordinates, while LocalCell is in those of the grid under the
// pointer, which is what GetHighlighting hands out.
ItemsContainerController::DropTarget ItemsContainerController::FindDropTarget(const engine::PointerEvent& e,
                                                                              items::Item& item) const {
  DropTarget target;
  target.Cell = View().ConvertToCellPosition(e, target.LocalCell);
  if (target.Cell == Cell::None) return target;

  if (const auto* slots = dynamic_cast<const items::SlotItemsContainer*>(_itemsContainer)) {
    const auto placement = slots->AddItemCheck(item);
    target.Size = {1, 1};
    // Tells a slot container that doesn't take the item at all from one that takes it but not
    // here; HighlightingFor shows the two differently.
    target.HasOperation = slots->AddItemFilterCheck(item);
    // AddItemCheck picks the slot by itself, so the drop counts only over the slot it picked.
    target.CanDrop = placement && placement->Position == target.Cell;
    return target;
  }

  items::Item* itemAtCell = _itemsContainer->GetItemAt(target.Cell);
  // The item's own cells count as free, so it can be moved by a distance shorter than its size.
  if (itemAtCell && itemAtCell != &item) {
    bool hasReverseOperation = false;
    items::ErrorInfo errorInfo;
    target.DestinationItemId = itemAtCell->Id();
    target.CanDrop =
        _itemsInteractionManager->CanInteract(&item, itemAtCell, target.HasOperation, hasReverseOperation, errorInfo);
    return target;
  }

  const ItemsContainerView* grid = View().TryGetItemsContainer(e);
  if (!grid) return target;
  const CellCorner corner = grid->GetPointerNearestAnchor(e);
  if (CanDropItemToContainer(item, *grid)) {
    DropTarget place = FindPlace(target.Cell, corner, item);
    // Has to come before the next line: the outline stays at the adjusted place even when the item
    // doesn't fit there, while Cell goes back to the cell under the pointer.
    place.LocalCell = View().TransformGlobalToLocal(place.Cell, *grid);
    if (!place.CanDrop) place.Cell = target.Cell;
    return place;
  }
  // The container refuses the item, so only the size and position of the outline are filled in.
  target.Size = SizeOf(item);
  target.LocalCell = View().TransformGlobalToLocal(AdjustItemCell(target.Cell, target.Size, corner), *grid);
  return target;
}

ItemsContainerController::DropTarget ItemsContainerController::FindPlace(Cell cell, CellCorner corner,
                                                                         const items::Item& item) const {
  DropTarget place;
  place.Size = SizeOf(item);
  place.Cell = AdjustItemCell(cell, place.Size, corner);
  // A container can't be put into itself.
  if (&item == _itemsContainer->Owner()) return place;
  place.CanDrop = place.HasOperation = true;
  if (_itemsContainer->CanFit(place.Cell, place.Size, item.Id())) return place;
  // The centred place is taken, so look for any place that covers the pointer's cell, first in the
  // current rotation and only then turned.
  for (const bool rotate : {false, true}) {
    const ItemSize size = rotate ? item.GetSize(!item.IsRotated()) : place.Size;
    const Cell found = TryFindCellForDropItem(cell, size, item.Id());
    if (found == Cell::None) continue;
    place.Cell = found;
    place.Size = size;
    place.Rotate = rotate;
    return place;
  }
  // Cell and Size still describe the centred place, so that callers can outline it as refused.
  place.CanDrop = place.HasOperation = false;
  return place;
}

// Splits the corner into one half per axis. For a 2x2 item at cell (5, 5) away from the edges,
// TopLeft gives (4, 4) and BottomRight gives (5, 5).
Cell ItemsContainerController::AdjustItemCell(Cell cell, ItemSize size, CellCorner corner) const {
  const bool isRight = corner == CellCorner::TopRight || corner == CellCorner::BottomRight;
  const bool isLower = corner == CellCorner::BottomRight || corner == CellCorner::BottomLeft;
  return {Center(cell.I, size.Width, isRight, _itemsContainer->Width()),
          Center(cell.J, size.Height, isLower, _itemsContainer->Height())};
}

// Finds a place where the item fits and still covers the cell. Tries places further left first, then further up.
Cell ItemsContainerController::TryFindCellForDropItem(Cell cell, ItemSize size, const core::UniqueId& itemId) const {
  // For cell (5, 5) and a 2x2 item the order is (5, 5), (4, 5), (5, 4), (4, 4). Near the left and
  // top edges the tried cells go below 0, and CanFit has to refuse them.
  for (int32_t j = cell.J; j > cell.J - size.Height; --j)
    for (int32_t i = cell.I; i > cell.I - size.Width; --i)
      if (_itemsContainer->CanFit({i, j}, size, itemId)) return {i, j};
  return Cell::None;
}

bool ItemsContainerController::CanDropItemToContainer(const items::Item& item, const ItemsContainerView& view) const {
  const items::IItemsContainer* container = View().GetItemsContainerByView(view);
  return container && container->AddItemCheck(item);
}

// --- Highlighting

Highlighting ItemsContainerController::HighlightingFor(bool canDrop, const items::Item* destination,
                                                       bool hasOperation) const {
  const bool isSlots = dynamic_cast<const items::SlotItemsContainer*>(_itemsContainer) != nullptr;
  // A free grid cell. Past this line, destination can be null only for slots, which the next check
  // relies on.
  if (!isSlots && !destination) return canDrop ? Highlighting::Available : Highlighting::NotAvailable;
  // An item dropped on a plain container goes inside, so it is coloured like a free place, and
  // hasOperation plays no part.
  if (!isSlots && destination->IsContainer() && !items::GetSlots(*destination))
    return canDrop ? Highlighting::Available : Highlighting::Normal;
  if (canDrop) return Highlighting::Action;
  return hasOperation ? Highlighting::NotAvailable : Highlighting::Normal;
}

Highlighting ItemsContainerController::GetHighlighting(const engine::PointerEvent& e, items::Item& item, Cell& position,
                                                       ItemSize& size, core::UniqueId& itemAtCellId) {
  const DropTarget target = FindDropTarget(e, item);
  position = target.LocalCell;
  size = target.Size;
  itemAtCellId = target.DestinationItemId;
  const Highlighting highlighting =
      HighlightingFor(target.CanDrop, _itemsManager->Find(target.DestinationItemId), target.HasOperation);
  // Under the pointer a refusal has to be visible, so Normal becomes NotAvailable here, unlike in
  // the outline methods below.
  const bool isRefused = !target.CanDrop && highlighting == Highlighting::Normal;
  return isRefused ? Highlighting::NotAvailable : highlighting;
}

Highlighting ItemsContainerController::GetOutlineHighlightingForItem(items::Item& item,
                                                                     const core::UniqueId& destinationItemId,
                                                                     bool& isInvalidOperation, bool& showLinkMark,
                                                                     bool& showLockedView) {
  isInvalidOperation = showLinkMark = showLockedView = false;
  items::Item* destination = _itemsManager->Find(destinationItemId);
  if (!destination) return Highlighting::Normal;
  bool hasOperation = false, hasReverseOperation = false;
  items::ErrorInfo errorInfo;
  // An item is no destination for itself; CanInteract is then skipped and both operation flags
  // stay false.
  const bool canDrop = destination != &item && _itemsInteractionManager->CanInteract(&item, destination, hasOperation,
                                                                                     hasReverseOperation, errorInfo);
  const Highlighting highlighting = HighlightingFor(canDrop, destination, hasOperation);
  isInvalidOperation = hasOperation && !canDrop;
  showLinkMark =
      highlighting == Highlighting::NotAvailable || highlighting == Highlighting::Action || hasReverseOperation;
  return highlighting;
}

Highlighting ItemsContainerController::GetOutlineHighlightingForCell(items::Item& item, Cell cell,
                                                                     const ItemsContainerView& view, ItemSize& size,
                                                                     Cell& position) {
  size = {1, 1};
  position = cell;
  if (const auto* slots = dynamic_cast<const items::SlotItemsContainer*>(_itemsContainer)) {
    const auto placement = slots->AddItemCheck(item);
    // Slot positions are compared directly, without conversion between view and container.
    return placement && placement->Position == cell ? Highlighting::Action : Highlighting::Normal;
  }
  // There is no pointer here, so TopLeft stands for the corner: an item of even width 2 at cell 5
  // is tried at 4 first. FindPlace works in container coordinates, so the cell is converted on the
  // way in and the result on the way out.
  const DropTarget place = FindPlace(View().TransformLocalToGlobal(cell, view), CellCorner::TopLeft, item);
  size = place.Size;
  position = View().TransformGlobalToLocal(place.Cell, view);
  return place.CanDrop ? Highlighting::Available : Highlighting::Normal;
}

}  // namespace ui
