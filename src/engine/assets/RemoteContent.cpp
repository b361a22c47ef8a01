/*
 * Brings newer content from a web server into use, step by step. SetIdTransform reads the stored
 * catalogs, UpdateCatalogs fetches new ones into _fetched, DownloadDependencies fills the cache
 * with their files, and AdoptCatalogs stores the new catalogs and moves them to _catalogs. Apply
 * then builds the asset service's catalog from the packaged one and the cached files. Resolved
 * locations are the keys of both maps and give the stored catalogs their names.
 */
#include "engine/assets/RemoteContent.h"

#include <charconv>
#include <filesystem>
#include <set>

#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("RemoteContent");

bool IsRemote(std::string_view location) {
  return location.starts_with("https://");
}

// Names files in the cache by hash, so that nothing that a server sends becomes part of a path.
std::string CatalogName(const std::string& location) {
  return "content_cache/catalog_" + ToHex(Sha256::Of(BytesOf(location)));
}
std::string FileName(const CatalogEntry& entry) {
  return "content_cache/" + entry.sha256;
}

// Parses two digits per byte; a pair such as "1g" is refused because parsing stops after its first
// character. The comparison at the end accepts only the spelling that ToHex produces, so that a
// digest has just one file name.
std::optional<Sha256::Digest> ParseDigest(std::string_view text) {
  Sha256::Digest digest{};
  if (text.size() != 2 * digest.size()) return std::nullopt;
  for (size_t i = 0; i < digest.size(); ++i) {
    const std::string_view pair = text.substr(2 * i, 2);
    if (std::from_chars(pair.data(), pair.data() + 2, digest[i], 16).ptr != pair.data() + 2) return std::nullopt;
  }
  return ToHex(digest) == text ? std::optional(digest) : std::nullopt;
}

bool IsCached(const CatalogEntry& entry) {
  std::error_code missing;
  // The error code keeps a failing check from throwing; the file then counts as not cached.
  return std::filesystem::exists(PersistentFolder() + '/' + FileName(entry), missing);
}

}  // namespace

// --- Downloads

struct ContentDownload::State {
  std::vector<HttpDownload> files;
  CancelSource cancel;
  // Only files that were not in the cache when the download was requested count here.
  uint64_t total = 0;
  uint64_t finished = 0;              // bytes of finished files
  std::atomic<uint64_t> arrived = 0;  // bytes of the current file; written by the HTTP client's thread
  bool isDone = false;
  bool isSucceeded = false;
};

// Run holds the state too, so merely dropping the pointer would let the old download go on:
// Release cancels it first. Without the comparison, moving a download to itself would cancel it.
ContentDownload& ContentDownload::operator=(ContentDownload&& other) noexcept {
  if (this != &other) {
    Release();
    _state = std::move(other._state);
  }
  return *this;
}

void ContentDownload::Release() {
  if (const auto state = std::exchange(_state, nullptr)) state->cancel.Cancel();
}
bool ContentDownload::IsDone() const {
  return _state && _state->isDone;
}
bool ContentDownload::IsSucceeded() const {
  return _state && _state->isSucceeded;
}
uint64_t ContentDownload::DownloadedBytes() const {
  // With files of 100 and 50 bytes, and 20 bytes of the second one received, this is 100 + 20 =
  // 120.
  return _state ? _state->finished + _state->arrived : 0;
}
uint64_t ContentDownload::TotalBytes() const {
  return _state ? _state->total : 0;
}

// --- Catalogs

RemoteContent::RemoteContent(AssetService& assets, std::vector<std::string> catalogs)
    : _assets(assets), _packaged(assets.GetCatalog()), _locations(std::move(catalogs)) {}

RemoteContent::~RemoteContent() {
  // The tasks use members of this class, which are destroyed before the destructor of the base
  // class runs, so they must end here.
  EndTasks();
}

std::string RemoteContent::CacheFolder() {
  return PersistentFolder() + "/content_cache";
}

// Returns the transformed location, or an empty string when it is refused.
std::string RemoteContent::Resolve(const std::string& location) const {
  std::string resolved = _transform ? _transform(location) : location;
  const bool isRefused = resolved.find("..") != std::string::npos || resolved.starts_with('/') ||
                         (!IsRemote(resolved) && resolved.find(':') != std::string::npos);
  if (!isRefused) return resolved;
  kLog.Error("The location {Location} is refused", resolved);
  return {};
}

void RemoteContent::SetIdTransform(IdTransform transform) {
  _transform = std::move(transform);
  _catalogs.clear();
  for (const std::string& location : _locations) {
    const std::string resolved = Resolve(location);
    if (!IsRemote(resolved)) continue;
    // The name depends on the resolved location, so a transform that leads to another server finds
    // only what was stored for that server.
    const std::optional<std::string> text = ReadText(PersistentFolder(), CatalogName(resolved));
    if (!text) continue;
    try {
      _catalogs[resolved] = Catalog::FromJson(*text, {});
    } catch (const JsonError& error) {
      kLog.Error(error, "The stored catalog of {Location} can't be read", resolved);
    }
  }
  Apply();
}

Task<std::vector<ContentLocator>> RemoteContent::UpdateCatalogs() {
  // The second call throws before its guard exists, so it can't reset the flag of the update that
  // is still running.
  if (std::exchange(_isUpdating, true)) throw InvalidOperation("the catalogs are being updated already");
  const ScopeGuard ready([this] { _isUpdating = false; });
  _fetched.clear();
  std::vector<ContentLocator> locators;
  std::map<std::string, FetchedCatalog> fetched;
  for (const std::string& location : _locations) {
    const std::string resolved = Resolve(location);
    if (!IsRemote(resolved)) continue;
    HttpRequest request("GET", UrlOf(resolved));
    HttpResponse response = co_await HttpClient().Send(request);
    if (!response.IsSuccess()) throw HttpError(response.StatusName());
    Catalog catalog = Catalog::FromJson(response.body, {});
    // The addresses must be taken before the next line moves the catalog away.
    locators.push_back({resolved, catalog.Addresses()});
    fetched.insert({resolved, FetchedCatalog{std::move(response.body), std::move(catalog)}});
  }
  // Reached only when every remote catalog was fetched and parsed. After a failure _fetched stays
  // empty, so AdoptCatalogs never gets a part of an update.
  _fetched = std::move(fetched);
  co_return locators;
}

bool RemoteContent::AdoptCatalogs() {
  // Takes the fetched catalogs out of _fetched, even if storing them fails: the old ones then stay
  // in use, and another attempt needs UpdateCatalogs first.
  std::map<std::string, FetchedCatalog> fetched = std::exchange(_fetched, {});
  for (const auto& [location, file] : fetched)
    if (!ReplaceFile(CatalogName(location), file.text)) return false;
  _catalogs.clear();
  for (auto& [location, file] : fetched) _catalogs.insert({location, std::move(file.catalog)});
  Apply();
  return true;
}

// Makes the service load cached files from the cache, and all others from the packaged content.
void RemoteContent::Apply() {
  // Starts from the packaged catalog each time, so that entries of earlier calls vanish when their
  // catalog is no longer in use.
  Catalog all = _packaged;
  for (const auto& [location, catalog] : _catalogs) {
    for (const std::string& address : catalog.Addresses()) {
      CatalogEntry entry = *catalog.Find(address);
      // The digest is checked first, because IsCached makes the hash a part of a path. An entry
      // that is skipped here leaves the packaged file of that address in place.
      if (!ParseDigest(entry.sha256) || !IsCached(entry)) continue;
      entry.folder = PersistentFolder();
      entry.file = FileName(entry);
      all.Add(address, std::move(entry));
    }
  }
  _assets.SetCatalog(std::move(all));
}

// Only _catalogs counts, so files downloaded for catalogs that are not adopted yet are removed
// unless a catalog in use has them too: call this after AdoptCatalogs.
void RemoteContent::RemoveUnusedFiles() const {
  std::set<std::string> used;
  for (const auto& [location, catalog] : _catalogs) {
    used.insert(std::filesystem::path(CatalogName(location)).filename().string());
    for (const std::string& address : catalog.Addresses()) used.insert(catalog.Find(address)->sha256);
  }
  std::error_code failed;  // unfinished files end with ".tmp" and are judged by the rest of their name
  for (const auto& file : std::filesystem::directory_iterator(CacheFolder(), failed))
    if (!used.contains(file.path().stem().string())) std::filesystem::remove(file.path(), failed);
}

// Fetched catalogs come first, so that the files of an update can be downloaded before it is
// adopted. The pointer leads into one of the maps and is valid until that map changes.
const CatalogEntry* RemoteContent::Find(const std::string& address) const {
  for (const auto& [location, fetched] : _fetched)
    if (const CatalogEntry* entry = fetched.catalog.Find(address)) return entry;
  for (const auto& [location, catalog] : _catalogs)
    if (const CatalogEntry* entry = catalog.Find(address)) return entry;
  return nullptr;
}

// Adds the file of an address and all files that it depends on. They are keyed by hash, so that a file with several
// addresses is downloaded once, and rings of dependencies end.
void RemoteContent::AddFiles(const std::string& address, std::map<std::string, HttpDownload>& files) const {
  const CatalogEntry* entry = Find(address);
  if (!entry || files.contains(entry->sha256)) return;
  const std::string location = Resolve(entry->file);
  const std::optional<Sha256::Digest> digest = ParseDigest(entry->sha256);
  if (!IsRemote(location)) return;
  if (!digest || entry->size < 0) return kLog.Error("{Address} has no size and hash in its catalog", address);
  // The file is entered before its dependencies are followed. If A needs B and B needs A, the
  // second visit to A finds its hash and returns.
  HttpDownload& file = files[entry->sha256];
  file.url = UrlOf(location);
  file.file = FileName(*entry);
  file.size = static_cast<uint64_t>(entry->size);
  file.sha256 = *digest;
  for (const std::string& needed : entry->dependencies) AddFiles(needed, files);
}

ContentDownload RemoteContent::DownloadDependencies(const std::vector<std::string>& keys) {
  std::map<std::string, HttpDownload> files;
  for (const std::string& key : keys) AddFiles(key, files);
  ContentDownload download;
  download._state = std::make_shared<ContentDownload::State>();
  for (auto& [hash, file] : files) {
    if (std::filesystem::exists(PersistentFolder() + '/' + file.file)) continue;
    download._state->total += file.size;
    download._state->files.push_back(std::move(file));
  }
  Run(download._state);
  return download;
}

// Takes the pointer by value: the state must outlive the ContentDownload, which the caller may
// destroy while a file is arriving.
Task<> RemoteContent::Run(std::shared_ptr<ContentDownload::State> download) {
  try {
    for (HttpDownload& file : download->files) {
      // Runs on the HTTP client's thread, so it may touch nothing but the atomic count.
      file.progress = [download](uint64_t done, uint64_t) { download->arrived = done; };
      co_await HttpClient().Download(file, download->cancel.Token());
      download->arrived = 0;
      download->finished += file.size;
    }
    download->isSucceeded = true;
  } catch (const std::exception& error) {
    kLog.Error(error, "Content can't be downloaded");
  }
  // Each progress function holds the state that owns it; clearing the files breaks this ring,
  // which would otherwise keep the state alive forever.
  download->files.clear();
  download->isDone = true;
  // Also needed after a failure, since the files finished before it are in the cache and can be
  // used.
  Apply();
}

}  // namespace engine
