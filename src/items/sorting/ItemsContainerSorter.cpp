/*
 * Works out a new arrangement with two packers: the tree search first, then the simple packing if
 * that fails. Each run is timed and logged, as is the whole. The placements are hashed in their
 * order so that two results can be compared by one number. After a failure of both, the result
 * still has the placements that the second packer found, and their hash.
 */
#include "items/sorting/ItemsContainerSorter.h"

#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/sorting/BinaryTreeSorting.h"
#include "items/sorting/SimpleSorting.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemsContainerSorter");

// Returns `success` unchanged, so that callers can log and return in one step.
static bool LogRun(std::string_view type, bool success, const engine::Stopwatch& stopwatch) {
  if (success) {
    kLog.Info("Successfully {Type} in time: {ElapsedMilliseconds} ms", type, stopwatch.WholeMilliseconds());
  } else {
    kLog.Info("Failed {Type} in time: {ElapsedMilliseconds} ms", type, stopwatch.WholeMilliseconds());
  }
  return success;
}

static bool BinarySorting(const IItemsContainer& container, std::vector<ItemInContainerInfo>& items) {
  const engine::Stopwatch stopwatch;
  auto sorted = ItemsContainerBinaryTreeSorting::TrySortContainer(container);
  // Without a result, `items` stays as it was and is left to the next packer.
  if (sorted) items = std::move(*sorted);
  return LogRun("ItemsContainerBinaryTreeSorting", sorted.has_value(), stopwatch);
}

static bool SimpleSorting(const IItemsContainer& container, const SortingData& sortingData,
                          std::vector<ItemInContainerInfo>& items) {
  const engine::Stopwatch stopwatch;
  const bool success = ItemsContainerSimpleSorting::TrySortContainer(container, sortingData, items);
  return LogRun("ItemsContainerSimpleSorting", success, stopwatch);
}

ItemsContainerSorter::Result ItemsContainerSorter::TrySortContainer(const IItemsContainer& container,
                                                                    const SortingData& sortingData) {
  // Returns before hashing, so hashCode stays 0, whereas the hash of an empty list would be 397. A
  // grid without width or height counts as a success too.
  if (container.GetItems(false).IsEmpty() || container.Width() == 0 || container.Height() == 0)
    return {.success = true};
  const engine::Stopwatch stopwatch;
  Result result;
  // The order matters: SimpleSorting clears the list before filling it, so it may run only when
  // the tree search has failed.
  result.success = BinarySorting(container, result.items) || SimpleSorting(container, sortingData, result.items);
  result.hashCode = GetHashCodeForSortingResult(result.items);
  if (result.success) {
    kLog.Info("Successfully container sorting {ContainerId} in time: {ElapsedMilliseconds} ms", container.OwnerId(),
              stopwatch.WholeMilliseconds());
  } else {
    kLog.Error("Failed container sorting {ContainerId} in time: {ElapsedMilliseconds} ms", container.OwnerId(),
               stopwatch.WholeMilliseconds());
  }
  return result;
}

// Adds a number to a hash. Hashes are unsigned here, so that they may overflow, and sent as signed numbers.
static uint32_t Combine(uint32_t hash, uint32_t next) {
  // Multiplying before mixing in the next number makes their order count: 397 followed by 1 gives
  // 157609 ^ 1 = 157608.
  return (hash * 397) ^ next;
}

// The rotation comes last, so it changes just the lowest bit of the item's hash.
static uint32_t HashOf(const ItemInContainerInfo& info) {
  uint32_t hash = 397;
  hash = Combine(hash, static_cast<uint32_t>(std::hash<core::UniqueId>()(info.Item->Id())));
  hash = Combine(hash, static_cast<uint32_t>(HashOf(info.Position)));
  return Combine(hash, info.IsRotated ? 1 : 0);
}

// Depends on the order of the list as well as on the places, so results only compare well if both
// were built in the same order.
int32_t ItemsContainerSorter::GetHashCodeForSortingResult(std::span<const ItemInContainerInfo> sortingResult) {
  uint32_t hash = 397;
  for (const ItemInContainerInfo& info : sortingResult) hash = Combine(hash, HashOf(info));
  return static_cast<int32_t>(hash);
}

void SortingData::Describe(engine::TypeBuilder<SortingData>& t) {
  t.Field("SortBySize", &SortingData::SortBySize).Key(0);
  t.Field("SortById", &SortingData::SortById).Key(1);
  t.Field("SortByCategory", &SortingData::SortByCategory).Key(2);
}

}  // namespace items
