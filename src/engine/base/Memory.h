#pragma once

namespace engine {

// Has the allocator keep some of the memory that the program frees, instead of handing it to the system and asking for
// it again. For the start of a program.
void KeepFreedMemory();

}  // namespace engine
