#pragma once

#include <cstdint>
#include <set>
#include <utility>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "engine/tasks/Task.h"

namespace core {
class ConfigVarManager;
}

namespace ai {

// Chooses names for bots, which are translated for each player.
class BotNameFactory {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  // Reads the names before there is a raid, whose start would have to wait for them.
  static engine::Task<> PreloadNames();

  BotNameFactory();

  // False, without names, when the tables have no entries. The same name comes again only when all are taken.
  bool TryCreateName(core::LocalizedReference& firstName, core::LocalizedReference& lastName);

 private:
  // The ids of the entries in the string tables. Empty when there is no such table.
  std::vector<int64_t> _firstNames;
  std::vector<int64_t> _lastNames;
  std::set<std::pair<int64_t, int64_t>> _taken;
};

}  // namespace ai
