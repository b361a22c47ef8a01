#pragma once

#include <vector>

#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "meta/state/CraftBench.h"

namespace meta {

// The account has taken crafted items from a bench.
class ItemsCraftedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ItemsCraftedEventArgs)
  ItemsCraftedEventArgs(const core::UniqueId& accountId, std::vector<core::UniqueId> craftedItemIds)
      : AccountId(accountId), CraftedItemIds(std::move(craftedItemIds)) {}
  core::UniqueId AccountId;
  std::vector<core::UniqueId> CraftedItemIds;
};

// A cheat has finished all crafts.
class CraftBenchesChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CraftBenchesChangedEventArgs)
  std::vector<CraftBenchDto> BenchesInProgress;  // all benches in progress
};

// --- For the client's screens

// All benches were replaced.
class CraftBenchesInitializedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CraftBenchesInitializedEventArgs)
};

class CraftBenchUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(CraftBenchUpdatedEventArgs)
  explicit CraftBenchUpdatedEventArgs(const core::UniqueId& craftBenchId) : CraftBenchId(craftBenchId) {}
  core::UniqueId CraftBenchId;
};

}  // namespace meta
