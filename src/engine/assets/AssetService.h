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

// A request to load an asset of any class. Main thread only.
class AnyAssetHandle {
 public:
  AnyAssetHandle() = default;
  AnyAssetHandle(AnyAssetHandle&&) noexcept = default;
  AnyAssetHandle& operator=(AnyAssetHandle&&) noexcept = default;
  ~AnyAssetHandle();

  explicit operator bool() const { return _request != nullptr; }

  bool IsDone() const;  // after success or failure
  bool IsSucceeded() const;
  float Progress() const;  // 0 to 1, including the assets that this one needs

  // Calls f on the main thread in step 1 of a frame, never inside this call, even if the asset is already loaded. Both
  // the handle and the subscription have to be kept until then.
  [[nodiscard]] Subscription OnDone(std::function<void()> f);
  // For coroutines: co_await handle.Finished(). The task is cancelled when the handle is destroyed.
  Task<void> Finished();
  // Blocks until the loading is done. Listeners are still called in step 1 of a frame.
  void Wait();
  // Releases the asset before the handle is destroyed.
  void Release();

  // For callers that don't know the asset's class; others use AssetHandle::Result.
  AnyAssetRef AnyResult() const;

 private:
  friend class AssetService;
  explicit AnyAssetHandle(std::shared_ptr<detail::AssetRequest> request);

  std::shared_ptr<detail::AssetRequest> _request;
};

// Owns the asset: all handles with the same address share it, and the last one frees it. After a failure, IsDone is
// true without a result; the next load tries again.
template <class T>
class AssetHandle : public AnyAssetHandle {
 public:
  AssetHandle() = default;
  explicit AssetHandle(AnyAssetHandle handle) : AnyAssetHandle(std::move(handle)) {}

  // Empty until the loading is done, and after a failure.
  AssetRef<T> Result() const { return AssetRef<T>(AnyResult()); }
};

// Loads assets by their addresses. Files are read and decoded on worker threads.
//
//   _settings = Load<MarkerSettings>("UI/MarkerSettings");
//   _listening = _settings.OnDone([this] { if (_settings.IsSucceeded()) Apply(*_settings.Result()); });
class AssetService {
 public:
  // The newest service. Throws when there is none.
  static AssetService& Current();

  explicit AssetService(Catalog catalog);
  AssetService(const AssetService&) = delete;
  AssetService& operator=(const AssetService&) = delete;
  virtual ~AssetService();

  // Replaces the catalog for all later loads.
  void SetCatalog(Catalog catalog);
  const Catalog& GetCatalog() const { return *_catalog; }

  AnyAssetHandle Load(std::string_view address, const TypeInfo& type);
  template <class T>
  AssetHandle<T> Load(std::string_view address) {
    return AssetHandle<T>(Load(address, T::StaticType()));
  }

  // For groups of classes whose files tell the actual class: assets of classes derived from `family` are made by this
  // function, on a worker thread. It returns an empty asset, which then reads the file.
  using Maker = std::function<std::shared_ptr<Asset>(const TypeInfo& wanted, AssetFile& file)>;
  void AddMaker(const TypeInfo& family, Maker maker);

  // Whether the asset is loaded and in use.
  bool IsLoaded(std::string_view address, const TypeInfo& type) const;
  // Removes the addresses of assets that are no longer in use.
  void Tidy();

 protected:
  friend class AssetLoader;

  // The file of an address. A missing file only fails when it is read.
  virtual std::unique_ptr<AssetFile> OpenFile(const std::string& address);
  // Runs `read` on a worker thread; `read` never throws.
  virtual void RunRead(const std::string& address, std::function<void()> read);
  // Called when the main thread is about to wait for that address.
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
