#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/io/HttpClient.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

// An updated catalog, with its addresses.
struct ContentLocator {
  std::string catalog;
  std::vector<std::string> keys;
};

// A running download of files to the cache. Destroying it stops the download.
class ContentDownload {
 public:
  ContentDownload() = default;
  ContentDownload(ContentDownload&&) noexcept = default;
  ContentDownload& operator=(ContentDownload&& other) noexcept;
  ~ContentDownload() { Release(); }

  bool IsDone() const;
  bool IsSucceeded() const;
  uint64_t DownloadedBytes() const;
  uint64_t TotalBytes() const;
  void Release();

 private:
  friend class RemoteContent;
  struct State;
  std::shared_ptr<State> _state;
};

// Content that is newer than the packaged one: catalogs on a web server, and a cache of their files. A file is stored
// in the cache only if its size and hash match the catalog, and only cached files are loaded; for all others the
// packaged content is used.
//
// A location identifies a catalog or one of its files: "https://..." or a name in the packaged folder. Other locations
// are refused. Main thread only.
class RemoteContent : public TaskOwner {
 public:
  using IdTransform = std::function<std::string(const std::string& location)>;

  // `catalogs` are the locations of the catalogs. The catalog that `assets` has now is that of the packaged content.
  RemoteContent(AssetService& assets, std::vector<std::string> catalogs);
  virtual ~RemoteContent();

  // Sets a function that changes every location before use, such as a placeholder for the current server. From then on,
  // cached files of these catalogs are loaded: call it before the first load.
  void SetIdTransform(IdTransform transform);

  // False while catalogs are updated.
  bool IsCacheReady() const { return !_isUpdating; }
  static std::string CacheFolder();

  // --- Updates: the old catalogs and files stay in use until AdoptCatalogs is called

  // Downloads all remote catalogs. The task fails when a catalog can't be downloaded.
  Task<std::vector<ContentLocator>> UpdateCatalogs();
  // Downloads the files of these addresses to the cache, with all dependencies. Uses the catalogs from UpdateCatalogs.
  ContentDownload DownloadDependencies(const std::vector<std::string>& keys);
  // Starts to use the downloaded catalogs, also after a restart. False, with a log entry, when they can't be stored.
  bool AdoptCatalogs();
  // Removes files from the cache that no catalog in use contains.
  void RemoveUnusedFiles() const;

 protected:
  // The URL of a location. Tests return the address of their own server.
  virtual std::string UrlOf(const std::string& location) const { return location; }

 private:
  std::string Resolve(const std::string& location) const;
  const CatalogEntry* Find(const std::string& address) const;
  void AddFiles(const std::string& address, std::map<std::string, HttpDownload>& files) const;
  Task<> Run(std::shared_ptr<ContentDownload::State> download);
  void Apply();

  AssetService& _assets;
  const Catalog _packaged;
  const std::vector<std::string> _locations;
  IdTransform _transform;
  struct FetchedCatalog {
    std::string text;
    Catalog catalog;
  };

  std::map<std::string, Catalog> _catalogs;        // catalogs in use, by resolved location
  std::map<std::string, FetchedCatalog> _fetched;  // downloaded, but not adopted yet
  bool _isUpdating = false;
};

}  // namespace engine
