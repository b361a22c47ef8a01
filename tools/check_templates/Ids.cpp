// Ids and texts that design data, scenes and screens name, and that nothing has.

#include <cstdio>
#include <filesystem>
#include <map>
#include <set>

#include "Design.h"
#include "core/values/UniqueId.h"
#include "engine/files/Files.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"

namespace {

namespace fs = std::filesystem;
using Kind = engine::JsonNode::Kind;

// Members whose value is the id of the object itself.
const std::set<std::string_view> kOwnIds = {"Id", "_id", "_stringId", "SlotId", "AccountId"};

struct Use {
  std::string file;
  std::string path;
};

// Gathers the ids that objects have and the ids and texts that are named, and compares them only
// in Report. The comparison has to wait until all files are added, since a file may name something
// that a later one has.
class Ids {
 public:
  void AddFile(const std::string& file, const engine::JsonNode& root) {
    // Only borrowed for the walk below; each Use that is kept gets a copy of the name.
    _file = &file;
    _isTable = file.starts_with("Repositories/");
    Walk(root, "", "");
  }
  void AddTexts(const std::string& table, const engine::JsonNode& root) {
    const std::optional<engine::JsonNode> entries = root.Find("entries");
    if (!entries) return;
    _tables.insert(table);
    for (const engine::JsonNode& entry : entries->Elements()) {
      const auto id = entry.Find("id");
      // Entries without an id are passed over, and so are those whose pair of table and id is new.
      // Only a repeated pair goes on to the message.
      if (!id || _texts.emplace(table, id->AsInt64().value_or(0)).second) continue;
      ++_repeatedTexts;
      std::printf("Localization/%s.json: several texts have the id %lld\n", table.c_str(),
                  static_cast<long long>(id->AsInt64().value_or(0)));
    }
  }
  int Report() const {
    int errors = _repeatedTexts;
    for (const auto& [id, use] : _usedIds) {
      if (_ownIds.contains(id)) continue;
      ++errors;
      std::printf("%s: nothing has the id %s (%s)\n", use.file.c_str(), id.c_str(), use.path.c_str());
    }
    for (const auto& [text, use] : _usedTexts) {
      if (_texts.contains(text)) continue;
      ++errors;
      std::printf("%s: the table %s has no text %lld (%s)\n", use.file.c_str(), text.first.c_str(),
                  static_cast<long long>(text.second), use.path.c_str());
    }
    return errors;
  }

 private:
  // The member is the name under which a value stands. Elements of a list keep the name of their
  // list, so ids in a list are judged by that name. The path is only for messages, as in
  // "[3].Items[0].Id".
  void Walk(const engine::JsonNode& node, std::string_view member, const std::string& path) {
    if (node.GetKind() == Kind::List) {
      int index = 0;
      for (const engine::JsonNode& element : node.Elements())
        Walk(element, member, path + '[' + std::to_string(index++) + ']');
    } else if (node.GetKind() == Kind::Object) {
      // True when the first "]" or "." is the last character: "[12]" is a row, "[12].Items[0]" is
      // not. An empty path passes too, since size() - 1 wraps round to npos, so a table whose root
      // is an object is treated as one row.
      const bool isRow = _isTable && path.find_first_of("].") == path.size() - 1;
      bool isFirst = true;
      for (const engine::JsonMember& inner : node.Members()) {
        const std::string at = (path.empty() ? "" : path + '.') + std::string(inner.name);
        // The first member of a row is its key.
        Walk(inner.value, isRow && isFirst ? "Id" : inner.name, at);
        // A "$type" in front doesn't use up the place of the key.
        if (inner.name != "$type") isFirst = false;
      }
      AddText(node, path);
    } else if (const auto text = node.AsText(); text && text->size() == 36) {
      const std::optional<core::UniqueId> id = core::UniqueId::Parse(*text);
      // Texts of 36 characters that are no id are left alone, and an empty id refers to nothing.
      if (!id || id->IsEmpty()) return;
      if (kOwnIds.contains(member)) {
        // Both collections hold what ToString gives instead of the text in the file, so ids are
        // compared in one form.
        _ownIds.insert(id->ToString());
      } else {
        _usedIds.try_emplace(id->ToString(), *_file, path);
      }
    }
  }
  void AddText(const engine::JsonNode& node, const std::string& path) {
    const auto table = node.Find("TableReference"), entry = node.Find("TableEntryReference");
    // Counts as a reference only with a table name that isn't empty and an entry other than 0.
    if (!table || !entry || !table->AsText() || table->AsText()->empty() || !entry->AsInt64().value_or(0)) return;
    _usedTexts.try_emplace({std::string(*table->AsText()), *entry->AsInt64()}, *_file, path);
  }

  const std::string* _file = nullptr;
  bool _isTable = false;
  std::set<std::string> _ownIds;
  std::set<std::string> _tables;
  std::set<std::pair<std::string, int64_t>> _texts;
  int _repeatedTexts = 0;
  std::map<std::string, Use> _usedIds;  // the first place of each
  std::map<std::pair<std::string, int64_t>, Use> _usedTexts;
};

}  // namespace

int CheckIds(const std::string& folder) {
  Ids ids;
  int errors = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
    if (!entry.is_regular_file() || entry.path().extension() != ".json") continue;
    const std::string file = fs::relative(entry.path(), folder).generic_string();
    try {
      const engine::JsonTree tree(engine::ReadText(folder, file).value());
      if (file.starts_with("Localization/")) ids.AddTexts(entry.path().stem().string(), tree.Root());
      // Localization files are walked as well, so ids inside them count like those of other files.
      // A file with broken JSON counts as one error, and the rest are still read.
      ids.AddFile(file, tree.Root());
    } catch (const engine::JsonError& error) {
      ++errors;
      std::printf("%s: %s\n", file.c_str(), error.what());
    }
  }
  return errors + ids.Report();
}
