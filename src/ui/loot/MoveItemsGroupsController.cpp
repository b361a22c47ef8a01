/*
 * Sorts the source items into groups beside the stash and moves them there singly or by the group.
 * InitializeFrom has to come before BeforeOpen, which already measures the room in the
 * destination, and both come before the opening. _itemToParent records what still waits and where
 * it lay. DropItem and TakeAll don't edit that record or the groups; OnContainerChanged does so
 * when a container reports a change, and then refreshes the states.
 */
#include "ui/loot/MoveItemsGroupsController.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsManager.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/processing/ErrorInfo.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/views/containers/LooseItems.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"

namespace ui {

using core::UniqueId;
using items::Item;

void MoveItemsGroupsController::Describe(engine::TypeBuilder<MoveItemsGroupsController>& t) {
  using C = MoveItemsGroupsController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_inventoryWidget", &C::_inventoryWidget);
  t.Field("_sourceItemsContainerRoot", &C::_sourceItemsContainerRoot);
  t.Field("_groupsPool", &C::_groupsPool);
  t.Field("_itemSelectionController", &C::_itemSelectionController);
  t.Field("_closeButton", &C::_closeButton);
  t.Field("_visualContainerWidth", &C::_visualContainerWidth);
  t.Field("_containerViewScrollRect", &C::_containerViewScrollRect);
  t.Field("_autoScrollPadding", &C::_autoScrollPadding);
  t.Field("_autoScrollDelayBySeconds", &C::_autoScrollDelayBySeconds);
  t.Field("_claimedAllItemsMessage", &C::_claimedAllItemsMessage);
  t.Field("_itemsGroupsSettings", &C::_itemsGroupsSettings);
}

void MoveItemsGroupsController::ItemsGroupsSettings::Describe(engine::TypeBuilder<ItemsGroupsSettings>& t) {
  t.Field("GroupNameText", &ItemsGroupsSettings::GroupNameText);
  t.Field("TransferButtonNameText", &ItemsGroupsSettings::TransferButtonNameText);
  t.Field("TransferButtonElementId", &ItemsGroupsSettings::TransferButtonElementId);
  t.Field("DisplayTransferButton", &ItemsGroupsSettings::DisplayTransferButton);
  t.Field("ItemsFilter", &ItemsGroupsSettings::ItemsFilter);
}

void MoveItemsGroupsController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemsManager, _itemsOperationProcessor, _photoStudioManager, _draggableItemController,
            _itemsInteractionManager, _itemActionListController, _alertNotificationManager, _questGuidelineManager,
            _uiManager);
  _groupsPool.SetContainer(scope);
}

void MoveItemsGroupsController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] {
    // The wish to leave is only noted here. If whole groups are still moving, the last of those
    // moves carries it out.
    _isReturning = true;
    ReturnOnceMoved();
  });
}

void MoveItemsGroupsController::InitializeFrom(Destination destination) {
  // Destination holds a reference and so can't be assigned; emplace builds a new one in place of
  // the old.
  _destination.emplace(std::move(destination));
  // A tap on an item in the stash selects that item. A tap on a free cell or a page moves the selected item there.
  _itemSelectionController->InitializeFrom(
      [this](const UniqueId& itemId) { return _itemsManager->Find(itemId); }, nullptr,
      {.EnableClickInteraction = true,
       .AdditionalOnDropHandler = [](const Item&, const Item&, const auto&) { return false; }});
}

void MoveItemsGroupsController::Shutdown() {
  // A TakeAll that is still waiting can resume after this, which is why it tests _destination
  // again.
  SetVisible(false);
  _destination.reset();
  _itemToParent = {};
}

// --- The groups

static UniqueId PlaceOf(const Item& item) {
  // The place is the container, not the cell, so an item that is shifted within its container
  // doesn't count as moved.
  return item.Parent() ? item.Parent()->Id() : UniqueId::Empty;
}

void MoveItemsGroupsController::BeforeOpen(std::span<Item* const> sourceItems) {
  _itemToParent = {};
  // Entries from an earlier opening stay, and their views are used again. The vector needs its
  // full size before ViewOf derives an index from an entry's address.
  _itemGroupsData.resize(_itemsGroupsSettings.size());
  for (size_t i = 0; i < _itemsGroupsSettings.size(); ++i) {
    const ItemsGroupsSettings& settings = _itemsGroupsSettings[i];
    ItemsGroupData& group = _itemGroupsData[i];
    // The first group that accepts an item gets it. If an item passes the filters of groups 0 and
    // 1, group 0 records it in _itemToParent, and group 1 then skips it.
    std::vector<Item*> items;
    // What lies in a rig inside the backpack belongs to the first group only.
    std::ranges::copy_if(sourceItems, std::back_inserter(items), [&](const Item* item) {
      return !_itemToParent.Find(item->Id()) && items::IsNullOrCompatible(settings.ItemsFilter, *item);
    });
    group.ItemIds.clear();
    for (const Item* item : items) {
      group.ItemIds.push_back(item->Id());
      _itemToParent[item->Id()] = PlaceOf(*item);
    }
    // An empty group gets a view too, though a hidden one, because UpdateStates and FindItemView
    // use the view of every group.
    MoveItemsGroupView& view = ViewOf(settings, group);
    view.SetVisible(!items.empty());
    if (items.empty()) continue;
    ShowLooseItems({view.ContainerView(), view.ContainerViewElement(), _visualContainerWidth}, items,
                   *_draggableItemController, *_itemSelectionController, *_photoStudioManager);
  }
  UpdateStates();
  engine::ScrollView& scroll = *_containerViewScrollRect;
  // Stops any remaining motion first, so that it can't shift the position set next.
  scroll.StopMovement();
  scroll.SetNormalizedPosition({0, 1});
}

MoveItemsGroupView& MoveItemsGroupsController::ViewOf(const ItemsGroupsSettings& settings, ItemsGroupData& group) {
  // Each group creates its view once. This also keeps the click handler below from being added
  // again at every opening.
  if (group.View) return *group.View;
  auto& view = _groupsPool.Instantiate<MoveItemsGroupView>(*_sourceItemsContainerRoot);
  group.View = &view;
  view.ContainerNameLabel().SetString(settings.GroupNameText);
  if (!settings.DisplayTransferButton) return view;
  // The distance from the start of the vector is the index: the third entry gives 2. The handler
  // keeps this number instead of a reference to the entry, so it doesn't depend on the entry's
  // address.
  const auto groupIndex = static_cast<size_t>(&group - _itemGroupsData.data());
  view.TransferButtonElement().SetUiElementId(settings.TransferButtonElementId);
  view.TransferButtonView().SetVisible(true);
  view.TransferButton().SetName(settings.TransferButtonNameText);
  view.TransferButton().OnClick().Add(this, [this, groupIndex] { TakeAll(groupIndex); });
  return view;
}

std::vector<Item*> MoveItemsGroupsController::Find(std::span<const UniqueId> itemIds) const {
  std::vector<Item*> items;
  // Ids that the manager doesn't find are left out, so the result can be shorter than the input.
  for (const UniqueId& itemId : itemIds)
    if (Item* item = _itemsManager->Find(itemId)) items.push_back(item);
  return items;
}

std::vector<Item*> MoveItemsGroupsController::SourceItems() const {
  std::vector<UniqueId> itemIds;
  for (const auto& [itemId, parentId] : _itemToParent) itemIds.push_back(itemId);
  return Find(itemIds);
}

void MoveItemsGroupsController::UpdateStates() {
  using State = MoveItemsGroupView::State;
  for (ItemsGroupData& group : _itemGroupsData) {
    std::vector<UniqueId> fittingItemIds;
    const std::vector<Item*> items = Find(group.ItemIds);
    // The returned flag decides whether TakeAll may start, while the list of fitting ids decides
    // the look. If one of three items fits, the group shows Normal although CanTakeItems is false.
    group.CanTakeItems = items::ItemsContainerUtils::HasRoomFor(_destination->Container, items, fittingItemIds);
    group.View->SetState(items.empty()            ? State::NoItems
                         : fittingItemIds.empty() ? State::CantTakeItems
                                                  : State::Normal);
  }
}

void MoveItemsGroupsController::OnContainerChanged(const UniqueId& containerItemId) {
  // A change matters if it happens in the shown stash, where it alters the free room, or in a
  // container that waiting items came from.
  bool isConcerned = _stash->IsCurrentContainerOrPage(containerItemId);
  for (const auto& [itemId, parentId] : _itemToParent) isConcerned |= parentId == containerItemId;
  if (!isConcerned) return;
  // Collected first, because the map must not lose entries while the loop runs over it.
  std::vector<UniqueId> movedItemIds;
  for (const auto& [itemId, parentId] : _itemToParent) {
    const Item* item = _itemsManager->Find(itemId);
    // An item has left if it no longer exists, for example after joining another stack, or if its
    // container differs from the recorded one.
    if (!item || PlaceOf(*item) != parentId) movedItemIds.push_back(itemId);
  }
  for (const UniqueId& itemId : movedItemIds) {
    _itemToParent.Erase(itemId);
    for (ItemsGroupData& group : _itemGroupsData) {
      if (std::erase(group.ItemIds, itemId) == 0) continue;
      ItemsContainerView& grid = group.View->ContainerView();
      // Only the view of the moved item is taken out; the grid isn't laid out anew.
      if (ItemView* itemView = grid.FindItemView(itemId)) grid.RemoveItemView(*itemView);
    }
  }
  // Needed even if no item has left, since the change may have altered the room in the stash.
  UpdateStates();
}

// --- Opening and closing

void MoveItemsGroupsController::OnAfterOpen() {
  auto* page = _inventoryWidget.TryGetComponent<PageItemsContainerController>();
  // Without a page or a destination _stash stays null, and OnBeforeClose then has nothing to undo.
  if (!page || !_destination) return;
  // Set before the handlers are passed on, as DropItem and OnContainerChanged use it without a
  // test.
  _stash = page;
  _freeCells.SetStash(page);
  const auto dropItem = [this](items::IItemsContainer& container, const UniqueId& itemId, items::Cell cell, bool rotate,
                               const std::function<void()>& defaultHandler) {
    return DropItem(container, itemId, cell, rotate, defaultHandler);
  };
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(
      selection,
      {.InfoOnlyAvailableCheck = [](const Item&) { return true; },
       .ShowContainerViewCheck = [](const Item&) { return false; },
       .CanShowInformationCheck = [this](const Item&) { return _questGuidelineManager->CanShowItemInformationView(); },
       .AdditionalOnDropHandler = dropItem});
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);

  // Dims all items in the stash but those that were moved here since the player opened the screen.
  const auto dimOthers = [waitedAtFirst = _itemToParent](ItemView& itemView) {
    // waitedAtFirst is a copy made at the opening. The live map drops an item once it has moved,
    // so using it would dim the item on its arrival.
    itemView.SetDimOverlay(!waitedAtFirst.Has(itemView.ItemId()));
  };
  page->InitializeFrom(_destination->Container, selection,
                       {.Grid = {.AdditionalOnDropHandler = dropItem,
                                 .ItemViewModifier = dimOthers,
                                 .OverrideHighlightingDataProvider = &_freeCells}});
  page->SetPageChangeCallback([this] { OnPageChanged(); });
  page->SetVisible(true);
  // The subscriptions use this object as their key, by which OnBeforeClose ends them.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs.ContainerItemId); }, this);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void MoveItemsGroupsController::OnBeforeClose() {
  PageItemsContainerController* page = _stash.Get();
  if (!page) return;
  // The events have to end before _stash becomes null, because their handler uses it.
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  page->SetVisible(false);
  page->Shutdown();
  _stash = nullptr;
  // FreeCells was given the page separately, so it has to let go of it too.
  _freeCells.SetStash(nullptr);
  _itemSelectionController->ResetSelection();
  _itemActionListController->SetVisible(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

void MoveItemsGroupsController::UpdateGuidelines() {
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _questGuidelineManager->UpdateUiElementsGuidelines(*this, false);
}

void MoveItemsGroupsController::OnPageChanged() {
  UpdateStates();
  // Considers the waiting items of all groups, not of a single one.
  _freeCells.ScrollToFirstFor(SourceItems(), _autoScrollPadding, _autoScrollDelayBySeconds);
}

// --- Moving items

ItemView* MoveItemsGroupsController::FindItemView(const UniqueId& itemId) const {
  // Looks among the waiting items first, then in the stash. The result is null if neither shows
  // the item.
  for (const ItemsGroupData& group : _itemGroupsData)
    if (ItemView* itemView = group.View->ContainerView().FindItemView(itemId)) return itemView;
  return _stash->FindItemView(itemId);
}

bool MoveItemsGroupsController::DropItem(const items::IItemsContainer& container, const UniqueId& itemId,
                                         items::Cell cell, bool rotate, const std::function<void()>& defaultHandler) {
  const ItemView* itemView = FindItemView(itemId);
  // An item without a view skips the check of the guideline.
  if (itemView && !_questGuidelineManager->IsCorrectGuidelineUiElementInteraction(&itemView->Object(), true))
    return false;
  const Item* itemAtCell = container.GetItemAt(cell);
  // The item itself doesn't block its target. A two-cell item shifted by one cell may find itself
  // at the new cell, and that counts as free.
  const bool isOccupied = itemAtCell && itemAtCell->Id() != itemId;
  // Refuses a drop onto another item as well as one into a container that isn't shown at the
  // moment.
  if (isOccupied || !_stash->IsCurrentContainerOrPage(container.OwnerId())) {
    _uiManager->ShowMessageBox(items::ErrorCodes::NotPerformOnCurrentScreen, true);
    return false;
  }
  // An item that is already in the stash is only rearranged, which the default handler does.
  if (_destination->Container.FindItem(itemId, true)) {
    defaultHandler();
    return true;
  }
  // What is neither in the stash nor waiting in a group can't be moved from here.
  if (!_itemToParent.Has(itemId)) return false;
  items::ErrorInfo errorInfo;
  return _itemsInteractionManager->Interact(
      std::make_shared<items::AddItemOperation>(itemId, container.OwnerId(), cell, rotate), errorInfo,
      ShowFailedResult(*_uiManager), ShowError(*_uiManager));
}

void MoveItemsGroupsController::ReturnOnceMoved() {
  // The order of the tests matters. If the player closes during two moves, the first to end finds
  // one still running and leaves the flag set; the second finds none, clears the flag and returns.
  // Clearing it makes the return happen once.
  if (_runningMoves > 0 || !std::exchange(_isReturning, false) || !_destination) return;
  _destination->ReturnToPreviousView();
}

engine::Task<> MoveItemsGroupsController::TakeAll(size_t groupIndex) {
  const ItemsGroupData& group = _itemGroupsData[groupIndex];
  if (group.ItemIds.empty()) {
    _uiManager->ShowMessageBox(_claimedAllItemsMessage, {});
    co_return;
  }
  // The flag comes from the last UpdateStates; the room isn't measured again for this test.
  if (!group.CanTakeItems) {
    _uiManager->ShowMessageBox(items::ErrorCodes::NotEnoughSpaceInStorage, true);
    co_return;
  }
  std::vector<UniqueId> fittingItemIds;
  // Measures the room for the items of all groups, and does so before the move is started. If this
  // group fits but all groups together don't, the group still moves and the player is told that
  // not everything was taken.
  const bool hasRoomForAll =
      items::ItemsContainerUtils::HasRoomFor(_destination->Container, SourceItems(), fittingItemIds);
  _itemSelectionController->ResetSelection();
  // A copy, because OnContainerChanged removes ids from the group while the move is under way.
  const std::vector<UniqueId> itemIds = group.ItemIds;
  auto move = ExecuteBesideOthers(*_uiManager, *_itemsOperationProcessor, _destination->OnMoveAllItems(itemIds),
                                  group.View->TransferButton());
  if (!hasRoomForAll) _destination->ShowMessageTookNotEverything();
  // Counted before the wait, so that a click on the close button meanwhile doesn't leave the
  // screen early.
  ++_runningMoves;
  co_await move;
  --_runningMoves;
  // Other stacks stay apart: new things would count as used among used ones.
  for (const UniqueId& itemId : itemIds) {
    // During the wait the destination may have been dropped, or the item may have left the stash;
    // both cases are skipped.
    const Item* item = _destination ? _destination->Container.FindItem(itemId, true) : nullptr;
    const auto join = item ? items::StackItemsOperation::JoinMoney(*item, _destination->Container) : nullptr;
    if (join) _itemsOperationProcessor->Execute(join);
  }
  // Comes after the joining, which still needs the destination. It returns only if the player has
  // asked to leave and no other group is moving.
  ReturnOnceMoved();
}

}  // namespace ui
