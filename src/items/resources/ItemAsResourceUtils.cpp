/*
 * Works out whether items cover a list of resources, which items to take for them, and whether
 * resources would fit into a container. Items are matched to resources by template id, and their
 * amounts come from ItemUtils::GetQuantity. The functions share no state, and matching lowers the
 * counts of a copy, so the caller's list stays as it is. HasEnoughSpaceFor goes furthest: it
 * creates unregistered items and has ItemsContainerUtils test them against the destination.
 */
#include "items/resources/ItemAsResourceUtils.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace items {

namespace ItemAsResourceUtils {

bool IsStackableMultiplierApplicable(std::span<const ItemAsResource> consumableItems) {
  // Two units of one template, or one unit each of two templates, already give false.
  return consumableItems.size() == 1 && consumableItems[0].Count == 1;
}

int32_t CountItemsMultiplier(std::span<Item* const> items, std::span<const ItemAsResource> inputs) {
  int32_t count = 0;
  // The Count of an input plays no part here. With 5 units of a template that is listed twice, the
  // result is 10.
  for (const ItemAsResource& input : inputs) count += CountTotal(items, input.ItemTemplateId);
  return count;
}

int32_t CountTotal(std::span<Item* const> items, const core::UniqueId& itemTemplateId) {
  int32_t count = 0;
  for (const Item* item : items)
    if (item->TemplateId() == itemTemplateId) count += ItemUtils::GetQuantity(*item);
  return count;
}

int32_t CountItemsLeft(const ItemAsResource& resource, std::span<Item* const> inventoryItems) {
  int32_t itemsLeft = resource.Count;
  for (const Item* item : inventoryItems) {
    if (itemsLeft == 0) break;
    // Taking at most what is left keeps the result from falling below 0: for a need of 5, stacks
    // of 3 and 4 give 3 and then 2.
    if (item->TemplateId() == resource.ItemTemplateId) itemsLeft -= std::min(ItemUtils::GetQuantity(*item), itemsLeft);
  }
  return itemsLeft;
}

void FindCompatibleItems(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                         std::vector<Item*>& output) {
  for (Item* item : source)
    if (std::ranges::find(resources, item->TemplateId(), &ItemAsResource::ItemTemplateId) != resources.end())
      output.push_back(item);
}

bool FindItemsToConsume(std::span<Item* const> source, std::span<const ItemAsResource> resources,
                        std::vector<core::UniqueId>* output) {
  // Without items or without resources the answer is false.
  if (source.empty() || resources.empty()) return false;
  auto wanted = core::ObjectPool<Resources>::Get();
  // The counts are lowered while matching, so this works on a copy. The assignment replaces
  // whatever the pooled list held.
  wanted->assign(resources.begin(), resources.end());
  // Uses 64 bits because several 32-bit counts may add up to more than 32 bits can hold.
  int64_t total = 0;
  for (const ItemAsResource& resource : resources) total += resource.Count;
  for (const Item* item : source) {
    const auto entry = std::ranges::find(*wanted, item->TemplateId(), &ItemAsResource::ItemTemplateId);
    if (entry == wanted->end() || !ItemsContainerUtils::IsEmptyContainer(*item)) continue;
    // For a resource of 5 and stacks of 3, 4 and 2, this takes 3 and then 2. The entry is then
    // erased, so the third stack isn't chosen, and total ends at 0.
    const int32_t taken = std::min(ItemUtils::GetQuantity(*item), entry->Count);
    entry->Count -= taken;
    total -= taken;
    // Ids are appended during the search, so the output may have grown even when the result is
    // false.
    if (output) output->push_back(item->Id());
    if (entry->Count == 0) wanted->erase(entry);
  }
  return total == 0;
}

std::vector<core::CountedUniqueId> ConvertToCountedUniqueIds(std::span<const ItemAsResource> source) {
  std::vector<core::CountedUniqueId> output;
  ConvertToCountedUniqueIds(source, output);
  return output;
}

void ConvertToCountedUniqueIds(std::span<const ItemAsResource> source, std::vector<core::CountedUniqueId>& output) {
  for (const ItemAsResource& resource : source) output.push_back({resource.ItemTemplateId, resource.Count});
}

Resources ConvertToItemAsResources(std::span<const core::CountedUniqueId> source) {
  Resources resources;
  for (const core::CountedUniqueId& counted : source) resources.push_back({counted.Value, counted.Count});
  return resources;
}

core::PooledCollectionHandle<Resources> Multiply(std::span<const ItemAsResource> resources, int32_t multiplier) {
  auto multiplied = core::ObjectPool<Resources>::Get();
  for (const ItemAsResource& resource : resources)
    multiplied->push_back({resource.ItemTemplateId, resource.Count * multiplier});
  return multiplied;
}

// Returns how many stacks the units fill, at least one.
static int64_t CountItemsFor(const Item& item, int64_t units) {
  const auto* stack = item.GetComponent<StackableComponent>();
  const int64_t capacity = stack ? stack->StackCapacity() : 1;
  // Rounds up: 10 units with a capacity of 4 give 13 / 4 = 3 stacks. For 0 units the division
  // gives 0, which is raised to 1.
  return std::max<int64_t>((units + capacity - 1) / capacity, 1);
}

bool HasEnoughSpaceFor(int32_t resourcesMultiplier, std::span<const ItemAsResource> resources,
                       const IItemsContainer* destination, IItemsManager& itemsManager) {
  if (!destination) return false;
  // Counting cells first saves creating items that can't fit.
  int64_t cellsLeft = destination->CellsCount();
  // Occupied cells are counted too, so this is only an upper limit, and HasRoomFor makes the real
  // decision.
  for (const Item& inside : destination->GetItems(false))
    if (inside.IsContainer()) cellsLeft += inside.Container()->CellsCount();

  std::vector<ItemPtr> created;
  std::vector<Item*> items;
  for (const ItemAsResource& resource : resources) {
    const Item* itemTemplate = itemsManager.TryGetTemplate(resource.ItemTemplateId);
    if (!itemTemplate || !CheckStackCapacity(*itemTemplate)) continue;
    // Widened before multiplying, so a large count can't overflow 32 bits. A multiplier below 1
    // counts as 1.
    const int64_t count = CountItemsFor(*itemTemplate, int64_t{resource.Count} * std::max(resourcesMultiplier, 1));
    cellsLeft -= count;
    if (cellsLeft < 0) return false;
    for (int64_t i = 0; i < count; ++i) {
      created.push_back(itemsManager.CreateWithoutRegistration(resource.ItemTemplateId));
      // The raw pointers stay valid because created owns the items until the function returns.
      items.push_back(created.back().get());
    }
  }
  std::vector<core::UniqueId> fittingItemIds;
  return ItemsContainerUtils::HasRoomFor(*destination, items, fittingItemIds);
}

}  // namespace ItemAsResourceUtils

}  // namespace items
