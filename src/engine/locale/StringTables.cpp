/*
 * Holds the languages, tables and variable groups of the game, and finds the text to show.
 * Initialize has the settings read, and Apply then fills the groups and selects a language, which
 * raises _changed. Text goes from the selected language through its fallbacks: Find gets the table
 * from memory or else from its file, and the formatter fills in the values. The mutex guards only
 * _tables; the other members rely on the main thread.
 */
#include "engine/locale/StringTables.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/files/KeyValues.h"
#include "engine/locale/SmartExtensions.h"
#include "engine/locale/StringTable.h"
#include "engine/log/Log.h"
#include "engine/platform/Platform.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("StringTables");

std::shared_ptr<LocalizedVariable> MakeVariable(const std::string& kind) {
  if (kind == "text") return std::make_shared<StringVariable>();
  if (kind == "bool") return std::make_shared<BoolVariable>();
  if (kind == "int") return std::make_shared<IntVariable>();
  if (kind == "long") return std::make_shared<LongVariable>();
  if (kind == "float") return std::make_shared<FloatVariable>();
  return nullptr;
}

}  // namespace

StringTables& StringTables::Shared() {
  static StringTables& tables = *new StringTables();  // never destroyed
  return tables;
}

StringTables::StringTables() {
  // The extensions only store the reference here, so it doesn't matter that this object is still
  // being built. Groups take two selectors and links three, so the two sources never compete.
  _formatter.AddSource(std::make_unique<VariableGroupSource>(*this));
  _formatter.AddSource(std::make_unique<LocalizationLinkSource>(*this));
  _formatter.AddFormatter(std::make_unique<KiloFormatter>());
  _formatter.AddFormatter(std::make_unique<PluralFormatter>(*this));
}

StringTables::~StringTables() = default;

Task<> StringTables::Initialize() {
  if (_folder != PackagedFolder()) {
    // Set before the reading starts, so that a second call gets the same task instead of reading
    // again.
    _folder = PackagedFolder();
    std::unique_lock lock(_mutex);
    _tables.clear();
    // Applying the settings runs the handlers of _changed, and these may look up texts, which
    // locks the mutex again. It must be free by then.
    lock.unlock();
    _initializing = ReadSettings(_folder);
  }
  return _initializing;
}

Task<> StringTables::ReadSettings(std::string folder) {
  const Task<LocalizationSettings> reading =
      RunLong("languages", [folder] { return LocalizationSettings::Read(folder); });
  Apply(co_await reading);
}

void StringTables::Apply(const LocalizationSettings& settings) {
  _languages = settings.languages;
  for (const VariableGroupSetting& group : settings.groups) {
    auto variables = std::make_unique<VariableList>([this] { _changed.Raise(); });
    for (const VariableSetting& setting : group.variables) {
      if (std::shared_ptr<LocalizedVariable> variable = MakeVariable(setting.kind)) {
        variables->Set(setting.name, std::move(variable));
      } else {
        kLog.Error("Variable {Name} is of no known kind ({Kind})", setting.name, setting.kind);
      }
    }
    _groups.Set(group.name, std::move(variables));
  }
  Select(FirstLanguage());
}

// Tries each wanted name on all languages before the next name. With nothing stored, the system
// language "de-AT" and the languages "en" and "de", the full name matches nothing, but the
// shortened "de" gives 1. An empty name is skipped, or it would match a language without a
// culture.
int StringTables::FirstLanguage() const {
  const std::string system = SystemLanguage();
  for (const std::string& wanted :
       {KeyValues::Shared().GetText("selected-locale"), system, system.substr(0, system.find('-'))})
    for (size_t i = 0; i < _languages.size(); ++i)
      if (!wanted.empty() && (_languages[i].code == wanted || _languages[i].culture == wanted))
        return static_cast<int>(i);
  return 0;
}

void StringTables::Select(int index) {
  if (index < 0 || static_cast<size_t>(index) >= _languages.size()) throw OutOfRange("index");
  // Language and culture are both set before the event, because its handlers may ask for texts
  // with numbers in them.
  _selected = index;
  Culture::SetCurrent(Culture::Find(_languages[static_cast<size_t>(index)].culture));
  _changed.Raise();
}

std::vector<std::string> StringTables::TableNames() const {
  std::vector<std::string> names;
  std::error_code ignored;
  for (const auto& file : std::filesystem::directory_iterator(PackagedFolder() + "/Localization", ignored))
    if (const auto name = file.path().stem();
        file.path().extension() == ".json" && name != "settings" && !name.has_extension())  // no "Texts.asset.json"
      names.push_back(name);
  std::sort(names.begin(), names.end());
  return names;
}

Task<> StringTables::Preload(std::string table) {
  if (FindTable(table)) co_return;
  const Task<Table> reading =
      RunLong("texts", [folder = PackagedFolder(), table] { return StringTable::Read(folder, table); });
  // Two calls for one table may both read the file; both then end up with the table that was kept
  // first.
  Keep(table, co_await reading);
}

std::vector<int64_t> StringTables::EntryIds(const std::string& table) {
  std::vector<int64_t> ids;
  for (const StringEntry& entry : GetTable(table)->entries) ids.push_back(entry.id);
  return ids;
}

std::optional<std::string> StringTables::Find(const std::string& table, const EntryReference& entry,
                                              const std::string& language) {
  // Keeps the table alive while the pointers below are in use, even if Initialize empties _tables
  // meanwhile.
  const Table held = GetTable(table);
  const StringEntry* found = held->Find(entry);
  const std::string* text = found ? found->texts.Find(language) : nullptr;
  return text ? std::optional(*text) : std::nullopt;
}

std::string StringTables::Text(const std::string& table, const EntryReference& entry, const ISmartSource& values) {
  if (_languages.empty()) {
    kLog.Warn("A text was asked for before the languages were read");
    // Reads on the calling thread, so that there is a language to index below.
    Apply(LocalizationSettings::Read(PackagedFolder()));
  }
  std::string language = _languages[static_cast<size_t>(_selected)].code;
  // Tries each language at most once, so that circles of fallbacks end.
  for (size_t tries = 0; tries < _languages.size() && !language.empty(); ++tries) {
    // If "de-AT" falls back to "de" and that to "en", a text that exists only in English is found
    // on the third try.
    if (const std::optional<std::string> text = Find(table, entry, language)) return _formatter.Format(*text, values);
    const auto found = std::find_if(_languages.begin(), _languages.end(),
                                    [&](const Language& candidate) { return candidate.code == language; });
    language = found == _languages.end() ? std::string() : found->fallback;
  }
  std::string reference = table + "/" + entry.ToString();
  if (_reported.insert(reference).second) kLog.Error("There is no text {Entry}", reference);
  return reference;
}

VariableList* StringTables::Group(std::string_view name) const {
  const auto* group = _groups.Find(name);
  return group ? group->get() : nullptr;
}

StringTables::Table StringTables::FindTable(const std::string& name) const {
  std::lock_guard lock(_mutex);
  const auto found = _tables.find(name);
  // The pointer is copied under the lock, so the caller can go on using the table after it.
  return found == _tables.end() ? nullptr : found->second;
}

StringTables::Table StringTables::GetTable(const std::string& name) {
  if (Table table = FindTable(name)) return table;
  kLog.Warn("Table {Table} was not preloaded", name);
  // The file is read without the lock, so other threads can get their tables meanwhile. A table
  // that couldn't be read is kept as an empty one, and isn't read again until Initialize sees
  // another folder.
  return Keep(name, StringTable::Read(PackagedFolder(), name));
}

StringTables::Table StringTables::Keep(const std::string& name, Table table) {
  std::lock_guard lock(_mutex);
  return _tables.emplace(name, std::move(table)).first->second;  // another thread may have been faster
}

}  // namespace engine
