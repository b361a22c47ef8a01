#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

// The file of an address, and its dependencies.
struct CatalogEntry {
  ENGINE_RECORD(CatalogEntry)
  std::string folder;  // absolute; file names are relative to it
  std::string file;
  int64_t size = -1;                      // in bytes; size and hash are only known for files in a catalog file
  std::string sha256;                     // hexadecimal
  std::vector<std::string> dependencies;  // addresses of assets
};

// Maps addresses ("UI/Screens/InGameView", "Storages/GameConfiguration.asset") to files.
class Catalog {
 public:
  // Makes a catalog of all files in a folder. Their addresses are their names.
  static Catalog OfFolder(const std::string& folder);
  // Reads a catalog file: { "format": 1, "files": { "UI/Cell": { "file": "ui_cell.json", "size": 120, "sha256": "...",
  // "dependencies": ["UI/Icons"] } } }. The listed files are in `folder`. Throws a JsonError.
  static Catalog FromJson(std::string_view text, const std::string& folder);

  // A later entry replaces an earlier one with the same address.
  void Add(std::string address, CatalogEntry entry);
  void Add(const Catalog& other);

  // The entry with exactly that address, otherwise the one with ".json" added. Ignores a part in brackets, as in
  // "TextIcons[Weight_0]". Null when there is none.
  const CatalogEntry* Find(std::string_view address) const;
  // In alphabetical order.
  std::vector<std::string> Addresses() const;

 private:
  std::unordered_map<std::string, CatalogEntry> _entries;
};

}  // namespace engine
