#pragma once

#include <unordered_map>
#include <vector>

#include "core/values/UniqueId.h"

namespace meta {

// An area of the shelter through which the player walks.
class IShelterBlock {
 public:
  virtual ~IShelterBlock() = default;
  // The foundations of its modules.
  virtual const std::vector<core::UniqueId>& GetModuleUniqueIds() const = 0;
};

// Blocks by the foundations of their modules.
using ShelterBlockMap = std::unordered_map<core::UniqueId, const IShelterBlock*>;

}  // namespace meta
