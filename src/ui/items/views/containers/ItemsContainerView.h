#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "engine/ui/PointerEvents.h"
#include "items/model/Cell.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace engine {
class RectTransform;
}

namespace ui {

class GridCellView;
class SplittedItemsContainerView;
class VisualGridView;

// One grid of a container: its cells, and above them those of the items. It turns pointers into cells and paints where
// a dragged item can go, but knows no rules: its handler and its provider do. Both are set, or neither.
//
// Its template has the pivots of the view, of the grid and of the root of the item cells in one upper left corner.
class ItemsContainerView final : public BaseView,
                                 public DraggableItemController::IDropItemHandler,
                                 public IHighlightingHandler,
                                 public engine::IPointerHandler,
                                 public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemsContainerView)
  using Highlighting = HighlightingView::Highlighting;
  using ItemContainsChecker = std::function<bool(const core::UniqueId& itemId)>;  // true keeps the item's cell
  using ItemAtCellContainsChecker = std::function<bool(items::Cell position)>;    // true locks the cell

  // The quarter of a cell that is under the pointer.
  enum class CellCorner { TopLeft = 0, TopRight = 1, BottomRight = 2, BottomLeft = 3 };

  class IHighlightingDataProvider {
   public:
    virtual ~IHighlightingDataProvider() = default;
    // What is under the pointer: either an item, or a range of this grid's own cells.
    virtual Highlighting GetHighlighting(const engine::PointerEvent& e, items::Item& item, items::Cell& position,
                                         items::ItemSize& size, core::UniqueId& itemAtCellId) = 0;
    // Of an item in the grid while `item` is dragged.
    virtual Highlighting GetOutlineHighlightingForItem(items::Item& item, const core::UniqueId& destinationItemId,
                                                       bool& isInvalidOperation, bool& showLinkMark,
                                                       bool& showLockedView) = 0;
    // Of a free cell, and the range that is to get it.
    virtual Highlighting GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                       const ItemsContainerView& view, items::ItemSize& size,
                                                       items::Cell& position) = 0;
  };

  class IEventHandler {
   public:
    virtual ~IEventHandler() = default;
    virtual void OnDropItemInContainer(engine::PointerEvent& e, items::Item& item) = 0;
    virtual bool CanDropItemToContainer(const items::Item& item, const ItemsContainerView& view) const = 0;
    virtual void OnClickInContainer(engine::PointerEvent& e) = 0;
    virtual void OnInspect(SplittedItemsContainerView& view) = 0;
  };

  IEventHandler* EventHandler = nullptr;
  IHighlightingDataProvider* HighlightingDataProvider = nullptr;
  IHighlightingHandler* OverrideHighlightingHandler = nullptr;  // paints instead of this view

  void InjectFrom(engine::Scope& scope) override;
  // Without a checker all cells of items go.
  void Initialize(int32_t width, int32_t height, const ItemContainsChecker& checker);

  // --- The grid

  void SetGridSize(int32_t width, int32_t height);
  int32_t ContainerWidth() const;
  int32_t ContainerHeight() const;
  bool ContainsPosition(items::Cell position) const;
  engine::Vec2 VisualGridSize() const;
  engine::Vec2 CalculateGridSizeFor(int32_t width, int32_t height) const;
  const engine::RectTransform& GetCellRectTransform() const;  // of the cells' template
  engine::RectTransform* GetCellRectTransform(items::Cell position) const;
  void SetLockedStateForCells(const ItemAtCellContainsChecker& checker) const;

  // Around a grid that is one of several.
  void SetOutlineBorderVisible(bool visible) const;
  engine::Vec2 GetOutlineBorderSize() const;  // its thickness at each side

  // --- The cells of items

  // An empty, hidden one: the caller fills, places and shows it.
  ItemView& AddItemView();
  int32_t ItemViewsCount() const { return static_cast<int32_t>(_itemViews.size()); }
  ItemView* GetItemView(int32_t index) const;                  // null out of range
  ItemView* FindItemView(const core::UniqueId& itemId) const;  // a visible one, or null
  void RemoveItemView(ItemView& itemView);
  void ClearItemViews() { ClearItemViewsWithIgnored({}); }
  void ClearItemViewsWithIgnored(const ItemContainsChecker& checker);
  void SetItemViewPosition(ItemView& itemView, items::Cell position) const;

  // --- The pointer

  // May lie outside of the grid. None when the pointer misses its plane.
  items::Cell ConvertToCellPosition(const engine::PointerEvent& e) const;
  CellCorner GetPointerNearestAnchor(const engine::PointerEvent& e) const;
  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  engine::PointerKinds Handles() const override { return engine::Pointer::Press | engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

  // --- Highlighting

  void DisableHighlighting();
  void DisableOverlayHighlighters() override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) override;
  void DisableOutlineHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;

  void OnCreate() override;

 private:
  std::optional<engine::Vec2> ToLocal(const engine::PointerEvent& e) const;
  void OutlineItemView(ItemView& itemView, items::Item& draggedItem);
  void UpdateHighlightingForCellRange(items::Cell position, items::ItemSize size, Highlighting highlighting);

  engine::AssetRef<engine::Template> _itemViewTemplate;
  engine::AssetRef<engine::Template> _cellTemplate;  // as large as a cell of the grid
  engine::Ref<VisualGridView> _visualGridView;
  engine::Ref<engine::RectTransform> _itemViewsRoot;
  engine::Ref<BaseView> _outlineBorderView;

  std::vector<ItemView*> _itemViews;  // in the order of adding
  std::optional<GrowOnlyBehaviourPool> _itemViewsPool;
  std::vector<ItemView*> _outlineHighlightedItemViews;
  std::vector<GridCellView*> _outlineHighlightedCells;
  std::vector<GridCellView*> _overlayHighlightedCells;
  ItemView* _overlayHighlightedItemView = nullptr;
};

}  // namespace ui
