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

// An entry of a string table: by its id, or by its key when the id is 0.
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
  std::string code;      // "en", as tables name it
  std::string culture;   // "en-US", for numbers and dates
  std::string fallback;  // code of the language whose texts stand in for missing ones; empty for none
};

struct StringTable;
struct LocalizationSettings;

// The texts of the game in every language, and the language that is selected. All of it lies in the packaged folder:
// "Localization/<table>.json", read when first asked (preload what a screen needs), and "Localization/settings.json"
// with the languages and the groups of variables that every text can show, as {global.account-level}. Main thread,
// except where told otherwise.
class StringTables {
 public:
  static StringTables& Shared();

  StringTables();
  ~StringTables();

  // Reads the settings and selects the language that is stored as "selected-locale" among the key-values, else the
  // system's, else the first. Once for a packaged folder: later calls wait for the same.
  Task<> Initialize();

  const std::vector<Language>& Languages() const { return _languages; }
  // The index of the selected one.
  int Selected() const { return _selected; }
  // Its culture becomes the current one. Throws when there is no such language.
  void Select(int index);

  // Any thread.
  std::vector<std::string> TableNames() const;
  Task<> Preload(std::string table);
  std::vector<int64_t> EntryIds(const std::string& table);
  // In that language, holes and all; nothing when it isn't there.
  std::optional<std::string> Find(const std::string& table, const EntryReference& entry, const std::string& language);

  // In the selected language or one that stands in for it, holes filled; "table/entry" when there is none, which is
  // logged once.
  std::string Text(const std::string& table, const EntryReference& entry, const ISmartSource& values);
  // Null when there is no such group.
  VariableList* Group(std::string_view name) const;
  SmartFormat& Formatter() { return _formatter; }

  // Called when the language or a variable of a group changes.
  [[nodiscard]] Subscription OnChanged(std::function<void()> handler) { return _changed.Subscribe(std::move(handler)); }

 private:
  using Table = std::shared_ptr<const StringTable>;

  Task<> ReadSettings(std::string folder);
  void Apply(const LocalizationSettings& settings);
  int FirstLanguage() const;
  // Null when it hasn't been read.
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
  std::set<std::string> _reported;  // missing entries

  mutable std::mutex _mutex;
  std::map<std::string, Table> _tables;
};

}  // namespace engine
