#pragma once

#include <cstdint>
#include <memory>

#include "engine/types/TypeInfo.h"

namespace items {

class AbstractItemOperation;

// Something that an item does by itself for a while, such as crafting. Durations are in seconds.
struct ProcessData {
  ENGINE_RECORD(ProcessData)
  uint16_t ProcessTypeIndex = 0;  // among the processes that the item's template describes
  float Duration = 0;
  float DurationLeft = 0;
  std::shared_ptr<AbstractItemOperation> GetResultOperation;  // is run at the end
};

}  // namespace items
