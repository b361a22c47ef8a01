#pragma once

#include <cstdint>
#include <memory>

namespace engine {

// The renderer's own copy of a texture or mesh; other code doesn't use it. The copy may be destroyed on any thread.
struct DeviceSlot {
  std::shared_ptr<void> copy;
  uint32_t version = 0;  // the version of the copied data
};

}  // namespace engine
