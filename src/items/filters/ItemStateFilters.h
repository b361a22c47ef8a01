#pragma once

#include <optional>
#include <vector>

#include "items/damage/BodyPartState.h"
#include "items/filters/IItemsFilter.h"
#include "items/model/ItemStatusId.h"

// Filters for the state that an item is in. An item without the component in question fails in every case.
namespace items {

class StatusesComponent;

// The base of those for status flags: all, any or none of them.
class ItemStatusesFilter : public IItemsFilter {
 public:
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const final;

 protected:
  virtual ItemStatusId StatusesOf(const StatusesComponent& component) const = 0;

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  ItemStatusId _statuses = ItemStatusId::None;
};

// The item's own.
class ItemSelfStatusesFilter final : public ItemStatusesFilter {
 public:
  ENGINE_TYPE(ItemSelfStatusesFilter)
 private:
  ItemStatusId StatusesOf(const StatusesComponent& component) const override;
};

// With what is inside.
class ItemCompositeStatusesFilter final : public ItemStatusesFilter {
 public:
  ENGINE_TYPE(ItemCompositeStatusesFilter)
 private:
  ItemStatusId StatusesOf(const StatusesComponent& component) const override;
};

// Whether the item and everything inside it is mint. Shops tell the player when this one is in the way.
class ItemMintFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemMintFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
};

// Bounds are inclusive. They don't count when it is asked for a perfect condition, or for none.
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

// Bounds are inclusive parts of the maximum: 1 is full.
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

// All, any or none of the listed statuses. Nothing ever has the status Normal.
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
