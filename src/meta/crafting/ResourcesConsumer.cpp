/*
 * Takes the inputs of an order out of the items a player selected, either completely or not at
 * all. TryToConsume drives one Consumption: FindSourceItems resolves and checks the selected ids,
 * Consume runs once per input, and then either Finish makes the result final or Revert plays back
 * the undo steps. Take is where items are changed, and it records an undo step for each change.
 * Used-up items are unregistered from the items manager only in Finish, so Revert just has to
 * restore quantities and parents.
 */
#include "meta/crafting/ResourcesConsumer.h"

#include <algorithm>
#include <limits>
#include <string>

#include "core/utils/RevertStack.h"
#include "engine/base/Error.h"
#include "engine/base/OrderedMap.h"
#include "engine/log/Log.h"
#include "items/account/IAccountStorage.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ParentCache.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/resources/ItemAsResourceUtils.h"

namespace meta {

using items::Item;
using items::ItemAsResource;

namespace {

bool IsStackableMultiplierCorrect(int32_t stackableMultiplier, std::span<const ItemAsResource> consumableItems,
                                  const engine::Logger& logger) {
  if (stackableMultiplier < 1) {
    logger.Error("Stackable multiplier must be greater than 0 (stackableMultiplier={stackableMultiplier})",
                 stackableMultiplier);
    return false;
  }
  if (stackableMultiplier == 1 || items::ItemAsResourceUtils::IsStackableMultiplierApplicable(consumableItems))
    return true;
  logger.Error("Stackable multiplier can be applied only for single item resource");
  return false;
}

// Consumes the resources of one order. The caller ends it with either Finish or Revert.
class Consumption {
 public:
  Consumption(const ResourcesConsumer::Order& order, items::ItemsOperationContext& context,
              const engine::Logger& logger)
      : _order(order), _context(context), _logger(logger) {}

  // Changes no item, so the caller may give up on false without Revert. An item counts as the
  // player's if its root is the inventory's owner or an equipped item, which lets nested items
  // through. Ids named twice aren't filtered here; Take deals with them.
  bool FindSourceItems(const items::IAccountStorage& owner) {
    const items::IItemsContainer* inventory = owner.GetInventory();
    const items::Equipment* equipment = owner.GetEquipment();
    for (const core::UniqueId& id : _order.SelectedItemIds) {
      Item* item = _context.FindItem(id);
      if (!item) {
        _logger.Error("Can't find item in items manager (selectedItemId={selectedItemId})", id);
        return false;
      }
      const Item& root = items::ItemUtils::GetRoot(*item);
      if (!(inventory && inventory->Owner() == &root) && !(equipment && equipment->IsEquipped(root))) {
        _logger.Error("Can't find item in inventory or equipment (selectedItemId={selectedItemId})", id);
        return false;
      }
      _sourceItems.push_back(item);
    }
    return true;
  }

  // Walks the selected items in their given order. With a count of 2 and a multiplier of 3, 6
  // units are needed: a stack of 4 is used up, and a following stack of 5 gives 2 and keeps 3.
  bool Consume(const ItemAsResource& input) {
    int64_t itemsLeft = int64_t{input.Count} * _order.StackableMultiplier;
    if (itemsLeft == 0 && !_sourceItems.empty()) {
      std::string ids;
      for (const core::UniqueId& id : _order.SelectedItemIds) ids += (ids.empty() ? "" : ",") + id.ToString();
      _logger.Warn(
          "Suspicious execution path, something wrong with consumable or source"
          "(consumableItemCount={consumableItemCount};consumableItemItemTemplateId={consumableItemItemTemplateId};"
          "selectedItemIds={selectedItemIds})",
          input.Count, input.ItemTemplateId, ids);
    }
    for (Item* item : _sourceItems) {
      if (itemsLeft <= 0) break;
      if (item->TemplateId() != input.ItemTemplateId) continue;
      const int32_t taken = CanBeConsumed(*item) ? Take(*item, itemsLeft) : 0;
      // A matching item that can't be consumed ends the search, even if others follow. Units are
      // still missing at this point, so the input fails.
      if (taken == 0) break;
      itemsLeft -= taken;
    }
    if (itemsLeft <= 0) return true;
    _logger.Error("Can't consume enough count of items (itemsLeft={itemsLeft};ItemTemplateId={ItemTemplateId})",
                  itemsLeft, input.ItemTemplateId);
    _logger.Error(
        "Can't consume resource (consumableItemItemTemplateId={consumableItemItemTemplateId};"
        "consumableItemCount={consumableItemCount})",
        input.ItemTemplateId, input.Count);
    return false;
  }

  void Revert() {
    if (!_undo.RevertAll()) throw engine::InvalidOperation("Can't add item back to container and revert consuming");
  }

  // Unregisters the items that were used up, publishes the changed containers and returns all changes.
  InventoryDelta Finish() {
    for (const items::ItemPtr& item : _delta.RemovedItems) _context.ItemsManager().Remove(item->Id());
    // Must follow the removal above. A stack can be reduced first and used up later, as when two
    // inputs take 2 and 3 of the same 5; it is then in both lists, and is dropped from the changed
    // ones because FindItem no longer finds it.
    std::erase_if(_delta.ChangedItems, [this](const Item* item) { return !_context.FindItem(item->Id()); });
    for (const core::UniqueId& id : _changedContainerIds) items::Utils::PublishContainerChanged(_context, id);
    return std::move(_delta);
  }

 private:
  bool CanBeConsumed(const Item& item) {
    if (!items::ItemsContainerUtils::IsEmptyContainer(item)) {
      _logger.Error("Tried to consume nonempty container");
      return false;
    }
    if (ResourcesConsumer::IsLoadedMagazine(item)) {
      _logger.Error("Tried to consume loaded magazine");
      return false;
    }
    // Checked last because passing it has a side effect: it claims the order's single place for a
    // tracked item. Untracked items pass without claiming it.
    const auto* tracking = item.GetComponent<items::TrackingComponent>();
    if (!tracking || tracking->TrackingId().IsEmpty()) return true;
    if (!KeepTracking()) {
      _logger.Error("Have more than 1 crafted item or crafted item hasn't Tracking component");
      return false;
    }
    if (_hasTrackingItemToConsume) {
      _logger.Error("Have more than 1 consumable item with valid Tracking Id");
      return false;
    }
    _hasTrackingItemToConsume = true;
    return true;
  }

  // Whether the order makes a single item that can keep the tracking of a consumed one.
  bool KeepTracking() const {
    // One output entry with a count of 1 qualifies; a count of 2 or a second entry would leave it
    // open which item gets the tracking.
    if (_order.Outputs.size() != 1 || _order.Outputs[0].Count != 1) return false;
    const Item* output = _context.ItemsManager().TryGetTemplate(_order.Outputs[0].ItemTemplateId);
    return output && output->HasComponent<items::TrackingComponent>();
  }

  // Takes up to `count` units and returns their number, 0 when the item can't leave its place.
  int32_t Take(Item& item, int64_t count) {
    // Has to be built before RemoveItem, since it remembers where the item was; the container id
    // and the undo step below still need that place afterwards.
    const items::ParentCache place(item, _context, items::ItemSlotAccess::ForEveryone);
    if (place.IsOrphan()) return 0;  // the order names the item twice
    auto* stack = item.GetComponent<items::StackableComponent>();
    const int32_t quantity = items::ItemUtils::GetQuantity(item);
    const auto removeCount = static_cast<int32_t>(std::min<int64_t>(count, std::numeric_limits<int32_t>::max()));
    // Consuming ignores the rules about moving items.
    const int32_t taken = items::ItemUtils::RemoveItem(item, removeCount, [&] { return place.TakeBack(_context); });
    if (taken == 0) return 0;
    _changedContainerIds.Add(place.GetParentOrEquipmentId());
    // A changed quantity means that part of the stack is left, so the undo writes back the old
    // number. Otherwise the whole item has left its place, and the undo puts it back there.
    if (stack && stack->Quantity != quantity) {
      _undo.Push([stack, quantity] { stack->Quantity = quantity; });
      if (std::ranges::find(_delta.ChangedItems, &item) == _delta.ChangedItems.end())
        _delta.ChangedItems.push_back(&item);
    } else {
      _undo.Push([&context = _context, place] { return place.RestoreParent(context); });
      // The shared pointer keeps the item alive after Finish unregisters it, for callers that read
      // its id and for a raw pointer to it in ChangedItems.
      _delta.RemovedItems.push_back(item.shared_from_this());
    }
    return taken;
  }

  const ResourcesConsumer::Order& _order;
  items::ItemsOperationContext& _context;
  const engine::Logger& _logger;
  std::vector<Item*> _sourceItems;
  InventoryDelta _delta;
  engine::OrderedSet<core::UniqueId> _changedContainerIds;
  core::RevertStack _undo;
  bool _hasTrackingItemToConsume = false;
};

}  // namespace

bool ResourcesConsumer::IsLoadedMagazine(const Item& item) {
  const auto* magazine = item.GetComponent<items::MagazineComponent>();
  return magazine && !magazine->IsEmpty();
}

std::optional<InventoryDelta> ResourcesConsumer::TryToConsume(const Order& order, const items::IAccountStorage& owner,
                                                              items::ItemsOperationContext& context,
                                                              const engine::Logger& logger) {
  if (!IsStackableMultiplierCorrect(order.StackableMultiplier, order.Inputs, logger)) return {};
  Consumption consumption(order, context, logger);
  if (!consumption.FindSourceItems(owner)) return {};
  for (const ItemAsResource& input : order.Inputs) {
    if (consumption.Consume(input)) continue;
    // Also gives back what the failing input had taken so far, along with everything from the
    // inputs before it.
    consumption.Revert();
    return {};
  }
  return consumption.Finish();
}

}  // namespace meta
