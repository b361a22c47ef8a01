#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/types/TypeInfo.h"

namespace engine {

class AssetFile;
class AssetNeeds;

namespace detail {
struct AssetSlot;
}

// The loaded content of a file: a picture, a sound, a template. All users share the asset and don't change it.
// AssetService.h loads assets; code can also make an asset and hold it by an AssetRef.
//
//   class TextAsset final : public Asset {
//    public:
//     ENGINE_TYPE(TextAsset)
//     const std::string& Text() const { return _text; }
//    protected:
//     void Read(AssetFile& file) override { _text = file.Text(); }
//   ...
class Asset {
 public:
  ENGINE_TYPE(Asset)
  // Marks classes whose users change the asset: each load makes a new copy.
  static constexpr std::string_view kNotShared = "NotShared";

  Asset() = default;
  Asset(const Asset&) = delete;
  Asset& operator=(const Asset&) = delete;
  virtual ~Asset() = default;

  // The address by which the asset was loaded; empty for assets made by code.
  const std::string& Address() const { return _address; }

 protected:
  // Parses the file on a worker thread: must not use scene objects. Throws when the file is invalid.
  virtual void Read(AssetFile& file) = 0;
  // Completes the asset on the main thread. If a needed asset isn't loaded yet, the function is called again later.
  virtual void Finish(AssetNeeds& needs) { static_cast<void>(needs); }

 private:
  friend class AssetLoader;

  std::string _address;
};

// Shares ownership of an asset of any class; empty by default.
class AnyAssetRef {
 public:
  using ValueFamily = AnyAssetRef;

  AnyAssetRef() = default;
  explicit AnyAssetRef(std::shared_ptr<const Asset> asset) : _asset(std::move(asset)) {}

  const Asset* GetAsset() const { return _asset.get(); }
  explicit operator bool() const { return _asset != nullptr; }
  friend bool operator==(const AnyAssetRef&, const AnyAssetRef&) = default;

 private:
  std::shared_ptr<const Asset> _asset;
};

// Shares ownership of an asset, for components and settings. In templates: {"asset": "UI/ItemViewSettings"}.
template <class T>
class AssetRef : public AnyAssetRef {
 public:
  using ValueTarget = T;

  AssetRef() = default;
  AssetRef(std::shared_ptr<const T> asset) : AnyAssetRef(std::move(asset)) {}
  // Empty when the asset isn't a T.
  explicit AssetRef(const AnyAssetRef& other)
      : AnyAssetRef(other && other.GetAsset()->GetType().IsA(T::StaticType()) ? other : AnyAssetRef()) {}

  const T* Get() const { return static_cast<const T*>(GetAsset()); }
  const T* operator->() const { return Get(); }
  const T& operator*() const { return *Get(); }
};

// The address of an asset as a field: doesn't load the asset.
struct AssetAddress {
  ENGINE_RECORD(AssetAddress)
  std::string text;

  std::string ToString() const { return text; }
  friend bool operator==(const AssetAddress&, const AssetAddress&) = default;
};

// The file of an asset, read on demand. All functions throw when the file is missing or unreadable.
class AssetFile {
 public:
  virtual ~AssetFile() = default;

  const std::string& Address() const { return _address; }
  // "Weight_0" for the address "TextIcons[Weight_0]"; empty for an address without a part.
  std::string_view Part() const;
  // The address without its part.
  std::string_view Whole() const;

  virtual std::vector<uint8_t> Bytes() = 0;
  // Reads at most `count` bytes from the start: programs without graphics only need a file's header.
  virtual std::vector<uint8_t> First(size_t count) = 0;
  std::string Text();

 protected:
  explicit AssetFile(std::string address) : _address(std::move(address)) {}

 private:
  std::string _address;
};

// The assets that another asset needs, for Asset::Finish. That asset owns them from then on.
class AssetNeeds {
 public:
  // Empty while the needed asset is loading, and after a failure: IsFailed distinguishes the two.
  template <class T>
  AssetRef<T> Get(std::string_view address) {
    return AssetRef<T>(Get(address, T::StaticType()));
  }
  AnyAssetRef Get(std::string_view address, const TypeInfo& type);
  bool IsFailed(std::string_view address, const TypeInfo& type) const;
  // Calls Finish again in the next frame, when there is no time left in this one. Has no effect while a caller waits
  // for the asset.
  void Postpone() { _isPostponed = true; }

 private:
  friend class AssetLoader;
  explicit AssetNeeds(detail::AssetSlot& slot) : _slot(slot) {}

  detail::AssetSlot& _slot;
  bool _isPending = false;
  bool _isPostponed = false;
};

class TextAsset final : public Asset {
 public:
  ENGINE_TYPE(TextAsset)
  const std::string& Text() const { return _text; }

 protected:
  void Read(AssetFile& file) override;

 private:
  std::string _text;
};

class BytesAsset final : public Asset {
 public:
  ENGINE_TYPE(BytesAsset)
  const std::vector<uint8_t>& Bytes() const { return _bytes; }

 protected:
  void Read(AssetFile& file) override;

 private:
  std::vector<uint8_t> _bytes;
};

}  // namespace engine
