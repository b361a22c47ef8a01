#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/types/TypeInfo.h"
#include "items/containers/IItemsContainer.h"

namespace items {

// The player's choice.
struct SortingData {
  ENGINE_RECORD(SortingData)
  bool SortBySize = false;  // larger ones first
  bool SortById = false;
  bool SortByCategory = false;

  static SortingData CreateDefault() { return {true, true, true}; }
};

struct ItemInContainerInfo {
  items::Item* Item = nullptr;
  Cell Position;
  bool IsRotated = false;  // against the item's own size, however it lay before
};

// Arranges the items of a grid anew. It only says where everything would go: the operation that applies it runs on the
// client first and then on the authority, which compares the hashes. So everything here gives the same on each machine,
// and ends after the same amount of work: nothing depends on time, chance or the standard library's sorting.
class ItemsContainerSorter {
 public:
  struct Result {
    bool success = false;
    std::vector<ItemInContainerInfo> items;  // those that found a place, also without success
    int32_t hashCode = 0;                    // 0 for an empty container
  };

  // Packs tightly if that works out, else simply row by row.
  static Result TrySortContainer(const IItemsContainer& container, const SortingData& sortingData);
  static int32_t GetHashCodeForSortingResult(std::span<const ItemInContainerInfo> sortingResult);
};

}  // namespace items
