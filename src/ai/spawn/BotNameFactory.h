#pragma once

#include <cstdint>
#include <vector>

#include "core/values/LocalizedReference.h"

namespace core {
class ConfigVarManager;
}

namespace ai {

// Names for bots, which everybody reads in their own language.
class BotNameFactory {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  BotNameFactory();

  // False, and no names, when there are none.
  bool TryCreateName(core::LocalizedReference& firstName, core::LocalizedReference& lastName) const;

 private:
  // Entries of their tables. Empty when there is no such table.
  std::vector<int64_t> _firstNames;
  std::vector<int64_t> _lastNames;
};

}  // namespace ai
