#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/types/TypeInfo.h"
#include "items/account/AccountCounters.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace items {

// A reward for a quest, a purchase or a day of an event, as design data describes it. The code that gives the reward
// handles each class.
class IRewardData {
 public:
  ENGINE_INTERFACE(IRewardData)
};

using RewardDataPtr = std::shared_ptr<const IRewardData>;

// Items that are sent together in one letter.
class ItemsRewardData final : public IRewardData {
 public:
  ENGINE_TYPE(ItemsRewardData)
  std::vector<ItemWithOptionalContainer> ItemRewards;
  std::vector<core::UniqueId> ItemPresetRewards;
};

class ExperiencePointsRewardData final : public IRewardData {
 public:
  ENGINE_TYPE(ExperiencePointsRewardData)
  int32_t ExperiencePoints = 0;
};

// Raises counters of the account to these values.
class CounterRewardData final : public IRewardData {
 public:
  ENGINE_TYPE(CounterRewardData)
  struct Counter {
    ENGINE_RECORD(Counter)
    CounterType Key = CounterType::SessionNumber;
    int32_t Value = 0;
  };
  std::vector<Counter> Counters;
};

// Adds a page to the inventory.
class InventoryPagesRewardData final : public IRewardData {
 public:
  ENGINE_TYPE(InventoryPagesRewardData)
  core::UniqueId PageTemplateId;
};

// Replaces the account's safe stash.
class SafeStashRewardData final : public IRewardData {
 public:
  ENGINE_TYPE(SafeStashRewardData)
  core::UniqueId SafeStashTemplateId;
};

}  // namespace items
