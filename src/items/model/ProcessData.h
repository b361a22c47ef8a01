#pragma once

#include <cstdint>
#include <memory>

#include "engine/types/TypeInfo.h"

namespace items {

class AbstractItemOperation;

// A process that an item runs for a while, such as crafting. Durations are in seconds.
struct ProcessData {
  ENGINE_RECORD(ProcessData)
  uint16_t ProcessTypeIndex = 0;  // the index of the process in the item's template
  float Duration = 0;
  float DurationLeft = 0;
  std::shared_ptr<AbstractItemOperation> GetResultOperation;  // runs when the process ends
};

}  // namespace items
