#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/attributes/AttributeId.h"
#include "items/model/IItemsFilter.h"

// Filters for the attributes of the item that represents the account. They reject all other items under every policy.
namespace items {

// Accepts a switch that is on, or a number within inclusive bounds. A missing attribute counts as off and as 0.
class AttributeFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(AttributeFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::optional<float> _minAttributeValue;
  std::optional<float> _maxAttributeValue;
  AttributeId _attributeId{};
  bool _isBooleanValue = false;
};

// Whether all, any or none of the listed modifications apply now.
class AttributeModifierFilter final : public IItemsFilter {
 public:
  ENGINE_TYPE(AttributeModifierFilter)
  using IItemsFilter::IsCompatible;
  bool IsCompatible(const Item& item) const override;

 private:
  FilterPolicy _filterPolicy = FilterPolicy::WithAll;
  std::vector<int32_t> _attributeModificationIds;
};

}  // namespace items
