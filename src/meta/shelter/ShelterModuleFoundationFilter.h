#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/filters/IItemsFilter.h"

namespace meta {

// Whether a module of the shelter stands at one of these levels. All other items, and other modules, fail in every
// case.
class ShelterModuleFoundationFilter final : public items::IItemsFilter {
 public:
  ENGINE_TYPE(ShelterModuleFoundationFilter)
  const core::UniqueId& ShelterModuleFoundationId() const { return _shelterModuleFoundationId; }
  std::optional<int32_t> MinModuleLevel() const { return _minModuleLevel; }
  std::optional<int32_t> MaxModuleLevel() const { return _maxModuleLevel; }

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const items::Item& item) const override;

 private:
  items::FilterPolicy _filterPolicy = items::FilterPolicy::WithAll;
  core::UniqueId _shelterModuleFoundationId;
  std::optional<int32_t> _minModuleLevel;
  std::optional<int32_t> _maxModuleLevel;
};

}  // namespace meta
