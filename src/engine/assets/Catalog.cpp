/*
 * Maps addresses to files, either from the content of a folder or from a JSON text, and looks them
 * up. Both sources fill the same entries through Add, where a later entry replaces an earlier one
 * with the same address.
 */
#include "engine/assets/Catalog.h"

#include <filesystem>

#include "engine/base/OrderedMap.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

struct CatalogText {
  ENGINE_RECORD(CatalogText)
  int32_t format = 0;
  OrderedMap<std::string, CatalogEntry> files;
};

void CatalogText::Describe(TypeBuilder<CatalogText>& t) {
  t.Field("format", &CatalogText::format);
  t.Field("files", &CatalogText::files);
}

}  // namespace

void CatalogEntry::Describe(TypeBuilder<CatalogEntry>& t) {
  t.Field("file", &CatalogEntry::file);
  t.Field("size", &CatalogEntry::size);
  t.Field("sha256", &CatalogEntry::sha256);
  t.Field("dependencies", &CatalogEntry::dependencies);
}

Catalog Catalog::OfFolder(const std::string& folder) {
  Catalog catalog;
  std::error_code missing;
  // Because of the error code, a folder that can't be opened gives an empty catalog instead of an
  // exception.
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
    if (!entry.is_regular_file()) continue;
    // The generic form has forward slashes on every platform, so a file in a subfolder gets an
    // address like "UI/Icons.png".
    std::string name = entry.path().lexically_relative(folder).generic_string();
    CatalogEntry file;
    file.folder = folder;
    file.file = name;
    catalog.Add(std::move(name), std::move(file));
  }
  return catalog;
}

Catalog Catalog::FromJson(std::string_view text, const std::string& folder) {
  const auto read = engine::FromJson<CatalogText>(text, JsonOptions::Plain());
  if (read.format != 1) throw JsonError("not a catalog of format 1");
  Catalog catalog;
  for (const auto& [address, entry] : read.files) {
    CatalogEntry file = entry;
    // The folder isn't among the described fields, so the entries from the text don't have it yet.
    file.folder = folder;
    catalog.Add(address, std::move(file));
  }
  return catalog;
}

void Catalog::Add(std::string address, CatalogEntry entry) {
  _entries.insert_or_assign(std::move(address), std::move(entry));
}

void Catalog::Add(const Catalog& other) {
  for (const auto& [address, entry] : other._entries) Add(address, entry);
}

const CatalogEntry* Catalog::Find(std::string_view address) const {
  std::string name(address.substr(0, address.find('[')));
  auto found = _entries.find(name);
  // "UI/Icons[Weight_0]" is looked up as "UI/Icons" and then as "UI/Icons.json"; an exact match
  // wins. The returned pointer leads into this catalog, which has to outlive it.
  if (found == _entries.end()) found = _entries.find(name += ".json");
  return found == _entries.end() ? nullptr : &found->second;
}

std::vector<std::string> Catalog::Addresses() const {
  std::vector<std::string> addresses;
  for (const auto& [address, entry] : _entries) addresses.push_back(address);
  std::ranges::sort(addresses);
  return addresses;
}

}  // namespace engine
