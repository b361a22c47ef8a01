#pragma once

#include <cstdint>
#include <optional>

#include "engine/types/TypeInfo.h"

namespace items {

// A component with the wear of an item, which can be repaired.
class IRepairableComponent {
 public:
  ENGINE_INTERFACE(IRepairableComponent)
  virtual bool IsIrreparable() const = 0;
  virtual bool IsBroken() const = 0;
  virtual void Repair(float value) = 0;
  virtual bool CanBeRepaired(float restoreAmount) const = 0;
  // The condition to show, from 0 for perfect to 5 for broken. Nothing for items that don't wear.
  virtual std::optional<int32_t> GetConditionStateId() const = 0;
};

}  // namespace items
