#pragma once

#include <optional>
#include <vector>

#include "items/model/BodyPartState.h"
#include "items/model/IItemsFilter.h"
#include "items/model/ItemStatusId.h"

// Filters for the state of an item. They reject items without the needed component under every policy.
namespace items {

class StatusesComponent;

// The base of filters for status flags: the item has all, any or none of them.
class ItemStatusesFilter : public IItemsFilter {
 public:
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const final;

 protected:
  virtual ItemStatusId StatusesOf(const StatusesComponent& component) const = 0;

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  ItemStatusId _statuses = ItemStatusId::None;
};

// Checks the item's own statuses.
class ItemSelfStatusesFilter final : public ItemStatusesFilter {
 public:
  ENGINE_TYPE(ItemSelfStatusesFilter)
 private:
  ItemStatusId StatusesOf(const StatusesComponent& component) const override;
};

// Checks the statuses of the item together with those of its content.
class ItemCompositeStatusesFilter final : public ItemStatusesFilter {
 public:
  ENGINE_TYPE(ItemCompositeStatusesFilter)
 private:
  ItemStatusId StatusesOf(const StatusesComponent& component) const override;
};

// Whether the item and all of its content is mint. Shops show the player a message when this filter rejects an item.
class ItemMintFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemMintFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
};

// Bounds are inclusive. They are ignored if the filter asks for a perfect condition, or for an imperfect one.
class ItemConditionFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemConditionFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<bool> _perfectCondition;
  std::optional<float> _minCondition;
  std::optional<float> _maxCondition;
};

// Bounds are inclusive fractions of the maximum durability: 1 is full.
class DurabilityFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(DurabilityFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<float> _minDurabilityPercent;
  std::optional<float> _maxDurabilityPercent;
};

// Whether a body part has all, any or none of the listed statuses. The status Normal never matches.
class BodyPartStatusFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(BodyPartStatusFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<BodyPartStatus> _statuses;
};

}  // namespace items
