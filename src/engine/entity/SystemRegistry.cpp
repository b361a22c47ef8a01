/*
 * Keeps one entry for each system type, in order of first addition; the shared registry is made at
 * its first use.
 */
#include "engine/entity/SystemRegistry.h"

#include <algorithm>

namespace engine {

SystemRegistry& SystemRegistry::Shared() {
  static SystemRegistry registry;
  return registry;
}

void SystemRegistry::Add(const Entry& entry) {
  if (std::none_of(_entries.begin(), _entries.end(), [&](const Entry& known) { return known.type == entry.type; }))
    _entries.push_back(entry);
}

}  // namespace engine
