/*
 * Spreads items over a container and the containers inside it, gathers items for quest givers, and
 * applies item changes from the server to an account. The searches visit the inner containers
 * sorted by cell, so that the same contents give the same answer whatever the order of adding.
 * Checks for several items hand those that found no room on to the next container. Changes from
 * the server run in fixed steps: removals, then changes, then events.
 */
#include "items/containers/ItemsContainerUtils.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "core/events/EventBus.h"
#include "core/events/GameEvents.h"
#include "core/utils/ObjectPool.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "items/account/IAccountStorage.h"
#include "items/containers/ItemsContainer.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"

namespace items::ItemsContainerUtils {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainerUtils");
static constexpr int32_t kMinAddedRows = 10;

static void SortRowByRow(const IItemsContainer& container, std::vector<Item*>& items) {
  std::ranges::sort(items, {}, [&](const Item* item) {
    const Cell position = container.GetItemPosition(*item);
    // Row before column: the cell (4,0) gives the pair (0,4) and so comes before (0,1), which
    // gives (1,0).
    return std::pair(position.J, position.I);
  });
}

std::vector<Item*> GetItemsRowByRow(const IItemsContainer& container) {
  std::vector<Item*> items = container.GetItems(false).ToList();
  SortRowByRow(container, items);
  return items;
}

static std::vector<Item*> GetContainersInside(const IItemsContainer& container) {
  std::vector<Item*> items;
  for (Item& item : container.GetItems(false))
    if (item.IsContainer()) items.push_back(&item);
  SortRowByRow(container, items);
  return items;
}

std::optional<core::UniqueId> AddItemInNestedContainer(IItemsContainer& container, Item& item, bool skipOwner,
                                                       std::optional<Cell> position) {
  // A given position is tried as the same cell in each container in turn; the first one that
  // accepts the item keeps it.
  auto add = [&](IItemsContainer& to) { return position ? to.AddItem(item, *position) : to.AddItem(item); };
  if (!skipOwner && add(container)) return container.OwnerId();
  for (const Item* inside : GetContainersInside(container))
    if (add(*inside->Container())) return inside->Id();
  return std::nullopt;
}

std::optional<NestedPlacement> AddItemCheckInNestedContainer(const IItemsContainer& container, const Item& item,
                                                             bool skipOwner) {
  // Must keep the order of AddItemInNestedContainer: the container itself first, then those inside
  // by cell. Otherwise the check could name a container that the item doesn't go to.
  if (!skipOwner)
    if (const auto placement = container.AddItemCheck(item)) return NestedPlacement{container.OwnerId(), *placement};
  for (const Item* inside : GetContainersInside(container))
    if (const auto placement = inside->Container()->AddItemCheck(item))
      return NestedPlacement{inside->Id(), *placement};
  return std::nullopt;
}

// Moves the items that fit into the container from the remaining items to the fitting ones.
static void MoveFittingItems(const IItemsContainer& container, std::vector<Item*>& remaining,
                             std::vector<core::UniqueId>& fittingItemIds) {
  const auto accepted = core::ObjectPool<std::vector<Item*>>::Get();
  // The filter is asked here because a grid's CanAddItems looks only for space.
  for (Item* item : remaining)
    if (container.AddItemFilterCheck(*item)) accepted->push_back(item);
  if (accepted->empty()) return;
  const auto ids = core::ObjectPool<std::vector<core::UniqueId>>::Get();
  if (container.CanAddItems(*accepted, *ids, true)) {
    // A grid reports ids only when something didn't fit, so after a success the list is filled
    // here with all accepted items.
    ids->clear();
    for (const Item* item : *accepted) ids->push_back(item->Id());
  }
  fittingItemIds.insert(fittingItemIds.end(), ids->begin(), ids->end());
  const std::unordered_set<core::UniqueId> moved(ids->begin(), ids->end());
  // The others keep their order. With A, B and C remaining, where the filter refuses B and only A
  // finds room, B and C go on to the next container.
  std::erase_if(remaining, [&](const Item* item) { return moved.contains(item->Id()); });
}

bool HasRoomFor(const IItemsContainer& container, std::span<Item* const> items,
                std::vector<core::UniqueId>& fittingItemIds) {
  fittingItemIds.clear();
  const auto remaining = core::ObjectPool<std::vector<Item*>>::Get();
  remaining->assign(items.begin(), items.end());
  // Serving one container after the other matches adding item by item: each item ends up in the
  // first container that has room after the items before it in the list have taken theirs.
  MoveFittingItems(container, *remaining, fittingItemIds);
  for (const Item* inside : GetContainersInside(container)) {
    if (remaining->empty()) break;
    MoveFittingItems(*inside->Container(), *remaining, fittingItemIds);
  }
  return !items.empty() && remaining->empty();
}

bool CanAddItemsInNestedContainer(const IItemsContainer& container, std::span<Item* const> items,
                                  std::vector<core::UniqueId>& addedItemIds, bool canRotate) {
  addedItemIds.clear();
  const auto remaining = core::ObjectPool<std::vector<Item*>>::Get();
  remaining->assign(items.begin(), items.end());
  for (const Item* inside : GetContainersInside(container)) {
    if (remaining->empty()) break;
    const auto ids = core::ObjectPool<std::vector<core::UniqueId>>::Get();
    if (inside->Container()->CanAddItems(*remaining, *ids, canRotate)) {
      for (const Item* item : *remaining) addedItemIds.push_back(item->Id());
      break;
    }
    addedItemIds.insert(addedItemIds.end(), ids->begin(), ids->end());
    // Removes the added items from the end on, and fills each gap with the last item. The order decides what the next
    // containers take.
    for (size_t i = remaining->size(); i-- > 0;) {
      // With A, B, C and D remaining and A and C added, D replaces C and then A, which leaves D,
      // B. Because the walk starts at the end, an item moved into a gap has already been checked.
      if (std::ranges::find(*ids, (*remaining)[i]->Id()) == ids->end()) continue;
      (*remaining)[i] = remaining->back();
      remaining->pop_back();
    }
  }
  return !items.empty() && addedItemIds.size() == items.size();
}

bool AddItemIntoContainerAndExpandIfNecessary(IItemsContainer& container, Item& item) {
  if (!container.AddItemCheck(item)) {
    auto* grid = dynamic_cast<ItemsContainer*>(&container);
    if (!grid) {
      kLog.Error("Can't resize container for shop cart: Incompatible container type");
      return false;
    }
    // The new rows are empty and at least as many as the item is high: 12 for a height of 12, but
    // 10 for a height of 3. Adding 10 at once spares copying the grid again for each small item.
    grid->Expand(0, std::max(item.Size().Height, kMinAddedRows));
  }
  return container.AddItem(item);
}

// --- Items for quest givers

void GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(const IItemsContainer* itemsContainer,
                                                                         const IItemsFilter* itemsFilter,
                                                                         std::vector<Item*>& resultItems) {
  if (!itemsContainer) return;
  for (Item& item : itemsContainer->GetItems(false)) {
    if (IsNullOrCompatible(itemsFilter, item)) resultItems.push_back(&item);
    // A container that doesn't match is still searched, and one that matches comes before its
    // content. Slots end the descent, so an item with modules is listed without them.
    if (!GetSlots(item))
      GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(item.Container(), itemsFilter, resultItems);
  }
}

void GatherItemsSendToQuestGiverRecursively(const Equipment* equipment, const IItemsContainer* itemsContainer,
                                            const IItemsFilter* itemsFilter, std::vector<Item*>& resultItems) {
  GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(itemsContainer, itemsFilter, resultItems);
  if (!equipment) return;
  for (const auto& [slotIndex, item] : equipment->GetEquippedItems()) {
    // A worn container that still holds something isn't gathered itself; the call below gathers
    // only its matching content.
    if (equipment->IsSlotSendToQuestGiverAllowed(slotIndex) && IsItemCompatibleAndContainerEmpty(itemsFilter, item))
      resultItems.push_back(&item);
    GatherItemsRecursivelyExcludeSlotItemsContainerCompatibleWithFilter(item.Container(), itemsFilter, resultItems);
  }
}

bool IsEmptyContainer(const Item& item) {
  return !item.IsContainer() || GetSlots(item) || item.Container()->ItemsCount() == 0;
}

bool IsItemCompatibleAndContainerEmpty(const IItemsFilter* itemsFilter, const Item& item) {
  return IsNullOrCompatible(itemsFilter, item) && IsEmptyContainer(item);
}

// --- Answers of the meta server

using ChangedContainers = engine::OrderedSet<core::UniqueId>;

static bool TakeOut(const Item& item, const IAccountStorage& account, ChangedContainers& changedContainerIds) {
  if (const Item* parent = item.Parent()) {
    // Noted before the removal, which can cut the link to the parent. An item without a parent is
    // looked for in the equipment, and no container is noted for it.
    changedContainerIds.Add(parent->Id());
    return parent->Container()->RemoveItem(item) != nullptr;
  }
  Equipment* equipment = account.GetEquipment();
  return equipment && equipment->IsEquipped(item) && equipment->RemoveItem(item);
}

static bool RemoveItemsFromStorage(std::span<const core::UniqueId> removedItemIds, IItemsManager& itemsManager,
                                   const IAccountStorage& account, ChangedContainers& changedContainerIds,
                                   const engine::Logger& logger) {
  for (const core::UniqueId& id : removedItemIds) {
    const Item* item = itemsManager.Find(id);
    if (!item || !TakeOut(*item, account, changedContainerIds)) {
      const IItemsContainer* inventory = account.GetInventory();
      logger.Error("Can't remove used item from inventory or equipment (ItemId={ItemId};InventoryId={InventoryId})", id,
                   inventory ? inventory->OwnerId() : core::UniqueId::Empty);
      return false;
    }
    // The manager comes last, because Find needs the item there until it has left its container. A
    // failure further down the list leaves the earlier removals done.
    itemsManager.Remove(id);
  }
  return true;
}

static bool ChangeItems(std::span<const ItemDto> changedItems, IItemsManager& itemsManager,
                        ChangedContainers& changedContainerIds, const engine::Logger& logger) {
  for (const ItemDto& dto : changedItems) {
    Item* item = itemsManager.Find(dto.Id);
    if (!item) return false;
    // Both ends of a move are noted, the old parent and the new one. The old one has to be read
    // before ApplyDto, as the dto may carry another parent.
    if (item->HasParent()) changedContainerIds.Add(item->Parent()->Id());
    changedContainerIds.Add(dto.ParentId);
    if (!ItemFactory::ApplyDto(itemsManager, *item, dto)) {
      logger.Error("Can't apply dto to item (ItemDtoId={ItemDtoId};ItemId={ItemId})", dto.Id, item->Id());
      return false;
    }
  }
  return true;
}

bool ModifyItemsInStorage(std::span<const core::UniqueId> removedItemIds, std::span<const ItemDto> changedItems,
                          IItemsManager& itemsManager, const IAccountStorage& account,
                          core::IEventPublisher* eventPublisher, const engine::Logger& logger) {
  ChangedContainers changedContainerIds;
  if (!RemoveItemsFromStorage(removedItemIds, itemsManager, account, changedContainerIds, logger)) return false;
  const bool isChanged = ChangeItems(changedItems, itemsManager, changedContainerIds, logger);
  // Runs even if a change failed, because the removals and earlier changes stay in force and
  // listeners have to learn of them. Publishing after the last change keeps listeners from seeing
  // a state halfway through.
  if (eventPublisher) {
    for (const core::UniqueId& id : changedContainerIds) eventPublisher->Publish(ContainerChangedEventArgs(id));
    eventPublisher->Publish(core::AccountBalanceChangedEventArgs());
  }
  return isChanged;
}

}  // namespace items::ItemsContainerUtils
