/*
 * Rearranges a grid and can put the old arrangement back. Sort computes the new layout; Execute
 * compares its hash with the expected one, records the current layout, and then lets Apply rebuild
 * the grid. If the new layout can't be applied completely, the recorded one is applied instead.
 * Execution and revert on the client alternate: a set _arrangementBefore means executed, and both
 * methods check it before they act.
 */
#include "items/operations/moving/SortItemsContainerOperation.h"

#include <span>
#include <utility>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/containers/ItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("SortItemsContainerOperation");

void SortItemsContainerOperation::Describe(engine::TypeBuilder<SortItemsContainerOperation>& t) {
  t.TypeId("SortItemsContainerOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("ItemsContainerId", &SortItemsContainerOperation::ItemsContainerId);
  t.Field("SortingData", &SortItemsContainerOperation::SortingData);
  t.Field("CheckingSortingHashCode", &SortItemsContainerOperation::CheckingSortingHashCode);
}

// Returns the item's container if it can be sorted: slots and equipments can't.
static ItemsContainer* FindGrid(const Item* item) {
  // The cast yields null for a container of another class, and also for an item whose Container()
  // is null.
  return item ? dynamic_cast<ItemsContainer*>(item->Container()) : nullptr;
}

ItemsContainer* SortItemsContainerOperation::Sort(const ItemsOperationContext& context, bool logError,
                                                  ItemsContainerSorter::Result& sorted) {
  const auto refuse = [&](const char* message) -> ItemsContainer* {
    if (logError) kLog.Error(message, ItemsContainerId);
    return nullptr;
  };
  const Item* item = context.FindItem(ItemsContainerId);
  if (!item) return refuse("Invalid argument: Item not found {ItemId}");
  ItemsContainer* container = FindGrid(item);
  if (!container) return refuse("Item {ItemId} is not container");
  if (!container->IsInspected()) return refuse("ItemsContainer {ItemId} is not inspected");
  sorted = ItemsContainerSorter::TrySortContainer(*container, SortingData);
  if (sorted.success) return container;
  ErrorCode = ErrorCodes::FailedApplySorting;
  return refuse("Failed apply sorting for container {ItemId}");
}

// Rebuilds the whole grid from a list; the same code serves sorting, undoing a failed sort and
// reverting. Stops at the first item that can't be added, so on false the grid holds only part of
// the list.
static bool Apply(ItemsContainer& container, std::span<const ItemInContainerInfo> arrangement) {
  // All items leave first, since a target cell may still be taken: if A at (0,0) and B at (1,0)
  // swap places, neither could be added while the other stands there.
  container.RemoveAllItems();
  bool isApplied = true;
  for (const ItemInContainerInfo& info : arrangement) {
    // Comes before AddItem because the size that has to fit depends on the rotation.
    info.Item->SetRotated(info.IsRotated);
    if (container.AddItem(*info.Item, info.Position, true)) continue;
    kLog.Error("Failed add item {ItemId} with {ItemSize} in {ContainerId} on applying sorting", info.Item->Id(),
               info.Item->SizeWithRotation().ToLogText(), container.OwnerId());
    isApplied = false;
    break;
  }
  ItemUtils::UpdateCompositeStatuses(container.Owner());
  return isApplied;
}

bool SortItemsContainerOperation::Execute(ItemsOperationContext& context) {
  ItemsContainerSorter::Result sorted;
  ItemsContainer* container = Sort(context, true, sorted);
  if (!container) return false;
  // Without an expected hash, value_or supplies the new one and the test passes; with 7 expected
  // and 9 computed the operation ends here, before Apply has moved anything.
  if (CheckingSortingHashCode.value_or(sorted.hashCode) != sorted.hashCode) {
    kLog.Error("Failed sorting. Doesn't match sorting hash code {CheckingSortingHashCode} with {SortingHashCode}",
               *CheckingSortingHashCode, sorted.hashCode);
    ErrorCode = ErrorCodes::InvalidSortResult;
    return false;
  }
  CheckingSortingHashCode = sorted.hashCode;

  // Taken before Apply, which overwrites both the positions and the rotations.
  std::vector<ItemInContainerInfo> before;
  for (Item& item : container->GetItems(false)) {
    before.push_back({&item, container->GetItemPosition(item), item.IsRotated()});
    _items.push_back(item.shared_from_this());
  }
  const bool isApplied = Apply(*container, sorted.items);
  if (isApplied) {
    _arrangementBefore = std::move(before);
  } else {
    Apply(*container, before);
  }
  // Published after a failed sort too, because the grid was emptied and refilled.
  Utils::PublishContainerChanged(context, ItemsContainerId);
  return isApplied;
}

bool SortItemsContainerOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  ItemsContainerSorter::Result sorted;
  return Sort(context, false, sorted) != nullptr;
}

bool SortItemsContainerOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckNotExecuted(_arrangementBefore.has_value());
  return Execute(context);
}

bool SortItemsContainerOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_arrangementBefore.has_value());
  // Moved out so that the field is empty again and the operation can be executed once more.
  const std::vector<ItemInContainerInfo> before = *std::exchange(_arrangementBefore, {});
  CheckingSortingHashCode.reset();  // the hash code belongs to the sorted items
  ItemsContainer* container = FindGrid(context.FindItem(ItemsContainerId));
  if (!container) return false;
  const bool isApplied = Apply(*container, before);
  // Not earlier: `before` holds plain pointers to these items.
  _items.clear();
  Utils::PublishContainerChanged(context, ItemsContainerId);
  return isApplied;
}

ItemOperationPtr SortItemsContainerOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                   const core::ConnectionIdPtr&) {
  return Respond(Execute(context));
}

}  // namespace items
