#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"

// Filters for data of an item's template.
namespace items {

// The base of filters that compare a value of the item with a list. WithNone accepts items with a value that isn't in
// the list; items without a value are rejected under every policy.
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

// For the caliber of a magazine, a firearm or a cartridge.
class ItemCaliberFilter final : public ItemValueFilter {
 public:
  ENGINE_TYPE(ItemCaliberFilter)
  ItemCaliberFilter() = default;
  ItemCaliberFilter(FilterPolicy filterPolicy, std::vector<int32_t> caliberTypes)
      : ItemValueFilter(filterPolicy, std::move(caliberTypes)) {}

 private:
  std::optional<int32_t> ValueOf(const Item& item) const override;
};

// For the type of a firearm or a melee weapon.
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

// Whether the item's template is in the list. Also accepts the templates themselves.
class ItemTemplateIdFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(ItemTemplateIdFilter)
  ItemTemplateIdFilter() = default;
  ItemTemplateIdFilter(FilterPolicy filterPolicy, std::vector<core::UniqueId> templateIds)
      : _filterPolicy(filterPolicy), _templateIds(std::move(templateIds)) {}

  std::span<const core::UniqueId> TemplateIds() const { return _templateIds; }

  using IItemsFilter::IsCompatible;
  // With WithAll and more than one id, rejects every item.
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<core::UniqueId> _templateIds;
};

}  // namespace items
