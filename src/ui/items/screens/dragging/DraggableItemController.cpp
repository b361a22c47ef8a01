/*
 * Runs one item drag at a time. OnItemBeginDrag looks the item up through the data provider, fills
 * the copy, and remembers both the cell and the item; OnItemDrag and OnItemEndDrag then react only
 * to that same cell. A drag ends through HandleEndDrag, whether by a drop, a disabled cell or the
 * check in OnUpdate. It clears the item and the cell together, so a set _draggedItem means that a
 * drag is running.
 */
#include "ui/items/screens/dragging/DraggableItemController.h"

#include <algorithm>
#include <vector>

#include "battle/client/localization/ErrorMessages.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ErrorInfo.h"
#include "ui/framework/layout/ScrollViewAutoScroll.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/RefusalHintView.h"
#include "ui/screens/UiEvents.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("DraggableItemController");

// Returns the topmost of the hit objects that has a component of type T, or null.
template <class T>
static engine::SceneObject* FindHit(const std::vector<engine::SceneObject*>& hits) {
  // Takes the first match, so the hits have to be ordered from the topmost down.
  const auto hit = std::ranges::find_if(hits, [](const engine::SceneObject* object) { return object->Find<T>(); });
  return hit == hits.end() ? nullptr : *hit;
}

void DraggableItemController::Describe(engine::TypeBuilder<DraggableItemController>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &DraggableItemController::_view);
  t.Field("_refusalHint", &DraggableItemController::_refusalHint);
}

void DraggableItemController::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager, _itemsManager, _itemHighlightingManager, _eventPublisher);
  SetDefaultDataProvider();
}

void DraggableItemController::SetDefaultDataProvider() {
  // Reads _itemsManager at each lookup, not when the function is stored.
  _dataProvider = [this](const core::UniqueId& itemId) { return _itemsManager->Find(itemId); };
}

// --- The dragged copy of the item's cell

void DraggableItemController::SetVisible(bool value) {
  _view->SetVisible(value);
  if (value) return;
  _itemHighlightingManager->DisableHighlighters();
  // Without this, a list that was scrolling when the drag ended would not be told to finish.
  SetScrollArea(nullptr);
}

void DraggableItemController::SetItemViewSize(items::ItemSize size) {
  constexpr float kSmallItemScale = 1.4f;  // items of one cell would vanish under the finger
  ItemView& view = *_view;
  view.SetSize(size.Width, size.Height);
  // The scale is set for every size because the same view serves all drags: after a 1x1 item at
  // 1.4, a 2x1 item has to go back to 1.
  view.GetTransform().SetLocalScale(engine::Vec3::One() * (size == items::ItemSize{1, 1} ? kSmallItemScale : 1));
}

void DraggableItemController::MoveTo(engine::Vec2 screenPosition) const {
  engine::Transform& transform = _view->GetTransform();
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  const auto* parent = engine::RectTransform::Of(*_view->Parent());
  if (!canvas || !parent) return;
  // The position is converted into the parent's space, since it becomes a local position. The
  // depth stays as it was, and a point that can't be converted leaves the copy where it is.
  if (const auto point = parent->ScreenToLocal(screenPosition, canvas->EventCamera()))
    transform.SetLocalPosition({point->x, point->y, transform.LocalPosition().z});
}

void DraggableItemController::ShowHint(const engine::LocalizedString& message, engine::Vec2 screenPosition) const {
  if (_refusalHint) _refusalHint->Show(message, screenPosition);
}

std::function<void(const items::ErrorInfo&)> DraggableItemController::ShowRefusalAt(engine::Vec2 screenPosition) {
  // Captures the hint and the position rather than the controller, so the function doesn't depend
  // on the controller when an operation reports back later. An error info with neither code nor
  // message shows nothing.
  return [hint = _refusalHint, screenPosition](const items::ErrorInfo& errorInfo) {
    const bool hasReason = errorInfo.ErrorCode != items::ErrorCodes::None || !errorInfo.ErrorMessage.IsEmpty();
    if (hint && hasReason) hint->Show(battle::MessageFor(errorInfo).Message, screenPosition);
  };
}

// --- Dragging

void DraggableItemController::OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) {
  if (!_dataProvider) return;
  // A drag that is still running ends first; otherwise its cell would keep its drag highlighting
  // once _draggedView is overwritten.
  HandleEndDrag();
  items::Item* item = _dataProvider(itemView.ItemId());
  if (!item) return kLog.Error("Can't find item with id: {ItemId}", itemView.ItemId());
  if (!items::ItemUtils::IsInspected(*item, nullptr))
    return ShowHint(engine::LocalizedString("ItemInformation", "SEARCH_FIRST"), e.position);
  // Set only after all refusals above. A refused drag therefore leaves _draggedView empty, and the
  // drag and end events that follow for the cell are ignored.
  _draggedView = &itemView;
  // Shares ownership, so the item stays alive until the drag ends, even if its container lets go
  // of it.
  _draggedItem = item->shared_from_this();

  ItemView& view = *_view;
  view.SetCellSize(itemView.CellSize(), itemView.CellSpacing());
  view.InitializeFrom(item, true, false);
  SetItemViewSize(item->SizeWithRotation());
  _photoStudioManager->SetItemIcon(item, view, true);
  view.SetRotated(item->IsRotated());
  // Comes before SetVisible, so that the copy doesn't appear where the last drag left it.
  MoveTo(e.position);
  itemView.SetDragHighlighting(true);
  SetVisible(true);
  if (highlighting) _itemHighlightingManager->UpdateOutlineHighlighters(*item);
  _eventPublisher->Publish(ItemDragStartedEventArgs(_draggedItem));
}

void DraggableItemController::OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) {
  if (_draggedView.Get() != &itemView) return;
  MoveTo(e.position);
  const std::vector<engine::SceneObject*> hits = engine::HitAll(e.position);
  if (highlighting) _itemHighlightingManager->UpdateOverlayHighlighters(e, hits, *_draggedItem);
  const engine::SceneObject* area = FindHit<ScrollViewAutoScroll>(hits);
  // Over no scroll area this passes null, which finishes the scrolling of the area that the
  // pointer has just left.
  SetScrollArea(area ? area->Find<ScrollViewAutoScroll>() : nullptr);
  if (_currentAutoScroll) _currentAutoScroll->HandleDragEvent(e);
}

void DraggableItemController::SetScrollArea(ScrollViewAutoScroll* area) {
  // Staying in the same area must not finish its scroll: moving from list A to A changes nothing,
  // from A to B finishes A.
  if (_currentAutoScroll && _currentAutoScroll.Get() != area) _currentAutoScroll->FinishScroll();
  _currentAutoScroll = area;
}

void DraggableItemController::OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) {
  if (_draggedView.Get() != &itemView) return;
  // Find the target before the drag ends: some targets exist only during a drag.
  const engine::Ref<engine::SceneObject> target(FindHit<IDropItemHandler>(engine::HitAll(e.position)));
  // HandleEndDrag clears _draggedItem, so this copy keeps the item for the drop and the event.
  const items::ItemPtr item = _draggedItem;
  HandleEndDrag();
  if (target) target->Find<IDropItemHandler>()->OnDropItem(e, *item);
  // Published whether or not there was a target to drop on.
  _eventPublisher->Publish(ItemDragFinishedEventArgs(item));
}

void DraggableItemController::HandleEndDrag() {
  // Makes repeated calls harmless, for example when a cell is disabled after its drag has ended.
  if (!_draggedItem) return;
  SetVisible(false);
  _draggedItem = nullptr;
  if (ItemView* source = _draggedView.Get()) source->SetDragHighlighting(false);
  _draggedView = nullptr;
}

void DraggableItemController::OnDisabled(ItemView& itemView) {
  if (_draggedView.Get() == &itemView) HandleEndDrag();
}

// Ends the drag of an item that has left its list or slot: these take the cell's handler away before they hide the
// cell, and a hidden cell doesn't hear when the pointer is released.
void DraggableItemController::OnUpdate() {
  // The reference is empty once the cell is destroyed; a cell that still exists may be hidden by
  // itself or through a parent.
  if (_draggedItem && (!_draggedView || !_draggedView->Object().IsActiveInHierarchy())) HandleEndDrag();
}

}  // namespace ui
