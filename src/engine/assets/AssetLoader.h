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

// The inner side of AssetService.h.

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
  std::shared_ptr<AssetSlot> slot;  // null for one that can't be had

  bool IsDone() const;
};

// One asset from its first load until nobody holds it any more.
struct AssetSlot : std::enable_shared_from_this<AssetSlot> {
  // Who holds the result holds all of this, and with it what the asset needs. Empty until done.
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
  std::shared_ptr<AssetSlot> keepsItself;  // while the worker has it: it must end on the main thread
  // The worker's part is over: what is above belongs to the main thread from here on.
  const std::shared_ptr<std::atomic<bool>> isRead = std::make_shared<std::atomic<bool>>(false);
  bool isDone = false;
  std::vector<AssetNeed> needs;
  std::vector<std::weak_ptr<AssetSlot>> neededBy;
  std::vector<std::weak_ptr<AssetListener>> listeners;
};

inline bool AssetNeed::IsDone() const {
  return !slot || slot->isDone;
}

// One call of Load.
struct AssetRequest {
  std::shared_ptr<AssetSlot> slot;
  std::vector<Subscription> subscriptions;  // of those who await it
};

}  // namespace detail

// Takes assets through their stages: read on a worker, finished on the main thread, told to those who wait.
class AssetLoader : public std::enable_shared_from_this<AssetLoader> {
 public:
  using Slot = detail::AssetSlot;

  explicit AssetLoader(AssetService& service) : _service(service) {}

  // Begins to load it when it isn't there.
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
  bool _isBlocked = false;  // somebody waits on the main thread
};

}  // namespace engine
