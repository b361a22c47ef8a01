#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/filters/IItemsFilter.h"

// Filters for what an item is by its template.
namespace items {

// The base of filters with a list of values, one of which an item may have. WithNone passes items with another value;
// items without any fail in every case.
class ItemValueFilter : public IItemsFilter {
 public:
  ItemValueFilter() = default;
  ItemValueFilter(FilterPolicy filterPolicy, std::vector<int32_t> values);

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const final;

 protected:
  virtual std::optional<int32_t> ValueOf(const Item& item) const = 0;

  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<int32_t> _values;
};

class ItemCategoryFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(ItemCategoryFilter)
  ItemCategoryFilter() = default;
  explicit ItemCategoryFilter(std::vector<int32_t> itemCategoryIds)
      : ItemValueFilter(FilterPolicy::WithAll, std::move(itemCategoryIds)) {}

 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

class ItemSubCategoryFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(ItemSubCategoryFilter)
 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

class BodyPartIdFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(BodyPartIdFilter)
 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

// Of a magazine, a firearm or a cartridge.
class ItemCaliberFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(ItemCaliberFilter)
  ItemCaliberFilter() = default;
  ItemCaliberFilter(FilterPolicy filterPolicy, std::vector<int32_t> caliberTypes)
      : ItemValueFilter(filterPolicy, std::move(caliberTypes)) {}

 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

// Of a firearm or a melee weapon.
class ItemWeaponTypeFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(ItemWeaponTypeFilter)
 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

// Whether the item has the listed tags: all, any or none of them.
class ItemTagFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemTagFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<int32_t> _tagList;
};

// Templates pass for themselves.
class ItemTemplateIdFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemTemplateIdFilter)
  ItemTemplateIdFilter() = default;
  ItemTemplateIdFilter(FilterPolicy filterPolicy, std::vector<core::UniqueId> templateIds)
      : _filterPolicy(filterPolicy), _templateIds(std::move(templateIds)) {}

  std::span<const core::UniqueId> TemplateIds() const { return _templateIds; }

  using IItemsFilter::IsCompatible;
  // With WithAll and two ids nothing passes.
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<core::UniqueId> _templateIds;
};

}  // namespace items
