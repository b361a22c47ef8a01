#pragma once

#include <cstdint>
#include <memory>

namespace engine {

// Where the renderer keeps its own copy of a texture or mesh; nobody else looks at it. The copy may end on any thread.
struct DeviceSlot {
  std::shared_ptr<void> copy;
  uint32_t version = 0;  // of the data that the copy shows
};

}  // namespace engine
