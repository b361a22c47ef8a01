#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/Item.h"
#include "ui/framework/data/ItemTargets.h"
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

// Lets the player drag the items of all screens of a place: a copy of the cell follows the pointer, all possible
// targets are highlighted, and lists scroll at their edges. The topmost target under the pointer receives the item.
// Only the target moves the item. Each state of the client that shows items has one such controller.
class DraggableItemController final : public engine::Component,
                                      public engine::IInjectable,
                                      public ItemView::IEventsHandler {
 public:
  ENGINE_TYPE(DraggableItemController)

  using IDropItemHandler = ui::IDropItemHandler;
  // Returns null for an unknown item.
  using DataProvider = std::function<items::Item*(const core::UniqueId& itemId)>;

  void InjectFrom(engine::Scope& scope) override;
  // For screens with items that the items manager doesn't know. They have to restore the default when they close.
  void SetDataProvider(DataProvider dataProvider) { _dataProvider = std::move(dataProvider); }
  void SetDefaultDataProvider();

  // Shows or hides the copy under the pointer. Hiding it also ends all highlighting.
  void SetVisible(bool value);
  void SetItemViewSize(items::ItemSize size);
  // Shows a short message beside the pointer.
  void ShowHint(const engine::LocalizedString& message, engine::Vec2 screenPosition) const;
  // For operations after a drop or tap at this position: the returned function shows there why they were refused.
  std::function<void(const items::ErrorInfo&)> ShowRefusalAt(engine::Vec2 screenPosition);
  // Ends the drag without dropping the item.
  void HandleEndDrag();

  void OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) override;
  void OnDisabled(ItemView& itemView) override;
  void OnUpdate() override;

 private:
  void MoveTo(engine::Vec2 screenPosition) const;
  void SetScrollArea(ScrollViewAutoScroll* area);  // the scroll area under the pointer

  engine::Ref<ItemView> _view;
  engine::Ref<RefusalHintView> _refusalHint;
  engine::Ref<ItemView> _draggedView;  // the cell that still contains the item
  items::ItemPtr _draggedItem;
  DataProvider _dataProvider;
  engine::Ref<ScrollViewAutoScroll> _currentAutoScroll;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  IItemHighlightingManager* _itemHighlightingManager = nullptr;
  core::IEventPublisher* _eventPublisher = nullptr;
};

}  // namespace ui
