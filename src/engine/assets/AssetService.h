#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/assets/Asset.h"
#include "engine/assets/Catalog.h"
#include "engine/base/Event.h"
#include "engine/base/Newest.h"

namespace engine {

template <class T>
class Task;

class AssetLoader;
namespace detail {
struct AssetRequest;
}

// One request to load an asset, whatever its class. Main thread only.
class AnyAssetHandle {
 public:
  AnyAssetHandle() = default;
  AnyAssetHandle(AnyAssetHandle&&) noexcept = default;
  AnyAssetHandle& operator=(AnyAssetHandle&&) noexcept = default;
  ~AnyAssetHandle();

  explicit operator bool() const { return _request != nullptr; }

  bool IsDone() const;  // successfully or not
  bool IsSucceeded() const;
  float Progress() const;  // 0 to 1, what the asset needs included

  // Calls f on the main thread in step 1 of a frame, never inside this call, also when the asset is there already. As
  // long as both the handle and the subscription are held.
  [[nodiscard]] Subscription OnDone(std::function<void()> f);
  // For coroutines: co_await handle.Finished(). Cancelled when the handle goes.
  Task<void> Finished();
  // Blocks until it is done. Listeners are told in step 1 all the same.
  void Wait();
  // Gives the asset back before the handle goes.
  void Release();

  // For those who don't know the class; else AssetHandle::Result.
  AnyAssetRef AnyResult() const;

 private:
  friend class AssetService;
  explicit AnyAssetHandle(std::shared_ptr<detail::AssetRequest> request);

  std::shared_ptr<detail::AssetRequest> _request;
};

// Keeps the asset while it lives: equal addresses share one copy of the data, freed with its last holder. A failed load
// is done without result; the next one tries again.
template <class T>
class AssetHandle : public AnyAssetHandle {
 public:
  AssetHandle() = default;
  explicit AssetHandle(AnyAssetHandle handle) : AnyAssetHandle(std::move(handle)) {}

  // Empty until done, and after a failure.
  AssetRef<T> Result() const { return AssetRef<T>(AnyResult()); }
};

// Loads the content by address. Files are read and decoded on workers.
//
//   _settings = Load<MarkerSettings>("UI/MarkerSettings");
//   _listening = _settings.OnDone([this] { if (_settings.IsSucceeded()) Apply(*_settings.Result()); });
class AssetService {
 public:
  // The newest one. Throws when there is none.
  static AssetService& Current();

  explicit AssetService(Catalog catalog);
  AssetService(const AssetService&) = delete;
  AssetService& operator=(const AssetService&) = delete;
  virtual ~AssetService();

  // Replaces the catalog for all loads that begin from here on.
  void SetCatalog(Catalog catalog);
  const Catalog& GetCatalog() const { return *_catalog; }

  AnyAssetHandle Load(std::string_view address, const TypeInfo& type);
  template <class T>
  AssetHandle<T> Load(std::string_view address) {
    return AssetHandle<T>(Load(address, T::StaticType()));
  }

  // For families of classes whose files tell which one they are: all below `family` are loaded by this function, which
  // makes the empty asset that then reads the file. It runs on a worker.
  using Maker = std::function<std::shared_ptr<Asset>(const TypeInfo& wanted, AssetFile& file)>;
  void AddMaker(const TypeInfo& family, Maker maker);

  // Whether somebody holds the asset and it is there.
  bool IsLoaded(std::string_view address, const TypeInfo& type) const;
  // Forgets the addresses whose assets nobody holds any more.
  void Tidy();

 protected:
  friend class AssetLoader;

  // The file of an address, which may be missing until it is read.
  virtual std::unique_ptr<AssetFile> OpenFile(const std::string& address);
  // Has `read` run on a worker; it never throws.
  virtual void RunRead(const std::string& address, std::function<void()> read);
  // The main thread is about to block for it.
  virtual void Hurry(const std::string& address) { static_cast<void>(address); }

 private:
  std::shared_ptr<const Catalog> _catalog;
  std::shared_ptr<AssetLoader> _loader;
  Newest<AssetService> _newest{this};
};

template <class T>
AssetHandle<T> Load(std::string_view address) {
  return AssetService::Current().Load<T>(address);
}

}  // namespace engine
