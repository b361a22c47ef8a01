// The part of ClaimLetterItemsController that takes items out of a letter: all at once, or dropped one by one.
#include <algorithm>

#include "battle/client/home/MailboxManager.h"
#include "engine/scope/Scope.h"
#include "items/mailbox/ItemsReward.h"
#include "items/operations/moving/StackItemsOperation.h"
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ErrorCodes;
using items::ErrorInfo;

// --- Taking all items

void ClaimLetterItemsController::TakeAll() {
  if (!_canTakeAllItems) return _uiManager->ShowMessageBox(ErrorInfo(ErrorCodes::NotEnoughSpaceInStorage), true);
  const items::ItemsReward* reward = GetReward();
  if (!reward || !reward->HasRewards()) return _uiManager->ShowMessageBox(_claimedAllItemsMessage, {});
  // The selection is dropped before the request starts, because the selected item may be one of
  // those that leave the letter.
  _itemSelectionController->ResetSelection();
  TakeAllItems();
}

engine::Task<> ClaimLetterItemsController::TakeAllItems() {
  const core::UniqueId letterId = _letterId;
  const auto operation = items::TakeItemsFromMailboxLetterOperationRequest::TakeAllItems(letterId);
  // The coroutine waits here for the answer, and TakeAll has returned by the time the lines below
  // run. They therefore read the members again instead of relying on what held before the wait.
  const auto answer =
      co_await ExecuteForScreen(*_uiManager, *_itemsOperationProcessor, operation, _takeAllItemsButton.Get());
  // A failed answer ends here, so the stash view and the prompt flag stay as they were.
  if (!answer.Success) co_return;
  ShowTaken(answer.Response.get());
  _showItemsInMailboxPrompt = false;
  // The reward is read again, because the one that TakeAll checked was from before the move.
  // Whatever it still holds now did not get into the stash.
  const items::ItemsReward* reward = GetReward();
  if (reward && reward->HasRewards()) _uiManager->ShowMessageBox(ErrorInfo(ErrorCodes::NotAllItemsTaken), true);
}

// --- Taking single items

items::Item* ClaimLetterItemsController::FindItem(const core::UniqueId& itemId) const {
  // The button doubles as a busy sign: while it can't be pressed, or while the panel is closed,
  // callers get null as if the item did not exist.
  if (!_takeAllItemsButton->IsInteractable() || !_inventoryItemsContainerController) return nullptr;
  if (items::Item* item = _inventory->FindItem(itemId, true)) return item;
  return _letterItems ? _letterItems->ItemsContainer().FindItem(itemId, true) : nullptr;
}

bool ClaimLetterItemsController::DropItem(items::IItemsContainer& container, const core::UniqueId& itemId,
                                          items::Cell cell, bool rotate, const std::function<void()>& defaultHandler) {
  if (_questGuidelineManager->HasAnyActiveFollowingGuideline(true)) return false;
  const items::Item* itemAtCell = container.GetItemAt(cell);
  // The item's own cell does not count as occupied, so an item can be shifted onto a part of its
  // old place. For example, an item on columns 3 and 4 may be dropped at column 4, where GetItemAt
  // returns the item itself.
  const bool isOccupied = itemAtCell && itemAtCell->Id() != itemId;
  if (isOccupied || !_inventoryItemsContainerController->IsCurrentContainerOrPage(container.OwnerId())) {
    _uiManager->ShowMessageBox(ErrorInfo(ErrorCodes::NotPerformOnCurrentScreen), true);
    return false;
  }
  // An item that is already in the stash is moved by the caller's handler. The result is true
  // whatever the handler achieves, so a caller that cares has to record the outcome inside the
  // handler, as DropItemOnItem does.
  if (_inventory->FindItem(itemId, true)) {
    defaultHandler();
    return true;
  }
  const items::Item* item = _letterItems ? _letterItems->ItemsContainer().GetItem(itemId) : nullptr;
  return item && TakeItem(container, *item, cell, rotate);
}

// Puts the item beside `target`, an item in the open container of the stash.
bool ClaimLetterItemsController::DropItemOnItem(const items::Item& item, const items::Item& target,
                                                const std::function<bool()>& defaultHandler) {
  // The target's parent is the item whose container holds the target. Without one there is no
  // container to drop into.
  const items::Item* owner = target.Parent();
  if (!owner || !_inventoryItemsContainerController->IsCurrentContainer(owner->Id())) return false;
  bool isDone = true;
  // The right side of a compound assignment is evaluated first, so the handler may set isDone
  // before the result of DropItem is combined with it. If the handler returns false, DropItem
  // still returns true, and false & true leaves false.
  isDone &=
      DropItem(*owner->Container(), item.Id(), items::Cell::None, item.IsRotated(), [&] { isDone = defaultHandler(); });
  return isDone;
}

bool ClaimLetterItemsController::TakeItem(const items::IItemsContainer& container, const items::Item& item,
                                          items::Cell cell, bool rotate) {
  const items::ItemsReward* reward = GetReward();
  if (!reward) return false;
  // The request names the item by its position among the reward's records. The position is
  // searched by id and not taken from the displayed items, because LetterItemsContext skips
  // records that it can't create.
  const auto record = std::ranges::find_if(
      reward->Items, [&](const items::ItemWithContainerDto& dto) { return dto.Item.Id == item.Id(); });
  if (record == reward->Items.end()) return false;
  // The last argument says whether the orientation changes, not what it becomes. DropItemOnItem
  // passes the item's present orientation, which gives false here.
  TakeSingleItem(items::TakeItemsFromMailboxLetterOperationRequest::TakeSingleItem(
      _letterId, static_cast<int32_t>(record - reward->Items.begin()), container.OwnerId(), cell,
      rotate != item.IsRotated()));
  return true;
}

// The operation is passed by value, so the coroutine keeps its own pointer to it during the wait.
engine::Task<> ClaimLetterItemsController::TakeSingleItem(items::ItemOperationPtr operation) {
  const auto answer =
      co_await ExecuteBesideOthers(*_uiManager, *_itemsOperationProcessor, operation, *_takeAllItemsButton);
  if (answer.Success) ShowTaken(answer.Response.get());
}

// Remembers the taken items, which have new ids in the stash, and shows them there.
void ClaimLetterItemsController::ShowTaken(const items::AbstractItemOperation* response) {
  const auto* taken = engine::As<items::TakeItemsFromMailboxLetterOperationResponse>(response);
  if (!taken) return;
  for (const items::ItemWithContainerDto& added : taken->AddedItems) {
    _takenItemIds.push_back(added.Item.Id);
    const items::Item* item = _inventory->FindItem(added.Item.Id, true);
    // Added money may be joined with a stack in the stash. Without such a join, or if the item
    // isn't found there, its own id is enough.
    const auto join = item ? items::StackItemsOperation::JoinMoney(*item, *_inventory) : nullptr;
    if (!join) continue;
    // After the join the money is in the destination stack, so that id is remembered too;
    // otherwise the highlight would be lost with the joined item.
    _takenItemIds.push_back(join->DestinationItemId);
    _itemsOperationProcessor->Execute(join);
  }
  // The panel may have been closed while the answer was awaited, and then there is no page to
  // refresh.
  if (PageItemsContainerController* page = _inventoryItemsContainerController.Get()) page->ForceUpdate();
}

}  // namespace ui
