#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/Item.h"
#include "ui/framework/ItemTargets.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class IPhotoStudio;
}
namespace core {
class IEventPublisher;
}
namespace items {
class IItemsManager;
struct ErrorInfo;
}  // namespace items

namespace ui {

class RefusalHintView;
class ScrollViewAutoScroll;

// Has the items of all screens of a place dragged: a copy of the cell follows the pointer, everything that can take the
// item shows so, lists scroll at their edges, and where it is let go, the topmost target gets it. Nothing has moved
// until that target has done something. One for each state of the client that shows items.
class DraggableItemController final : public engine::Component,
                                      public engine::IInjectable,
                                      public ItemView::IEventsHandler {
 public:
  ENGINE_TYPE(DraggableItemController)

  using IDropItemHandler = ui::IDropItemHandler;
  // Null for an unknown item.
  using DataProvider = std::function<items::Item*(const core::UniqueId& itemId)>;

  void InjectFrom(engine::Scope& scope) override;
  // For screens whose items the items manager doesn't know; they set the default again when they close.
  void SetDataProvider(DataProvider dataProvider) { _dataProvider = std::move(dataProvider); }
  void SetDefaultDataProvider();

  // Of the copy under the pointer. Hidden, it takes all highlighting with it.
  void SetVisible(bool value);
  void SetItemViewSize(items::ItemSize size);
  // For operations that a drop or a tap there begins: tells the player right there why the rules refuse it.
  std::function<void(const items::ErrorInfo&)> ShowRefusalAt(engine::Vec2 screenPosition);
  // Ends a drag without a drop.
  void HandleEndDrag();

  void OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) override;
  void OnDisabled(ItemView& itemView) override;

 private:
  void MoveTo(engine::Vec2 screenPosition) const;
  void SetScrollArea(ScrollViewAutoScroll* area);  // the one under the pointer

  engine::Ref<ItemView> _view;
  engine::Ref<RefusalHintView> _refusalHint;
  engine::Ref<ItemView> _draggedView;  // where the item still is
  items::ItemPtr _draggedItem;
  DataProvider _dataProvider;
  engine::Ref<ScrollViewAutoScroll> _currentAutoScroll;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  IItemHighlightingManager* _itemHighlightingManager = nullptr;
  core::IEventPublisher* _eventPublisher = nullptr;
};

}  // namespace ui
