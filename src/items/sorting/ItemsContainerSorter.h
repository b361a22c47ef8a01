#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/types/TypeInfo.h"
#include "items/model/IItemsContainer.h"

namespace items {

// The sorting that the player has chosen.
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
  bool IsRotated = false;  // relative to the item's own size, not to its previous rotation
};

// Calculates new places for the items of a grid, without moving them: an operation does that on the client first, then
// on the authority, which compares the hashes. So the result has to be the same on every machine: nothing here depends
// on time, random numbers or the standard library's sorting, and the amount of work is limited.
class ItemsContainerSorter {
 public:
  struct Result {
    bool success = false;
    std::vector<ItemInContainerInfo> items;  // the items that found a place, even without success
    int32_t hashCode = 0;                    // 0 for an empty container
  };

  // Packs the items tightly, or if that fails, row by row.
  static Result TrySortContainer(const IItemsContainer& container, const SortingData& sortingData);
  static int32_t GetHashCodeForSortingResult(std::span<const ItemInContainerInfo> sortingResult);
};

}  // namespace items
