#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "engine/ui/PointerEvents.h"
#include "items/model/Cell.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace engine {
class RectTransform;
}

namespace ui {

class GridCellView;
class SplittedItemsContainerView;
class VisualGridView;

// One grid of a container: its cells, and above them the cells of the items. The view converts pointer positions to
// cells, and highlights targets for a dragged item. Its handler and its provider know the rules; set both, or neither.
//
// In its template, the view, the grid and the root of the item cells have their pivots in the same upper left corner.
class ItemsContainerView final : public BaseView,
                                 public DraggableItemController::IDropItemHandler,
                                 public IHighlightingHandler,
                                 public engine::IPointerHandler,
                                 public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemsContainerView)
  using Highlighting = HighlightingView::Highlighting;
  using ItemContainsChecker = std::function<bool(const core::UniqueId& itemId)>;  // true keeps the cell
  using ItemAtCellContainsChecker = std::function<bool(items::Cell position)>;    // true locks the cell

  // The quarter of a cell that is under the pointer.
  enum class CellCorner { TopLeft = 0, TopRight = 1, BottomRight = 2, BottomLeft = 3 };

  class IHighlightingDataProvider {
   public:
    virtual ~IHighlightingDataProvider() = default;
    // The highlighting under the pointer: for an item, or for a range of this grid's own cells.
    virtual Highlighting GetHighlighting(const engine::PointerEvent& e, items::Item& item, items::Cell& position,
                                         items::ItemSize& size, core::UniqueId& itemAtCellId) = 0;
    // The outline of an item in the grid while the player drags `item`.
    virtual Highlighting GetOutlineHighlightingForItem(items::Item& item, const core::UniqueId& destinationItemId,
                                                       bool& isInvalidOperation, bool& showLinkMark,
                                                       bool& showLockedView) = 0;
    // The outline of a free cell, and the range of cells that gets it.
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
  IHighlightingHandler* OverrideHighlightingHandler = nullptr;  // highlights targets instead of this view

  void InjectFrom(engine::Scope& scope) override;
  // The checker decides which items keep their cells. Without a checker, all cells of items are removed.
  void Initialize(int32_t width, int32_t height, const ItemContainsChecker& checker);

  // --- The grid

  void SetGridSize(int32_t width, int32_t height);
  int32_t ContainerWidth() const;
  int32_t ContainerHeight() const;
  bool ContainsPosition(items::Cell position) const;
  engine::Vec2 VisualGridSize() const;
  engine::Vec2 CalculateGridSizeFor(int32_t width, int32_t height) const;
  const engine::RectTransform& GetCellRectTransform() const;  // the rectangle of the cells' template
  engine::RectTransform* GetCellRectTransform(items::Cell position) const;
  void SetLockedStateForCells(const ItemAtCellContainsChecker& checker) const;

  // Shows a border around the grid, for containers with several grids.
  void SetOutlineBorderVisible(bool visible) const;
  engine::Vec2 GetOutlineBorderSize() const;  // the thickness of the border at each side

  // --- The cells of items

  // Adds an empty, hidden cell. The caller fills, places and shows it.
  ItemView& AddItemView();
  int32_t ItemViewsCount() const { return static_cast<int32_t>(_itemViews.size()); }
  ItemView* GetItemView(int32_t index) const;                  // null if the index is out of range
  ItemView* FindItemView(const core::UniqueId& itemId) const;  // a visible cell, or null
  void RemoveItemView(ItemView& itemView);
  void ClearItemViews() { ClearItemViewsWithIgnored({}); }
  void ClearItemViewsWithIgnored(const ItemContainsChecker& checker);
  void SetItemViewPosition(ItemView& itemView, items::Cell position) const;

  // --- The pointer

  // The cell may lie outside the grid. Returns Cell::None if the pointer misses the plane of the grid.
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
  engine::AssetRef<engine::Template> _cellTemplate;  // has the size of a cell of the grid
  engine::Ref<VisualGridView> _visualGridView;
  engine::Ref<engine::RectTransform> _itemViewsRoot;
  engine::Ref<BaseView> _outlineBorderView;

  std::vector<ItemView*> _itemViews;  // in the order of adding
  mutable size_t _lastFound = 0;      // where FindItemView begins
  std::optional<GrowOnlyBehaviourPool> _itemViewsPool;
  std::vector<ItemView*> _outlineHighlightedItemViews;
  std::vector<GridCellView*> _outlineHighlightedCells;
  std::vector<GridCellView*> _overlayHighlightedCells;
  ItemView* _overlayHighlightedItemView = nullptr;
};

}  // namespace ui
