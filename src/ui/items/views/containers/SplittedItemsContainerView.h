#pragma once

#include <vector>

#include "ui/items/views/containers/ItemsContainerView.h"

namespace items {
class IItemsContainer;
}

namespace ui {

class InteractionProgressController;

// Shows a container as one grid or, if it is split, as several grids side by side. Cells are positions in the whole
// container unless they are called local. Covers containers that the player hasn't inspected yet.
class SplittedItemsContainerView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(SplittedItemsContainerView)

  // The next Initialize passes these to the grids.
  ItemsContainerView::IEventHandler* EventHandler = nullptr;
  ItemsContainerView::IHighlightingDataProvider* HighlightingDataProvider = nullptr;

  void InjectFrom(engine::Scope& scope) override;
  // Call it before the first Initialize. An empty template is ignored.
  void OverrideItemsContainerViewTemplate(const engine::AssetRef<engine::Template>& itemsContainerView);
  // Keeps the cells of items that are still in the container. With `clampContainerGridByItemHeight`, grids end below
  // their lowest item. The container has to stay valid until the next Initialize, or the end of the view.
  void Initialize(items::IItemsContainer& container, bool clampContainerGridByItemHeight);

  // --- The cells of items

  ItemView* AddItemView(items::Cell position);  // null if the position is outside all grids
  // Returns the item's cell in the grid at that position. The item may have come from another grid.
  ItemView* UpdateItemView(ItemView& itemView, items::Cell position);
  void UpdateItemView(items::Item& item);
  ItemView* FindItemView(const core::UniqueId& itemId) const;
  void SetItemViewPosition(ItemView& itemView, items::Cell position);
  void ClearItemViewsWithIgnored(const ItemsContainerView::ItemContainsChecker& checker);

  // --- Positions

  // Returns Cell::None, with the last grid's cell in `local`, if no grid is under the pointer.
  items::Cell ConvertToCellPosition(const engine::PointerEvent& e, items::Cell& local) const;
  ItemsContainerView* TryGetItemsContainer(const engine::PointerEvent& e) const;  // null if no grid is there
  const items::IItemsContainer* GetItemsContainerByView(const ItemsContainerView& view) const;
  // Returns Cell::None if the view isn't one of this container's grids.
  items::Cell TransformLocalToGlobal(items::Cell local, const ItemsContainerView& view) const;
  items::Cell TransformGlobalToLocal(items::Cell position, const ItemsContainerView& view) const;
  engine::RectTransform* FindCellView(items::Cell local) const;  // in the first grid that has such a cell

  engine::Vec2 VisualGridSize() const;
  engine::Vec2 CalculateGridSizeFor(int32_t width, int32_t height) const;

  // --- Looks

  void SetInspectViewVisible(bool visible);  // shows the cover instead of the grids
  void DisableHighlighting();
  void SetLockedStateForEmptyCells();
  void ResetLockedStateForCells();
  // The progress of a running inspection. Null if the template has none.
  ui::InteractionProgressController* InteractionProgressController() const;
  // Starts the inspection. Called by the button on the cover.
  void Inspect();

  void OnEnable() override;

 private:
  // One grid of the container.
  struct ContainerData {
    ItemsContainerView* View = nullptr;
    const items::IItemsContainer* Container = nullptr;
    items::Cell Position;  // the position of the grid's first cell
    float HorizontalCellPadding = 0;
  };

  const ItemsContainerView& GridTemplate() const;
  void SetParts(const items::IItemsContainer& container);
  ItemsContainerView& AddView();
  void RemoveView(ItemsContainerView& view);
  // Returns the lower right corner of the grid, with y pointing down.
  engine::Vec2 PlaceView(const ContainerData& part) const;
  const ContainerData* FindPartAt(items::Cell position) const;
  const ContainerData* FindPart(const ItemsContainerView& view) const;
  void RebuildLayout();

  engine::AssetRef<engine::Template> _itemsContainerViewTemplate;
  engine::Vec2 _itemsContainerSpacing = {40, 40};
  engine::Ref<engine::RectTransform> _itemsContainerViewsRoot;
  engine::Ref<engine::RectTransform> _visualGridView;  // has the size of all grids together
  engine::Ref<BaseView> _inspectView;
  engine::Ref<ui::InteractionProgressController> _interactionProgressController;

  engine::Scope* _resolverContainer = nullptr;
  std::optional<GrowOnlyBehaviourPool> _itemsContainerViewsPool;
  std::vector<ContainerData> _itemsContainerViews;
};

}  // namespace ui
