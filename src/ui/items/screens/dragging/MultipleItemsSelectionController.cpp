/*
 * Lays the offered items out in a grid and counts the selected units against a list of
 * requirements. Setting up fills the grid, then a preselection or the player's taps change the
 * selection, and confirming hands the selected ids to the caller's callback. The ids and the count
 * in each requirement describe the same selection, so they change together in Select and Deselect.
 * The preselection, the marks for worn items and the confirm callback have to be in place before
 * Open, which may confirm without showing the window.
 */
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/ScrollView.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerSizeCalculator.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ErrorInfo.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/items/views/containers/ItemsContainerView.h"
#include "ui/screens/UiManager.h"

namespace ui {
static const engine::Logger kLog = engine::Logger::Get("MultipleItemsSelectionController");

void Describe(engine::TypeBuilder<MultipleItemsSelectionController::ConfirmState>& t) {
  using ConfirmState = MultipleItemsSelectionController::ConfirmState;
  t.Value("Enabled", ConfirmState::Enabled).Value("Locked", ConfirmState::Locked);
}

void MultipleItemsSelectionController::Describe(engine::TypeBuilder<MultipleItemsSelectionController>& t) {
  using Self = MultipleItemsSelectionController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_maxSize", &Self::_maxSize);
  t.Field("_maxViewSize", &Self::_maxViewSize);
  t.Field("_selectContainerWithItemsError", &Self::_selectContainerWithItemsError);
  t.Field("_wornItemName", &Self::_wornItemName);
  t.Field("_listViewLayoutElement", &Self::_listViewLayoutElement);
  t.Field("_containerView", &Self::_containerView);
  t.Field("_containerScrollRect", &Self::_containerScrollRect);
  t.Field("_cancelButton", &Self::_cancelButton);
  t.Field("_confirmButton", &Self::_confirmButton);
  t.Field("_uiStyleConfig", &Self::_uiStyleConfig);
}

// The listeners look up the callbacks at the moment of the click, so these can be set or replaced
// long after the buttons were created.
void MultipleItemsSelectionController::OnCreate() {
  _cancelButton->OnClick().Add(this, [this] {
    if (_onCancelClick) _onCancelClick();
  });
  _confirmButton->OnClick().Add(this, [this] {
    // With an async callback set, the button runs ConfirmAsync through its own handler. This
    // listener then has to do nothing, or one tap would confirm twice.
    if (!_onConfirmClickAsync && CheckSelection() && _onConfirmClick) _onConfirmClick(_selectedItems);
  });
}

void MultipleItemsSelectionController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_photoStudioManager, _uiManager);
}

// --- Offered items

void MultipleItemsSelectionController::InitializeFrom(Items items, int32_t requiredItemsCount,
                                                      Selection allowedSelection, std::function<void()> onCancelClick,
                                                      ValidateOnSelectItemDelegate validateOnSelectItem) {
  if (requiredItemsCount < 1) return;
  // A plain count becomes a single requirement with the empty id, which FindRequirement matches
  // with every item. A count of 3 is thus met by three single items or by one stack of 3, whatever
  // their templates.
  const core::CountedUniqueId anyItems[] = {{.Value = core::UniqueId::Empty, .Count = requiredItemsCount}};
  InitializeFrom(std::move(items), anyItems, allowedSelection, std::move(onCancelClick),
                 std::move(validateOnSelectItem));
}

void MultipleItemsSelectionController::InitializeFrom(Items items,
                                                      std::span<const core::CountedUniqueId> requiredItemsCount,
                                                      Selection allowedSelection, std::function<void()> onCancelClick,
                                                      ValidateOnSelectItemDelegate validateOnSelectItem) {
  _allowedSelection = allowedSelection;
  if (items.empty()) return kLog.Error("Items count is less than 1. There is no items to select");
  if (requiredItemsCount.empty()) return;
  _selectedItems.clear();
  _hasPreselection = false;
  _hasWornItems = false;
  _requirements.clear();
  for (const core::CountedUniqueId& required : requiredItemsCount) _requirements.push_back({.Items = required});
  _items = std::move(items);
  _onCancelClick = std::move(onCancelClick);
  _validateOnSelectItem = std::move(validateOnSelectItem);
  // ShowItems reads the items and calls the validation to dim cells, so both have to be stored
  // before it runs. The old selection has to be cleared too, as its ids belong to the previous
  // items.
  ShowItems();
  UpdateConfirmStyle();
}

// Shows the items in a grid that is about as wide as high.
void MultipleItemsSelectionController::ShowItems() {
  int32_t maxWidth = 1;
  int32_t totalWidth = 0;
  for (const items::ItemPtr& item : _items) {
    maxWidth = std::max(maxWidth, item->Size().Width);
    totalWidth += item->Size().Width;
  }
  const auto side = static_cast<int32_t>(std::ceil(std::sqrt(static_cast<double>(totalWidth))));
  // The side is the root of the summed widths, rounded down to a multiple of the widest item so
  // that such items fill a row without a gap. Ten items of width 2 give 20, a side of 5 and so 4
  // columns.
  const int32_t columns = std::clamp(side, 1, std::max(_maxSize.Width, 1)) / maxWidth * maxWidth;

  items::ItemsContainerSizeCalculator calculator;
  // The rounding gives 0 if the widest item is wider than the side. A single item of width 3 has a
  // side of 2, and 2 / 3 * 3 is 0; the maximum brings the grid back to 3 columns.
  calculator.InitializeFrom(std::max(columns, maxWidth));
  for (const items::ItemPtr& item : _items) calculator.AddItem(*item, false);
  const items::ItemSize gridSize = {calculator.Width(), calculator.FindMinimalContainerDimensions().Height};
  _containerView->Initialize(gridSize.Width, gridSize.Height, {});
  // The cells come from the calculator that also gave the grid its size, so every item has to be
  // added to it before the first cell is placed.
  for (const items::ItemPtr& item : _items) ShowItem(*item, calculator.FindItemCell(item->Id()));
  FitSize(gridSize);
}

void MultipleItemsSelectionController::ShowItem(const items::Item& item, items::Cell position) {
  ItemsContainerView& grid = *_containerView;
  ItemView& itemView = grid.AddItemView();
  itemView.InitializeFrom(&item, false, false);
  itemView.SetSize(item.Size().Width, item.Size().Height);
  itemView.SetRotated(false);
  itemView.SetSelected(false);
  itemView.ClickEventsHandler = this;
  grid.SetItemViewPosition(itemView, position);
  _photoStudioManager->SetItemIcon(&item, itemView, true);
  // Asks without showing the error, since this runs for each item while the grid is built. The
  // message is left to OnItemClick. A dimmed cell still receives taps.
  itemView.SetDimOverlay(_validateOnSelectItem && !_validateOnSelectItem(item, false));
  itemView.SetVisible(true);
}

// Has to run after InitializeFrom, which replaces the items and clears the flag, and before Open,
// which shows the window for worn items even if there is nothing to choose.
void MultipleItemsSelectionController::MarkWornItems(const items::Equipment& equipment) {
  for (const items::ItemPtr& item : _items) {
    if (!equipment.ContainsItem(item->Id())) continue;
    _hasWornItems = true;
    if (ItemView* itemView = _containerView->FindItemView(item->Id())) itemView->SetShortName(_wornItemName);
  }
}

void MultipleItemsSelectionController::FitSize(items::ItemSize gridSize) {
  // Only the height is cut. With the default limit of 7, a grid of 9 rows shows 7 and scrolls, and
  // one of 5 rows is shown whole.
  const bool scrolls = gridSize.Height > _maxViewSize.Height;
  const ItemsContainerView& grid = *_containerView;
  const engine::Vec2 size =
      scrolls ? grid.CalculateGridSizeFor(gridSize.Width, _maxViewSize.Height) : grid.VisualGridSize();
  _containerScrollRect->SetScrolls(engine::Axis::Y, scrolls);
  _listViewLayoutElement->SetPreferred(engine::Axis::X, size.x);
  _listViewLayoutElement->SetPreferred(engine::Axis::Y, size.y);
  // The grid keeps its full size even when it scrolls, while the layout element and the window get
  // the visible size.
  engine::RectTransform::Of(grid.Object())->SetSize(grid.VisualGridSize());
  engine::RectTransform::Of(Object())->SetSize(size);
}

// --- Selected items

const items::Item* MultipleItemsSelectionController::FindItem(const core::UniqueId& itemId) const {
  const auto found = std::ranges::find(_items, itemId, &items::Item::Id);
  if (found != _items.end()) return found->get();
  kLog.Error("Can't find item with id {ItemId}", itemId);
  return nullptr;
}

MultipleItemsSelectionController::Requirement* MultipleItemsSelectionController::FindRequirement(
    const items::Item& item) {
  // An empty id in the first entry takes all items, so later entries are never reached. The
  // returned pointer leads into the vector and is valid only until the requirements are set up
  // again.
  if (!_requirements.empty() && _requirements.front().Items.Value.IsEmpty()) return &_requirements.front();
  const auto found =
      std::ranges::find_if(_requirements, [&](const Requirement& r) { return r.Items.Value == item.TemplateId(); });
  return found == _requirements.end() ? nullptr : &*found;
}

void MultipleItemsSelectionController::SetPreselectedItems(std::span<const core::UniqueId> preselectedItems) {
  // Starts from zero, so that the checks below count only the new preselection. An item is skipped
  // once its requirement is met, but the last one taken may exceed the count: with 5 required, two
  // stacks of 3 are both selected.
  DeselectAll();
  for (const core::UniqueId& itemId : preselectedItems) {
    const items::Item* item = FindItem(itemId);
    if (!item) continue;
    Requirement* requirement = FindRequirement(*item);
    if (!requirement)
      kLog.Error("Wrong preselected item {ItemId} {TemplateId}", itemId, item->TemplateId());
    else if (requirement->IsMet())
      kLog.Warn("Redundant items selection for {ItemId} {TemplateId}", itemId, item->TemplateId());
    else
      Select(*item, *requirement);
  }
  // Set last, and only if something was really selected. While it is true, MakeRoomFor drops the
  // whole selection instead of one item.
  _hasPreselection = !_selectedItems.empty();
  UpdateConfirmStyle();
}

void MultipleItemsSelectionController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool, bool&) {
  const items::Item* item = FindItem(itemView.ItemId());
  if (!item) return;
  Requirement* requirement = FindRequirement(*item);
  if (!requirement) return itemView.SetSelected(false);
  // A selected item can be taken out without validation. After that the selection counts as the
  // player's own, and a surplus tap replaces just one item.
  if (const auto selected = std::ranges::find(_selectedItems, item->Id()); selected != _selectedItems.end()) {
    Deselect(static_cast<size_t>(selected - _selectedItems.begin()));
    _hasPreselection = false;
  } else {
    // Validation comes before making room, so that a refused item doesn't cost the player one that
    // is already selected.
    if (_validateOnSelectItem && !_validateOnSelectItem(*item, true)) return;
    if (requirement->IsMet()) MakeRoomFor(*requirement);
    Select(*item, *requirement);
  }
  UpdateConfirmStyle();
}

// Removing one item is enough to reopen the requirement, because Select runs only while it is
// unmet: without its newest item, the count is below the required one again. With 2 required and A
// and B selected, a tap on C removes B and leaves A and C.
void MultipleItemsSelectionController::MakeRoomFor(const Requirement& requirement) {
  if (std::exchange(_hasPreselection, false)) return DeselectAll();
  for (size_t i = _selectedItems.size(); i-- > 0;) {
    const items::Item* item = FindItem(_selectedItems[i]);
    // Compares addresses, so items chosen for another requirement stay selected even if they were
    // chosen later.
    if (!item || FindRequirement(*item) != &requirement) continue;
    kLog.Info("Last selected index: {0}", i);
    return Deselect(i);
  }
}

// The requirement has to be unmet, or the number taken would be zero or less. The count grows by
// the whole stack, not by the part taken, so that Deselect can subtract the same quantity. With 5
// required and 3 selected, a stack of 4 shows 2 of 4 and raises the count to 7.
void MultipleItemsSelectionController::Select(const items::Item& item, Requirement& requirement) {
  const int32_t quantity = items::ItemUtils::GetQuantity(item);
  const int32_t taken = std::min(quantity, requirement.Items.Count - requirement.SelectedCount);
  requirement.SelectedCount += quantity;
  _selectedItems.push_back(item.Id());
  SetSelected(item.Id(), true);
  if (ItemView* itemView = _containerView->FindItemView(item.Id()); itemView && taken < quantity)
    itemView->SetQuantity(taken, quantity, false, false);  // both numbers are often wider than the cell
}

void MultipleItemsSelectionController::Deselect(size_t index) {
  // Copied, because erasing would leave a reference pointing at the next id or past the end.
  const core::UniqueId itemId = _selectedItems[index];
  _selectedItems.erase(_selectedItems.begin() + static_cast<std::ptrdiff_t>(index));
  SetSelected(itemId, false);
  const items::Item* item = FindItem(itemId);
  Requirement* requirement = item ? FindRequirement(*item) : nullptr;
  if (!requirement) return;
  const int32_t quantity = items::ItemUtils::GetQuantity(*item);
  requirement->SelectedCount -= quantity;
  // Restores the plain number on cells where Select may have shown a part. Single items never show
  // one, since at least 1 unit is taken from them.
  if (ItemView* itemView = _containerView->FindItemView(itemId); itemView && quantity > 1)
    itemView->SetQuantity(quantity, false);
}

void MultipleItemsSelectionController::DeselectAll() {
  while (!_selectedItems.empty()) Deselect(_selectedItems.size() - 1);
  for (Requirement& requirement : _requirements) requirement.SelectedCount = 0;  // stacks may have shrunk meanwhile
}

void MultipleItemsSelectionController::SetSelected(const core::UniqueId& itemId, bool selected) const {
  if (ItemView* itemView = _containerView->FindItemView(itemId)) itemView->SetSelected(selected);
}

// --- Confirming

bool MultipleItemsSelectionController::CanConfirm() const {
  // Nothing selected can't be confirmed, even if a partial selection is allowed. Otherwise a
  // partial selection passes with any item, and a full one needs each requirement met.
  if (_selectedItems.empty()) return false;
  return _allowedSelection == Selection::AllowPartial || std::ranges::all_of(_requirements, &Requirement::IsMet);
}

bool MultipleItemsSelectionController::CheckSelection() const {
  if (CanConfirm()) return true;
  _uiManager->ShowMessageBox(items::ErrorInfo(items::ErrorCodes::NotSelectedItems), true);
  return false;
}

// Select and Deselect don't call this, so a method that changes the selection has to call it once
// at the end.
void MultipleItemsSelectionController::UpdateConfirmStyle() const {
  _uiStyleConfig.SetValue(CanConfirm() ? ConfirmState::Enabled : ConfirmState::Locked);
}

void MultipleItemsSelectionController::SetAsyncOnConfirmClick(OnAsyncConfirmClickDelegate onConfirmClick) {
  _onConfirmClickAsync = std::move(onConfirmClick);
  std::function<engine::Task<>()> handler;
  // An empty callback passes an empty handler to the button, and the click listener from OnCreate
  // confirms again.
  if (_onConfirmClickAsync) handler = [this] { return ConfirmAsync(); };
  _confirmButton->SetAsyncOnClickHandler(std::move(handler));
}

engine::Task<> MultipleItemsSelectionController::ConfirmAsync() {
  if (!CheckSelection()) co_return;
  // The callback's signature takes the ids by value, so later taps don't change what this
  // confirmation was given.
  engine::Task<> confirmation = _onConfirmClickAsync(_selectedItems);
  co_await std::move(confirmation);
}

void MultipleItemsSelectionController::SetOperationInProgress(bool inProgress) const {
  _confirmButton->SetOperationInProgress(inProgress);
  _cancelButton->SetInteractable(!inProgress);
}

void MultipleItemsSelectionController::Open() {
  // There is a choice if an item is left unselected or the selection can't be confirmed. Two
  // stacks that are both selected and meet the requirement are confirmed directly, but if only one
  // of them is needed, the window opens. Past this check the selection is known to be confirmable,
  // so CheckSelection isn't needed.
  const bool isChoice = _selectedItems.size() != _items.size() || !CanConfirm();
  const bool isOneThing = _items.size() == 1 || std::ranges::all_of(_items, [](const items::ItemPtr& item) {
                            return item->HasComponent<items::StackableComponent>();
                          });
  if (isChoice || !isOneThing || _hasWornItems) return _uiManager->ShowModalWithFade(*this, {}, true);
  if (_onConfirmClickAsync)
    _onConfirmClickAsync(_selectedItems);
  else if (_onConfirmClick)
    _onConfirmClick(_selectedItems);
}

// --- Resources

void MultipleItemsSelectionController::InitializeFromResources(std::span<items::Item* const> items,
                                                               std::span<const items::ItemAsResource> requiredResources,
                                                               Selection selection, const ItemIds* preselectedItems) {
  std::vector<items::Item*> compatibleItems;
  items::ItemAsResourceUtils::FindCompatibleItems(items, requiredResources, compatibleItems);
  ItemIds itemsToConsume;
  if (preselectedItems)
    itemsToConsume = *preselectedItems;
  else
    items::ItemAsResourceUtils::FindItemsToConsume(compatibleItems, requiredResources, &itemsToConsume);

  Items choice;
  for (items::Item* item : compatibleItems) choice.push_back(item->shared_from_this());
  const auto isConsumable = [this](const items::Item& item, bool showError) {
    // Refuses a container that still holds items, unless it has slots: a box with 3 items inside
    // is refused, while an empty box passes, and so does an item with slots, whatever they hold.
    const bool isFilled = item.IsContainer() && !items::GetSlots(item) && item.Container()->ItemsCount() > 0;
    if (isFilled && showError) _uiManager->ShowMessageBox(_selectContainerWithItemsError, {});
    return !isFilled;
  };
  InitializeFrom(
      std::move(choice), items::ItemAsResourceUtils::ConvertToCountedUniqueIds(requiredResources), selection,
      [this] { SetVisible(false); }, isConsumable);
  // Has to follow InitializeFrom, which clears the selection and provides the items and
  // requirements that the ids are matched with.
  SetPreselectedItems(itemsToConsume);
}

void MultipleItemsSelectionController::PickResources(std::span<items::Item* const> items,
                                                     std::span<const items::ItemAsResource> requiredResources,
                                                     Selection selection, OnConfirmClickDelegate onConfirm,
                                                     const ItemIds* preselectedItems) {
  InitializeFromResources(items, requiredResources, selection, preselectedItems);
  // Set before Open, which may call it at once. The window is hidden first, so the caller's
  // callback runs with it already closed.
  SetOnConfirmClick([this, onConfirm = std::move(onConfirm)](const ItemIds& selectedItems) {
    SetVisible(false);
    onConfirm(selectedItems);
  });
  Open();
}

}  // namespace ui
