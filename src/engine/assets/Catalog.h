#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// Where the file of an address lies, and what has to be there for it.
struct CatalogEntry {
  ENGINE_RECORD(CatalogEntry)
  std::string folder;  // absolute; the file's name is relative to it
  std::string file;
  int64_t size = -1;                      // bytes; this and the hash are unknown for files that no catalog lists
  std::string sha256;                     // hexadecimal
  std::vector<std::string> dependencies;  // addresses
};

// Maps addresses ("UI/Screens/InGameView", "Storages/GameConfiguration.asset") to files.
class Catalog {
 public:
  // All files below a folder under their own names.
  static Catalog OfFolder(const std::string& folder);
  // A written catalog: { "format": 1, "files": { "UI/Cell": { "file": "ui_cell.json", "size": 120, "sha256": "...",
  // "dependencies": ["UI/Icons"] } } }, whose files lie in that folder. Throws a JsonError.
  static Catalog FromJson(std::string_view text, const std::string& folder);

  // A later entry replaces an earlier one.
  void Add(std::string address, CatalogEntry entry);
  void Add(const Catalog& other);

  // The entry of exactly that name, else of the name with ".json". What stands in brackets is passed over: it names a
  // part of the file, as in "TextIcons[Weight_0]". Null when there is none.
  const CatalogEntry* Find(std::string_view address) const;
  // In alphabetic order.
  std::vector<std::string> Addresses() const;

 private:
  std::unordered_map<std::string, CatalogEntry> _entries;
};

}  // namespace engine
