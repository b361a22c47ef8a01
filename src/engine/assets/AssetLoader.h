#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/assets/AssetService.h"

// The implementation of AssetService.h.

namespace engine {

namespace detail {

struct AssetListener {
  std::function<void()> call;
  std::weak_ptr<AssetRequest> request;
  std::atomic<bool> isAlive = true;
};

struct AssetSlot;

struct AssetNeed {
  std::string address;
  const TypeInfo* type;
  std::shared_ptr<AssetSlot> slot;  // null when the asset can't be loaded

  bool IsDone() const;
};

// The state of an asset, from its first load until it has no users any more.
struct AssetSlot : std::enable_shared_from_this<AssetSlot> {
  // Owns this slot, and with it all assets that the asset needs. Empty until the loading is done.
  AnyAssetRef Result() const {
    return isDone && asset ? AnyAssetRef({shared_from_this(), asset.get()}) : AnyAssetRef();
  }
  float Progress() const;

  AssetLoader* loader;
  std::string address;
  const TypeInfo* type;
  std::unique_ptr<AssetFile> file;
  std::shared_ptr<Asset> asset;
  std::exception_ptr failure;
  std::shared_ptr<AssetSlot> keepsItself;  // set while a worker uses the slot, which has to end on the main thread
  // True when the worker has finished: then the fields above belong to the main thread.
  const std::shared_ptr<std::atomic<bool>> isRead = std::make_shared<std::atomic<bool>>(false);
  bool isDone = false;
  std::vector<AssetNeed> needs;
  std::vector<std::weak_ptr<AssetSlot>> neededBy;
  std::vector<std::weak_ptr<AssetListener>> listeners;
};

inline bool AssetNeed::IsDone() const {
  return !slot || slot->isDone;
}

// A single call of Load.
struct AssetRequest {
  std::shared_ptr<AssetSlot> slot;
  std::vector<Subscription> subscriptions;  // of the callers that wait
};

}  // namespace detail

// Loads assets in stages: reads them on a worker, finishes them on the main thread, and notifies the waiting callers.
class AssetLoader : public std::enable_shared_from_this<AssetLoader> {
 public:
  using Slot = detail::AssetSlot;

  explicit AssetLoader(AssetService& service) : _service(service) {}

  // Starts loading the asset if it isn't loaded.
  std::shared_ptr<Slot> Find(std::string_view address, const TypeInfo& type);
  bool IsLoaded(std::string_view address, const TypeInfo& type) const;
  void AddMaker(const TypeInfo& family, AssetService::Maker maker) { _makers.emplace_back(&family, std::move(maker)); }
  void Tidy();

  void Wait(const std::shared_ptr<Slot>& slot);
  void Listen(Slot& slot, const std::shared_ptr<detail::AssetListener>& listener);

 private:
  using Key = std::pair<const TypeInfo*, std::string>;

  const std::pair<const TypeInfo*, AssetService::Maker>* FindMaker(const TypeInfo& type) const;
  std::shared_ptr<Slot> Begin(const Key& key, const TypeInfo& type);
  static void Read(Slot& slot, const AssetService::Maker& maker);
  void Continue(const std::shared_ptr<Slot>& slot);
  void Complete(const std::shared_ptr<Slot>& slot);

  AssetService& _service;
  std::vector<std::pair<const TypeInfo*, AssetService::Maker>> _makers;
  std::map<Key, std::weak_ptr<Slot>> _slots;
  bool _isBlocked = false;  // a caller on the main thread is waiting
};

}  // namespace engine
