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

// A catalog that was updated, and the addresses that it knows.
struct ContentLocator {
  std::string catalog;
  std::vector<std::string> keys;
};

// Files on their way into the cache. Ends the download when it goes before that is done.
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

// Content that is newer than what came with the program: catalogs on a web server, and a cache of the files that they
// name. A file enters the cache only with the size and the hash that its catalog tells, and only what is there is
// loaded; for everything else the packaged content goes on to serve.
//
// A location is what catalogs and their files are named by: "https://..." or a name in the packaged folder. Others are
// refused. Main thread only.
class RemoteContent : public TaskOwner {
 public:
  using IdTransform = std::function<std::string(const std::string& location)>;

  // The locations of the catalogs. The service's catalog at this time is that of the packaged content.
  RemoteContent(AssetService& assets, std::vector<std::string> catalogs);
  virtual ~RemoteContent();

  // Changes every location before it is used, such as a placeholder for the current server. From here on, what the
  // cache holds of the catalogs at these places is loaded: to be called before the first load.
  void SetIdTransform(IdTransform transform);

  // False while catalogs are updated.
  bool IsCacheReady() const { return !_isUpdating; }
  static std::string CacheFolder();

  // --- An update: until the new catalogs are adopted, the old ones and their files go on to serve

  // Fetches all remote catalogs. Fails when one of them can't be had.
  Task<std::vector<ContentLocator>> UpdateCatalogs();
  // Brings the files of these addresses, and of all that they depend on, into the cache. The fetched catalogs count.
  ContentDownload DownloadDependencies(const std::vector<std::string>& keys);
  // From now on the fetched catalogs are in use, at later starts, too. False, and logged, when they can't be stored.
  bool AdoptCatalogs();
  // Frees the cache of what no catalog in use names.
  void RemoveUnusedFiles() const;

 protected:
  // Where a location is asked for. Tests put their own server there.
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

  std::map<std::string, Catalog> _catalogs;        // in use; by resolved location
  std::map<std::string, FetchedCatalog> _fetched;  // not yet adopted
  bool _isUpdating = false;
};

}  // namespace engine
