#pragma once

namespace engine {

// Makes the allocator keep some of the freed memory instead of returning it to the system. Call it at the start of the
// program.
void KeepFreedMemory();

}  // namespace engine
