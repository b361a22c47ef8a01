/*
 * Creates the outputs of a recipe and puts them into a container or one nested in it. TryTakeAll
 * goes through the results, and TryTakeSingle makes one stack after the other for each, adding
 * every item to a shared list before it looks for room. RevertAll works on that list after a
 * failure, and the caller gets it after success, so it must contain each item that was created.
 */
#include "meta/crafting/CraftResultTaker.h"

#include <algorithm>
#include <limits>

#include "engine/log/Log.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace meta::CraftResultTaker {

using items::ItemPtr;

static ItemPtr Create(const core::UniqueId& templateId, items::IItemsManager& itemsManager,
                      const engine::Logger& logger) {
  const items::Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
  ItemPtr item = itemTemplate && items::CheckStackCapacity(*itemTemplate) ? itemsManager.Create(templateId) : nullptr;
  if (!item) logger.Error("Can't create crafted item (ItemTemplateId={ItemTemplateId})", templateId);
  return item;
}

// Copies tracking only to a result that yields exactly one unit: a count of 1 with a multiplier of
// 2 gives a total of 2 and is refused. A refusal is only logged, and the craft goes on without
// tracking.
static void SetTracking(const items::TrackingComponent& source, items::Item& item, int64_t totalCount,
                        const engine::Logger& logger) {
  if (source.TrackingId().IsEmpty()) return;
  auto* tracking = item.GetComponent<items::TrackingComponent>();
  if (totalCount != 1) {
    logger.Error(
        "Can't set TrackingId, because crafted item is not single (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
        item.Id(), item.TemplateId());
  } else if (!tracking) {
    logger.Error("Crafted item not contatins TrackingComponent (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
                 item.Id(), item.TemplateId());
  } else {
    tracking->InitializeFrom(source);
    logger.Info(
        "Transfered TrackingId to the crafted item (ItemId={ItemId};ItemTemplateId={ItemTemplateId};"
        "OriginItemId={OriginItemId};TrackingId={TrackingId};TrackingType={TrackingType};)",
        item.Id(), item.TemplateId(), source.OriginItemTemplateId(), source.TrackingId(), source.TrackingType());
  }
}

static bool TryTakeSingle(const items::ItemAsResource& result, const Results& results,
                          items::IItemsContainer& inventory, items::IItemsManager& itemsManager,
                          const engine::Logger& logger, std::vector<ItemPtr>& craftedItems) {
  const int64_t totalCount = int64_t{result.Count} * results.StackableMultiplier;
  for (int64_t left = totalCount; left > 0;) {
    const ItemPtr item = Create(result.ItemTemplateId, itemsManager, logger);
    if (!item) return false;
    // Listed before it is placed, so that RevertAll also erases an item that found no container.
    craftedItems.push_back(item);
    SetTracking(results.Tracking, *item, totalCount, logger);
    // Set before the item is in a container, so that the statuses of its parents become right, too.
    items::ItemUtils::SetStatusRecursively(*item, items::ItemStatusId::Mint, items::StatusMode::Add);
    if (item->IsContainer()) item->Container()->SetInspected(true);
    if (auto* stack = item->GetComponent<items::StackableComponent>())
      stack->SetQuantity(static_cast<int32_t>(std::min<int64_t>(left, std::numeric_limits<int32_t>::max())));
    // Reads the quantity back from the item, as a stack may hold less than was asked for. If it
    // takes at most 100, a total of 250 becomes 100, 100 and 50.
    left -= items::ItemUtils::GetQuantity(*item);

    const auto containerId = items::ItemsContainerUtils::AddItemInNestedContainer(inventory, *item);
    // The item stays in the list without a parent, by which the caller can tell it from the stored
    // ones.
    if (!containerId && results.LeavesRestLoose) continue;
    if (!containerId) {
      logger.Error("Can't add item to inventory (ItemId={ItemId};InventoryId={InventoryId})", item->Id(),
                   inventory.OwnerId());
      return false;
    }
    logger.Info("Added craft result to inventory (ItemId={ItemId};InventoryId={InventoryId})", item->Id(),
                *containerId);
  }
  return true;
}

std::optional<std::vector<ItemPtr>> TryTakeAll(const Results& results, items::IItemsContainer& inventory,
                                               items::IItemsManager& itemsManager, const engine::Logger& logger) {
  if (results.StackableMultiplier <= 0) {
    logger.Error("Stackable multiplier must be greater than 0 (stackableMultiplier={stackableMultiplier})",
                 results.StackableMultiplier);
    return {};
  }
  std::vector<ItemPtr> craftedItems;
  for (const items::ItemAsResource& result : results.Items) {
    if (TryTakeSingle(result, results, inventory, itemsManager, logger, craftedItems)) continue;
    logger.Error("Can't take single craft result");
    // Also undoes earlier results and the stacks already made of the failing one, since all went
    // into the same list.
    RevertAll(craftedItems, itemsManager);
    return {};
  }
  return craftedItems;
}

void RevertAll(std::span<const ItemPtr> craftedItems, items::IItemsManager& itemsManager) {
  for (const ItemPtr& item : craftedItems) {
    // Taken out of its container before it is erased, or the container would keep an item that the
    // manager no longer knows. Loose items have no container to leave.
    if (item->HasParent()) item->Parent()->Container()->RemoveItem(*item);
    itemsManager.Erase(item->Id());
  }
}

}  // namespace meta::CraftResultTaker
