/*
 * Shows a container as one grid, or as several if it is split into parts, within a common area.
 * Initialize gives each part a pooled grid view, places the views and sizes the area; later calls
 * find the part by a cell, an item or a view. Two kinds of cells are in use: global ones count
 * from the whole container, local ones from the Position of a part, and adding or subtracting that
 * Position converts them. The parts hold plain pointers to the container's grids, so the container
 * has to outlive their use here.
 */
#include "ui/items/views/containers/SplittedItemsContainerView.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "items/containers/SplittedItemsContainer.h"
#include "ui/controllers/progress/InteractionProgressController.h"

namespace ui {

namespace {

// Returns the number of rows down to the lowest item.
int32_t UsedHeight(const items::IItemsContainer& container) {
  int32_t height = 0;
  // An item in row 2 that is 3 cells high after rotation ends at 5, so the result is at least 5.
  // An empty container gives 0.
  for (const items::Item& item : container.GetItems(false))
    height = std::max(height, container.GetItemPosition(item).J + item.SizeWithRotation().Height);
  return height;
}

}  // namespace

void SplittedItemsContainerView::Describe(engine::TypeBuilder<SplittedItemsContainerView>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_itemsContainerViewTemplate", &SplittedItemsContainerView::_itemsContainerViewTemplate);
  t.Field("_itemsContainerSpacing", &SplittedItemsContainerView::_itemsContainerSpacing);
  t.Field("_itemsContainerViewsRoot", &SplittedItemsContainerView::_itemsContainerViewsRoot);
  t.Field("_visualGridView", &SplittedItemsContainerView::_visualGridView);
  t.Field("_inspectView", &SplittedItemsContainerView::_inspectView);
  t.Field("_interactionProgressController", &SplittedItemsContainerView::_interactionProgressController);
  t.Method("Inspect", &SplittedItemsContainerView::Inspect);
}

void SplittedItemsContainerView::InjectFrom(engine::Scope& scope) {
  _resolverContainer = &scope;
}

void SplittedItemsContainerView::OverrideItemsContainerViewTemplate(
    const engine::AssetRef<engine::Template>& itemsContainerView) {
  // An empty reference keeps the present template. The pool is created with the template just
  // once, at the first grid view, so an override belongs before the first Initialize.
  if (itemsContainerView) _itemsContainerViewTemplate = itemsContainerView;
}

void SplittedItemsContainerView::OnEnable() {
  // Initialize skips the rebuild when the size stays the same, so enabling the view does its own.
  RebuildLayout();
}

// --- The grids

void SplittedItemsContainerView::Initialize(items::IItemsContainer& container, bool clampContainerGridByItemHeight) {
  // Asks the whole container, not one part, so an item that moved to another part still passes the
  // check in either grid.
  const auto checker = [&container](const core::UniqueId& itemId) { return container.ContainsItem(itemId); };
  SetParts(container);

  engine::Vec2 size;
  for (const ContainerData& part : _itemsContainerViews) {
    int32_t height = part.Container->Height();
    // Only grids of the type ItemsContainer are cut. One with 10 rows whose items end at row 4
    // shows 4 rows, and an empty one shows none.
    if (clampContainerGridByItemHeight && dynamic_cast<const items::ItemsContainer*>(part.Container))
      height = std::min(height, UsedHeight(*part.Container));
    part.View->Initialize(part.Container->Width(), height, checker);
    part.View->SetOutlineBorderVisible(_itemsContainerViews.size() > 1);
    part.View->SetVisible(true);
    // The grids get the handler and the provider that are set at this moment, so both have to be
    // assigned before Initialize.
    part.View->EventHandler = EventHandler;
    part.View->HighlightingDataProvider = HighlightingDataProvider;
    // Comes after the grid's Initialize, because the corner depends on the grid's visual size. The
    // largest corner coordinates of all parts give the size of the common area.
    const engine::Vec2 corner = PlaceView(part);
    size = {std::max(size.x, corner.x), std::max(size.y, corner.y)};
  }
  if (_visualGridView->Size() == size) return;
  _visualGridView->SetSize(size);
  RebuildLayout();
}

// Gives each part of the container a grid view. Reuses the views of the former parts, in their order.
void SplittedItemsContainerView::SetParts(const items::IItemsContainer& container) {
  std::vector<ContainerData> parts;
  if (const auto* splitted = dynamic_cast<const items::SplittedItemsContainer*>(&container)) {
    for (const auto& part : splitted->Containers())
      parts.push_back({nullptr, part.Grid.get(), part.Position, part.HorizontalCellPadding});
  } else {
    parts.push_back({nullptr, &container, {}, 0});
  }
  // With three former views and two new parts, the first two views stay and the third is removed;
  // with four parts, a fourth view is added. The former list is needed for both loops, so it is
  // replaced last.
  for (size_t i = 0; i < parts.size(); ++i)
    parts[i].View = i < _itemsContainerViews.size() ? _itemsContainerViews[i].View : &AddView();
  for (size_t i = _itemsContainerViews.size(); i > parts.size(); --i) RemoveView(*_itemsContainerViews[i - 1].View);
  _itemsContainerViews = std::move(parts);
}

ItemsContainerView& SplittedItemsContainerView::AddView() {
  if (!_itemsContainerViewsPool) {
    _itemsContainerViewsPool.emplace(_itemsContainerViewTemplate);
    if (_resolverContainer) _itemsContainerViewsPool->SetContainer(*_resolverContainer);
  }
  return _itemsContainerViewsPool->Instantiate<ItemsContainerView>(_itemsContainerViewsRoot->Object());
}

void SplittedItemsContainerView::RemoveView(ItemsContainerView& view) {
  view.ClearItemViews();
  // The view goes back to the pool and may serve another part later, so it must not keep the
  // former handler and provider.
  view.EventHandler = nullptr;
  view.HighlightingDataProvider = nullptr;
  _itemsContainerViewsPool->Destroy(view.Object());
}

// Returns the lower right corner of the placed grid, border included, with y growing downwards.
// With cells of 64, a spacing of 2 and a border of 3, a part in column 3 with a padding of 1
// starts at x = 4 * 66 + 3 = 267.
engine::Vec2 SplittedItemsContainerView::PlaceView(const ContainerData& part) const {
  const engine::Vec2 step = GridTemplate().GetCellRectTransform().Size() + _itemsContainerSpacing;
  const engine::Vec2 border = _itemsContainerViews.size() > 1 ? part.View->GetOutlineBorderSize() : engine::Vec2();
  const engine::Vec2 place = {static_cast<float>(part.Position.I) + part.HorizontalCellPadding,
                              static_cast<float>(part.Position.J)};
  const engine::Vec2 corner = place * step + border;
  // Rows count downwards while the anchored position grows upwards, hence the minus.
  engine::RectTransform::Of(part.View->Object())->SetAnchoredPosition({corner.x, -corner.y});
  return corner + part.View->VisualGridSize() + border;
}

void SplittedItemsContainerView::RebuildLayout() {
  // Within a scroll view the whole content is laid out again, since the new size affects what
  // surrounds the grids. Without a scroll view or its content, the grid area is enough.
  const auto* scrollView = Object().FindAbove<engine::ScrollView>();
  engine::RectTransform& root = scrollView && scrollView->Content() ? *scrollView->Content() : *_visualGridView;
  engine::RebuildNow(root);
  engine::MarkLayout(root.Object());
}

const ItemsContainerView& SplittedItemsContainerView::GridTemplate() const {
  // Reads the grid in the template itself, so the cell size is known before any view exists. The
  // template has to contain an ItemsContainerView.
  return *_itemsContainerViewTemplate->Root().FindBelow<ItemsContainerView>();
}

// Compares addresses. The result points into the list of parts and is valid until the next
// SetParts.
const SplittedItemsContainerView::ContainerData* SplittedItemsContainerView::FindPart(
    const ItemsContainerView& view) const {
  const auto found = std::ranges::find(_itemsContainerViews, &view, &ContainerData::View);
  return found == _itemsContainerViews.end() ? nullptr : &*found;
}

const SplittedItemsContainerView::ContainerData* SplittedItemsContainerView::FindPartAt(items::Cell position) const {
  const auto found = std::ranges::find_if(_itemsContainerViews, [&](const ContainerData& part) {
    // For a part of width 3 at column 4, column 6 is local 2 and inside, while column 7 is local 3
    // and outside. The bounds are those of the container, even if Initialize cut the rows of the
    // view. A cell in a gap between parts belongs to none.
    const items::Cell local = position - part.Position;
    return local.I >= 0 && local.I < part.Container->Width() && local.J >= 0 && local.J < part.Container->Height();
  });
  return found == _itemsContainerViews.end() ? nullptr : &*found;
}

// --- Item views

ItemView* SplittedItemsContainerView::AddItemView(items::Cell position) {
  const ContainerData* part = FindPartAt(position);
  return part ? &part->View->AddItemView() : nullptr;
}

// A tile belongs to one grid, so a move to another part removes it there and adds a new one in the
// target. Callers have to go on with the returned view, as the one passed in may be gone. A new
// view isn't set up with the item yet.
ItemView* SplittedItemsContainerView::UpdateItemView(ItemView& itemView, items::Cell position) {
  const core::UniqueId itemId = itemView.ItemId();  // a copy: a removed item view forgets its item
  const ContainerData* target = FindPartAt(position);
  for (const ContainerData& part : _itemsContainerViews) {
    ItemView* former = &part == target ? nullptr : part.View->FindItemView(itemId);
    if (former) part.View->RemoveItemView(*former);
  }
  // Outside all parts the item has no tile left at this point.
  if (!target) return nullptr;
  ItemView* present = target->View->FindItemView(itemId);
  return present ? present : &target->View->AddItemView();
}

void SplittedItemsContainerView::UpdateItemView(items::Item& item) {
  if (ItemView* itemView = FindItemView(item.Id())) itemView->InitializeFrom(&item, true, true);
}

ItemView* SplittedItemsContainerView::FindItemView(const core::UniqueId& itemId) const {
  for (const ContainerData& part : _itemsContainerViews)
    if (ItemView* itemView = part.View->FindItemView(itemId)) return itemView;
  return nullptr;
}

void SplittedItemsContainerView::SetItemViewPosition(ItemView& itemView, items::Cell position) {
  // The part is found by the item's id, so the view has to be initialized with its item first;
  // otherwise nothing moves. For a part at column 4, global column 6 becomes local column 2.
  for (const ContainerData& part : _itemsContainerViews)
    if (part.View->FindItemView(itemView.ItemId()))
      return part.View->SetItemViewPosition(itemView, position - part.Position);
}

void SplittedItemsContainerView::ClearItemViewsWithIgnored(const ItemsContainerView::ItemContainsChecker& checker) {
  for (const ContainerData& part : _itemsContainerViews) part.View->ClearItemViewsWithIgnored(checker);
}

// --- Positions

items::Cell SplittedItemsContainerView::ConvertToCellPosition(const engine::PointerEvent& e, items::Cell& local) const {
  // The local cell is valid only if the result isn't None; after a miss it holds the try of the
  // last part.
  for (const ContainerData& part : _itemsContainerViews) {
    local = part.View->ConvertToCellPosition(e);
    if (part.View->ContainsPosition(local)) return local + part.Position;
  }
  return items::Cell::None;
}

ItemsContainerView* SplittedItemsContainerView::TryGetItemsContainer(const engine::PointerEvent& e) const {
  for (const ContainerData& part : _itemsContainerViews)
    if (part.View->ContainsPosition(part.View->ConvertToCellPosition(e))) return part.View;
  return nullptr;
}

const items::IItemsContainer* SplittedItemsContainerView::GetItemsContainerByView(
    const ItemsContainerView& view) const {
  const ContainerData* part = FindPart(view);
  return part ? part->Container : nullptr;
}

items::Cell SplittedItemsContainerView::TransformLocalToGlobal(items::Cell local,
                                                               const ItemsContainerView& view) const {
  const ContainerData* part = FindPart(view);
  // None tells that the view isn't one of the present grids.
  return part ? local + part->Position : items::Cell::None;
}

items::Cell SplittedItemsContainerView::TransformGlobalToLocal(items::Cell position,
                                                               const ItemsContainerView& view) const {
  const ContainerData* part = FindPart(view);
  return part ? position - part->Position : items::Cell::None;
}

engine::RectTransform* SplittedItemsContainerView::FindCellView(items::Cell local) const {
  for (const ContainerData& part : _itemsContainerViews)
    if (part.View->ContainsPosition(local)) return part.View->GetCellRectTransform(local);
  return nullptr;
}

engine::Vec2 SplittedItemsContainerView::VisualGridSize() const {
  return _visualGridView->Size();
}
engine::Vec2 SplittedItemsContainerView::CalculateGridSizeFor(int32_t width, int32_t height) const {
  return GridTemplate().CalculateGridSizeFor(width, height);
}

// --- Inspection, highlighting and locked cells

void SplittedItemsContainerView::SetInspectViewVisible(bool visible) {
  _inspectView->SetVisible(visible);
  // The progress is hidden in both cases; it appears only when Inspect starts.
  if (_interactionProgressController) _interactionProgressController->SetVisible(false);
  for (const ContainerData& part : _itemsContainerViews) part.View->SetVisible(!visible);
}

void SplittedItemsContainerView::DisableHighlighting() {
  for (const ContainerData& part : _itemsContainerViews) part.View->DisableHighlighting();
}

void SplittedItemsContainerView::SetLockedStateForEmptyCells() {
  // The cell is already local to the part, and so is the part's own container, so no conversion is
  // needed.
  for (const ContainerData& part : _itemsContainerViews)
    part.View->SetLockedStateForCells([&part](items::Cell local) { return !part.Container->GetItemAt(local); });
}

void SplittedItemsContainerView::ResetLockedStateForCells() {
  // An empty predicate replaces the one from SetLockedStateForEmptyCells.
  for (const ContainerData& part : _itemsContainerViews) part.View->SetLockedStateForCells({});
}

ui::InteractionProgressController* SplittedItemsContainerView::InteractionProgressController() const {
  return _interactionProgressController.Get();
}

void SplittedItemsContainerView::Inspect() {
  // Without a handler nobody would carry out the inspection, so the progress isn't shown either.
  // Otherwise it is made visible first, and the handler can reach it through
  // InteractionProgressController.
  if (!EventHandler) return;
  if (_interactionProgressController) _interactionProgressController->SetVisible(true);
  EventHandler->OnInspect(*this);
}

}  // namespace ui
