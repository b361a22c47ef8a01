#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/locale/SmartFormat.h"
#include "engine/locale/Variables.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeInfo.h"

namespace engine {

// Refers to an entry of a string table: by its id, or by its key when the id is 0.
struct EntryReference {
  int64_t id = 0;
  std::string key;

  EntryReference() = default;
  EntryReference(int64_t id) : id(id) {}
  EntryReference(const char* key) : key(key) {}
  EntryReference(std::string key) : key(std::move(key)) {}

  bool IsEmpty() const { return id == 0 && key.empty(); }
  std::string ToString() const { return id ? std::to_string(id) : key; }
};

struct Language {
  ENGINE_RECORD(Language)
  std::string code;      // the code in the string tables, such as "en"
  std::string culture;   // for numbers and dates, such as "en-US"
  std::string fallback;  // the code of the language that replaces missing texts; empty for none
};

struct StringTable;
struct LocalizationSettings;

// The texts of the game in all languages, and the selected language. The files are in the packaged folder:
// "Localization/<table>.json", read at the first use (preload the tables of a screen), and "Localization/settings.json"
// with the languages and the groups of variables for all texts, such as {global.account-level}. Main thread only,
// unless a comment says otherwise.
class StringTables {
 public:
  static StringTables& Shared();

  StringTables();
  ~StringTables();

  // Reads the settings and selects a language: the stored one ("selected-locale" in the key-values), else the system's,
  // else the first. Runs once for a packaged folder: later calls wait for the first.
  Task<> Initialize();

  const std::vector<Language>& Languages() const { return _languages; }
  // The index of the selected language.
  int Selected() const { return _selected; }
  // Also sets the current culture. Throws for an invalid index.
  void Select(int index);

  // Usable on any thread.
  std::vector<std::string> TableNames() const;
  Task<> Preload(std::string table);
  std::vector<int64_t> EntryIds(const std::string& table);
  // The text in that language, with its placeholders; nothing when it is missing.
  std::optional<std::string> Find(const std::string& table, const EntryReference& entry, const std::string& language);

  // The text in the selected language or its fallback, with all values; "table/entry", logged once, when there is none.
  std::string Text(const std::string& table, const EntryReference& entry, const ISmartSource& values);
  // Null for an unknown group.
  VariableList* Group(std::string_view name) const;

  // Called when the language or a variable of a group has changed.
  [[nodiscard]] Subscription OnChanged(std::function<void()> handler) { return _changed.Subscribe(std::move(handler)); }

 private:
  using Table = std::shared_ptr<const StringTable>;

  Task<> ReadSettings(std::string folder);
  void Apply(const LocalizationSettings& settings);
  int FirstLanguage() const;
  // Null for a table that wasn't read yet.
  Table FindTable(const std::string& name) const;
  Table GetTable(const std::string& name);
  Table Keep(const std::string& name, Table table);

  std::vector<Language> _languages;
  int _selected = 0;
  OrderedMap<std::string, std::unique_ptr<VariableList>> _groups;
  SmartFormat _formatter;
  Event<> _changed;
  Task<> _initializing;
  std::string _folder;
  std::set<std::string> _reported;  // missing entries that were logged

  mutable std::mutex _mutex;
  std::map<std::string, Table> _tables;
};

}  // namespace engine
