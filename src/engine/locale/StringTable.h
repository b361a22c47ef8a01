#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/locale/StringTables.h"

// The files in the folder "Localization".
namespace engine {

struct StringEntry {
  ENGINE_RECORD(StringEntry)
  int64_t id = 0;
  std::string key;
  OrderedMap<std::string, std::string> texts;  // by language code
};

struct StringTableFile {
  ENGINE_RECORD(StringTableFile)
  std::vector<StringEntry> entries;
};

struct VariableSetting {
  ENGINE_RECORD(VariableSetting)
  std::string name;
  std::string kind;  // "text", "bool", "int", "long" or "float"
};

struct VariableGroupSetting {
  ENGINE_RECORD(VariableGroupSetting)
  std::string name;
  std::vector<VariableSetting> variables;
};

struct LocalizationSettings {
  ENGINE_RECORD(LocalizationSettings)
  std::vector<Language> languages;
  std::vector<VariableGroupSetting> groups;

  // Returns only English, with a log entry, when the file is missing or invalid.
  static LocalizationSettings Read(const std::string& folder);
};

// A string table, whose entries can be found by id and by key.
struct StringTable {
  explicit StringTable(std::vector<StringEntry> list);
  // Returns an empty table, with a log entry, when the file is missing or invalid.
  static std::shared_ptr<const StringTable> Read(const std::string& folder, const std::string& name);

  const StringEntry* Find(const EntryReference& entry) const;

  const std::vector<StringEntry> entries;

 private:
  std::unordered_map<int64_t, const StringEntry*> _byId;
  std::unordered_map<std::string_view, const StringEntry*> _byKey;
};

}  // namespace engine
