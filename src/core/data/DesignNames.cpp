/*
 * Replaces the names in design data by ids. The constructor walks through all repository files and
 * collects the ids of named things in _things, both by plain name and with the name of their
 * container in front. WithIds then gives each file its own Replacement, which walks through the
 * parsed tree and the raw text in step and swaps only the references, so that the rest of the file
 * keeps its exact form. Keys of localized texts are looked up in string tables, which are read
 * when first needed.
 */
#include "core/data/DesignNames.h"

#include <algorithm>
#include <filesystem>
#include <memory>

#include "engine/files/Files.h"
#include "engine/locale/StringTable.h"
#include "engine/serial/Json.h"
#include "engine/serial/JsonTree.h"

namespace core {

using engine::JsonError;
using engine::JsonMember;
using engine::JsonNode;

namespace {

// A missing member and one that isn't a text both give an empty text, which callers treat as "no
// name".
std::string TextOf(const JsonNode& object, std::string_view member) {
  const std::optional<JsonNode> found = object.Find(member);
  return std::string(found ? found->AsText().value_or("") : "");
}

std::string KeyOfLocalizedName(const JsonNode& object) {
  const std::optional<JsonNode> text = object.Find("LocalizedName");
  return text ? TextOf(*text, "TableEntryReference") : "";
}

// Tries "Name", then "Alias", then the components, and last the key of a localized name. An
// @EditorDataComponent ends the search at once, so its name wins over a key found earlier, and if
// that name is empty the object counts as unnamed. The object's own key goes before one in a
// component's "_data".
std::string NameOf(const JsonNode& object) {
  for (const std::string_view member : {"Name", "Alias"})
    if (std::string name = TextOf(object, member); !name.empty()) return name;
  std::string key = KeyOfLocalizedName(object);
  if (const std::optional<JsonNode> components = object.Find("_components"))
    for (const JsonNode& component : components->Elements()) {
      if (TextOf(component, "$type") == "@EditorDataComponent") return TextOf(component, "Name");
      if (const std::optional<JsonNode> data = component.Find("_data"); data && key.empty())
        key = KeyOfLocalizedName(*data);
    }
  return key;
}

struct Thing {
  std::string name;
  UniqueId id;
};

// Reads the name and the id of an object whose first member is its id. Returns nothing for other objects.
std::optional<Thing> ReadThing(const JsonNode& node) {
  // The loop returns at the first member other than "$type", so an id further back in the object
  // isn't found.
  for (const JsonMember& member : node.Members()) {
    if (member.name == "$type") continue;
    const std::optional<UniqueId> id = UniqueId::Parse(member.value.AsText().value_or(""));
    std::string name = id ? NameOf(node) : "";
    return name.empty() ? std::nullopt : std::optional(Thing{std::move(name), *id});
  }
  return std::nullopt;
}

}  // namespace

DesignNames::DesignNames(const std::string& sources, std::string content) : _content(std::move(content)) {
  // With the error code, a missing folder gives an empty iteration instead of an exception, and no
  // names are known.
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(sources + "/Repositories", missing)) {
    const std::string file = "Repositories/" + entry.path().filename().string();
    try {
      AddThings(engine::JsonTree(engine::ReadText(sources, file).value_or("")).Root(), entry.path().stem());
    } catch (const JsonError& error) {
      throw JsonError(error.Message(), file);
    }
  }
}

// In item_templates.json, a thing named Coins is stored as "Coins" and "item_templates/Coins", and
// a thing named Value inside it as "Value" and "Coins/Value". Objects that are no things pass
// their container on unchanged. Since the ids form a set, the same id found twice under a name is
// still one thing.
void DesignNames::AddThings(const JsonNode& node, const std::string& container) {
  const std::optional<Thing> thing = ReadThing(node);
  if (thing)
    for (const std::string& name : {thing->name, container + '/' + thing->name}) _things[name].insert(thing->id);
  const std::string& inside = thing ? thing->name : container;
  for (const JsonNode& element : node.Elements()) AddThings(element, inside);
  for (const JsonMember& member : node.Members()) AddThings(member.value, inside);
}

// The nearest container is tried first, which lets a local name win over equal names elsewhere.
// For "item_templates/Cartridges" inside Box, "Box/item_templates/Cartridges" is tried and then
// "item_templates/Cartridges", which is how a written container works without code of its own.
const UniqueId& DesignNames::FindThing(const std::string& name, const std::string& container) const {
  auto found = _things.find(container + '/' + name);
  if (found == _things.end()) found = _things.find(name);
  if (found == _things.end()) throw JsonError("Nothing is named " + name);
  if (found->second.size() > 1) throw JsonError("Several things are named " + name);
  return *found->second.begin();
}

// Goes through a file and its tree together, since the tree doesn't know where its texts stand in the file.
class DesignNames::Replacement {
 public:
  Replacement(const DesignNames& names, std::string json) : _names(names), _json(std::move(json)) {}

  std::string Run() {
    const engine::JsonTree tree(_json);
    try {
      Visit(tree.Root(), "");
    } catch (const JsonError& error) {
      // _begin still stands at the text that failed, so the line ends before it, plus one, give
      // its line.
      const auto line = 1 + std::count(_json.begin(), _json.begin() + static_cast<std::ptrdiff_t>(_begin), '\n');
      throw JsonError(error.Message(), "line " + std::to_string(line));
    }
    // Adds what follows the last replaced text; without any replacement that is the whole file.
    return std::move(_result).append(_json, _copied);
  }

 private:
  // Has to call GoToNextText exactly once for each text and member name, in the order of the file.
  // A node skipped or visited twice would shift all later replacements to wrong places.
  void Visit(const JsonNode& node, const std::string& container) {
    if (const std::optional<std::string_view> text = node.AsText()) VisitText(*text, container);
    const std::optional<Thing> thing = ReadThing(node);
    const std::string& inside = thing ? thing->name : container;
    for (const JsonNode& element : node.Elements()) Visit(element, inside);
    for (const JsonMember& member : node.Members()) {
      VisitText(member.name, inside);
      // The key becomes a bare number without quotation marks. A value that is no text, such as an
      // id already filled in, takes the usual way below and stays.
      if (member.name == "TableEntryReference" && member.value.AsText()) {
        GoToNextText();
        Replace(std::to_string(FindText(TextOf(node, "TableReference"), std::string(*member.value.AsText()))));
      } else {
        Visit(member.value, inside);
      }
    }
  }

  void VisitText(std::string_view text, const std::string& container) {
    GoToNextText();
    if (text.starts_with('#')) Replace('"' + _names.FindThing(std::string(text.substr(1)), container).ToString() + '"');
  }

  // Moves to the next text in quotation marks, which may also be the name of a member.
  void GoToNextText() {
    _begin = _json.find('"', _end);
    // A backslash also skips the character after it, so an escaped quotation mark doesn't end the
    // text.
    for (_end = _begin + 1; _json[_end] != '"'; ++_end)
      if (_json[_end] == '\\') ++_end;
    ++_end;
  }

  // Copies the file from the last replacement up to _begin, then adds the id instead of the text
  // and its quotation marks. In {"a":"#b"} the value has _begin 5 and _end 9, so {"a": is copied
  // and copying goes on at 9.
  void Replace(const std::string& id) {
    _result.append(_json, _copied, _begin - _copied).append(id);
    _copied = _end;
  }

  int64_t FindText(const std::string& table, const std::string& key) {
    // The reference points into the map, so a table is read once for the file and then reused.
    std::shared_ptr<const engine::StringTable>& texts = _tables[table];
    if (!texts) texts = engine::StringTable::Read(_names._content, table);
    // Counts before calling Find, so that a key used twice is reported rather than settled by
    // whichever entry Find returns.
    const auto count = std::ranges::count(texts->entries, key, &engine::StringEntry::key);
    if (count == 0) throw JsonError("No text of " + table + " has the key " + key);
    if (count > 1) throw JsonError("Several texts of " + table + " have the key " + key);
    const int64_t id = texts->Find(key)->id;
    if (id == 0) throw JsonError("The text " + key + " of " + table + " needs an id");
    return id;
  }

  const DesignNames& _names;
  const std::string _json;
  std::string _result;
  size_t _begin = 0, _end = 0;  // of the present text in the file
  size_t _copied = 0;           // part of the file that the result has
  std::map<std::string, std::shared_ptr<const engine::StringTable>> _tables;
};

// A new Replacement for each call starts at the beginning of its text, and leaves the collected
// names unchanged.
std::string DesignNames::WithIds(std::string json) const {
  return Replacement(*this, std::move(json)).Run();
}

}  // namespace core
