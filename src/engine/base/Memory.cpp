/*
 * Sets glibc's malloc thresholds to 32 and 64 MiB; elsewhere does nothing.
 */
#include "engine/base/Memory.h"

#include <malloc.h>

namespace engine {

void KeepFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
#endif
}

}  // namespace engine
