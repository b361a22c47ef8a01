#pragma once

#include <cstdint>
#include <optional>

#include "engine/types/TypeInfo.h"

namespace items {

// A component by which an item wears and is repaired.
class IRepairableComponent {
 public:
  ENGINE_INTERFACE(IRepairableComponent)
  virtual bool IsIrreparable() const = 0;
  virtual bool IsBroken() const = 0;
  virtual void Repair(float value) = 0;
  virtual bool CanBeRepaired(float restoreAmount) const = 0;
  // What is shown for it, from 0 for perfect to 5 for broken. Nothing for what doesn't wear.
  virtual std::optional<int32_t> GetConditionStateId() const = 0;
};

}  // namespace items
