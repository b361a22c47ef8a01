#pragma once

#include <vector>

#include "ui/items/views/containers/ItemsContainerView.h"

namespace items {
class IItemsContainer;
}

namespace ui {

class InteractionProgressController;

// A container as one grid, or as several side by side when it is split. Cells are those of the whole container unless
// they are called local. Covers a container that the player has not inspected yet.
class SplittedItemsContainerView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(SplittedItemsContainerView)

  // Its grids get these with the next Initialize.
  ItemsContainerView::IEventHandler* EventHandler = nullptr;
  ItemsContainerView::IHighlightingDataProvider* HighlightingDataProvider = nullptr;

  void InjectFrom(engine::Scope& scope) override;
  // Before the first Initialize. An empty one changes nothing.
  void OverrideItemsContainerViewTemplate(const engine::AssetRef<engine::Template>& itemsContainerView);
  // Keeps the cells of the items that are still in the container. Clamped, a grid ends below its lowest item. The
  // container has to outlive the view, or its next Initialize.
  void Initialize(items::IItemsContainer& container, bool clampContainerGridByItemHeight);

  // --- The cells of items

  ItemView* AddItemView(items::Cell position);  // null outside of all grids
  // The cell of the same item in the grid at that position, where the item may have come from another one.
  ItemView* UpdateItemView(ItemView& itemView, items::Cell position);
  void UpdateItemView(items::Item& item);
  ItemView* FindItemView(const core::UniqueId& itemId) const;
  void SetItemViewPosition(ItemView& itemView, items::Cell position);
  void ClearItemViewsWithIgnored(const ItemsContainerView::ItemContainsChecker& checker);

  // --- Positions

  // None, and the last grid's cell, when no grid is under the pointer.
  items::Cell ConvertToCellPosition(const engine::PointerEvent& e, items::Cell& local) const;
  ItemsContainerView* TryGetItemsContainer(const engine::PointerEvent& e) const;  // null outside of all grids
  const items::IItemsContainer* GetItemsContainerByView(const ItemsContainerView& view) const;
  // None for a view that isn't in here.
  items::Cell TransformLocalToGlobal(items::Cell local, const ItemsContainerView& view) const;
  items::Cell TransformGlobalToLocal(items::Cell position, const ItemsContainerView& view) const;
  engine::RectTransform* FindCellView(items::Cell local) const;  // of the first grid that has such a cell

  engine::Vec2 VisualGridSize() const;
  engine::Vec2 CalculateGridSizeFor(int32_t width, int32_t height) const;

  // --- Looks

  void SetInspectViewVisible(bool visible);  // instead of the grids
  void DisableHighlighting();
  void SetLockedStateForEmptyCells();
  void ResetLockedStateForCells();
  // Of a running inspection; null when the template has none.
  ui::InteractionProgressController* InteractionProgressController() const;
  // Called by the button on the cover.
  void Inspect();

  void OnEnable() override;

 private:
  // One grid of the container.
  struct ContainerData {
    ItemsContainerView* View = nullptr;
    const items::IItemsContainer* Container = nullptr;
    items::Cell Position;  // of its first cell
    float HorizontalCellPadding = 0;
  };

  const ItemsContainerView& GridTemplate() const;
  void SetParts(const items::IItemsContainer& container);
  ItemsContainerView& AddView();
  void RemoveView(ItemsContainerView& view);
  // Gives its lower right corner, with y down.
  engine::Vec2 PlaceView(const ContainerData& part) const;
  const ContainerData* FindPartAt(items::Cell position) const;
  const ContainerData* FindPart(const ItemsContainerView& view) const;
  void RebuildLayout();

  engine::AssetRef<engine::Template> _itemsContainerViewTemplate;
  engine::Vec2 _itemsContainerSpacing = {40, 40};
  engine::Ref<engine::RectTransform> _itemsContainerViewsRoot;
  engine::Ref<engine::RectTransform> _visualGridView;  // as large as all grids together
  engine::Ref<BaseView> _inspectView;
  engine::Ref<ui::InteractionProgressController> _interactionProgressController;

  engine::Scope* _resolverContainer = nullptr;
  std::optional<GrowOnlyBehaviourPool> _itemsContainerViewsPool;
  std::vector<ContainerData> _itemsContainerViews;
};

}  // namespace ui
