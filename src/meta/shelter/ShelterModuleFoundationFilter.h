#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "items/model/IItemsFilter.h"

namespace meta {

// Accepts a shelter module on that foundation, by the module's level. Refuses all other items. A missing minimum or
// maximum level is no limit.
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
