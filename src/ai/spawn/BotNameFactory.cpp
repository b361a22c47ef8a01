/*
 * Gives bots random pairs of first and last names as references to string table entries, so no
 * translated text is handled here. RegisterConfigVars has to run first, because both PreloadNames
 * and the constructor read the table names from the config variables it sets up. The constructor
 * then loads the entry ids once, and TryCreateName draws from them and remembers the pairs in use.
 */
#include "ai/spawn/BotNameFactory.h"

#include <algorithm>
#include <string>

#include "core/config/ConfigVarManager.h"
#include "core/random/RandomUtils.h"
#include "engine/locale/StringTables.h"
#include "engine/log/Log.h"

namespace ai {

namespace {

const engine::Logger kLog = engine::Logger::Get("BotNameFactory");

core::ConfigVar* _firstNameTable;
core::ConfigVar* _lastNameTable;

// Looks for the table among the known names before asking for its entries. An unknown table and
// one without entries end the same way: an error in the log and an empty list.
std::vector<int64_t> LoadNames(const std::string& table) {
  engine::StringTables& tables = engine::StringTables::Shared();
  std::vector<int64_t> names;
  const std::vector<std::string> known = tables.TableNames();
  if (std::ranges::find(known, table) != known.end()) names = tables.EntryIds(table);
  if (names.empty()) kLog.Error("Incorrect table with bot first name (tableReference={tableReference})", table);
  return names;
}

// The list must not be empty, which TryCreateName checks before it draws.
int64_t Draw(const std::vector<int64_t>& names) {
  return names[static_cast<size_t>(core::RandomUtils::Next(static_cast<int32_t>(names.size())))];
}

}  // namespace

void BotNameFactory::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_firstNameTable, {"localization.table_reference.bot_first_name", "BotFirstName",
                                           "Table name for bot first name"});
  vars.RegisterConfigVar(_lastNameTable,
                         {"localization.table_reference.bot_last_name", "BotLastName", "Table name for bot last name"});
}

engine::Task<> BotNameFactory::PreloadNames() {
  for (const core::ConfigVar* table : {_firstNameTable, _lastNameTable})
    co_await engine::StringTables::Shared().Preload(table->Value());
}

BotNameFactory::BotNameFactory()
    : _firstNames(LoadNames(_firstNameTable->Value())), _lastNames(LoadNames(_lastNameTable->Value())) {}

bool BotNameFactory::TryCreateName(core::LocalizedReference& firstName, core::LocalizedReference& lastName) {
  firstName = lastName = {};
  if (_firstNames.empty() || _lastNames.empty()) return false;
  // With 3 first and 2 last names there are 6 pairs, so the seventh call starts over. Without this
  // the loop below would never end once all pairs are taken. It counts on ids being distinct
  // within a table.
  if (_taken.size() == _firstNames.size() * _lastNames.size()) _taken.clear();
  std::pair<int64_t, int64_t> name;
  // Draws again until the pair is new; insert reports false for a pair that is already taken.
  // Single names may repeat, only the combination is unique.
  do {
    name = {Draw(_firstNames), Draw(_lastNames)};
  } while (!_taken.insert(name).second);
  firstName = {_firstNameTable->Value(), name.first};
  lastName = {_lastNameTable->Value(), name.second};
  return true;
}

}  // namespace ai
