/*
 * Reads the localization files and makes the entries of a table searchable. The Describe methods
 * list the fields of the records that ReadFile gets from JSON. A missing or invalid file is logged
 * and replaced by default values, so callers of both Read functions need no check for failure. A
 * table doesn't change once it is built, so several threads can search it without a lock.
 */
#include "engine/locale/StringTable.h"

#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("StringTables");

template <class T>
std::optional<T> ReadFile(const std::string& folder, const std::string& name) {
  const std::string path = "Localization/" + name + ".json";
  const std::optional<std::string> text = ReadText(folder, path);
  try {
    if (text) return FromJson<T>(*text, JsonOptions::Plain());
    kLog.Error("There is no file {File}", path);
  } catch (const JsonError& e) {
    kLog.Error(e, "Can't read {File}", path);
  }
  return std::nullopt;
}

}  // namespace

void Language::Describe(TypeBuilder<Language>& t) {
  t.Field("code", &Language::code);
  t.Field("culture", &Language::culture);
  t.Field("fallback", &Language::fallback);
}

void StringEntry::Describe(TypeBuilder<StringEntry>& t) {
  t.Field("id", &StringEntry::id);
  t.Field("key", &StringEntry::key);
  t.Field("texts", &StringEntry::texts);
}

void StringTableFile::Describe(TypeBuilder<StringTableFile>& t) {
  t.Field("entries", &StringTableFile::entries);
}

void VariableSetting::Describe(TypeBuilder<VariableSetting>& t) {
  t.Field("name", &VariableSetting::name);
  t.Field("kind", &VariableSetting::kind);
}

void VariableGroupSetting::Describe(TypeBuilder<VariableGroupSetting>& t) {
  t.Field("name", &VariableGroupSetting::name);
  t.Field("variables", &VariableGroupSetting::variables);
}

void LocalizationSettings::Describe(TypeBuilder<LocalizationSettings>& t) {
  t.Field("languages", &LocalizationSettings::languages);
  t.Field("groups", &LocalizationSettings::groups);
}

LocalizationSettings LocalizationSettings::Read(const std::string& folder) {
  LocalizationSettings settings = ReadFile<LocalizationSettings>(folder, "settings").value_or(LocalizationSettings());
  // The list is never empty after this, so StringTables can count on index 0. The empty fallback
  // ends its search for a text.
  if (settings.languages.empty()) settings.languages.push_back({"en", "en-US", {}});
  return settings;
}

std::shared_ptr<const StringTable> StringTable::Read(const std::string& folder, const std::string& name) {
  StringTableFile file = ReadFile<StringTableFile>(folder, name).value_or(StringTableFile());
  return std::make_shared<const StringTable>(std::move(file.entries));
}

StringTable::StringTable(std::vector<StringEntry> list) : entries(std::move(list)) {
  // The maps point into `entries`, and the keys in _byKey are views of its strings, so the vector
  // must stay as it is from here on. Of two entries with the same id or key, emplace keeps the
  // first.
  for (const StringEntry& entry : entries) {
    _byId.emplace(entry.id, &entry);
    _byKey.emplace(entry.key, &entry);
  }
}

const StringEntry* StringTable::Find(const EntryReference& entry) const {
  // The id decides alone: when the table doesn't have it, the key isn't tried.
  if (entry.id) {
    const auto found = _byId.find(entry.id);
    return found == _byId.end() ? nullptr : found->second;
  }
  const auto found = _byKey.find(entry.key);
  return found == _byKey.end() ? nullptr : found->second;
}

}  // namespace engine
