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

// What a file of the content becomes when it is loaded: a picture, a sound, a template. Shared by all who hold it, and
// not changed by them. AssetService.h loads them; code may also make one and hold it by an AssetRef.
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
  // Mark of classes whose content is taken out by the holder: each load gets a copy of its own.
  static constexpr std::string_view kNotShared = "NotShared";

  Asset() = default;
  Asset(const Asset&) = delete;
  Asset& operator=(const Asset&) = delete;
  virtual ~Asset() = default;

  // What it was loaded by; empty when code made it.
  const std::string& Address() const { return _address; }

 protected:
  // Makes sense of the file, on a worker: touches no scene object. Throws when the file can't be used.
  virtual void Read(AssetFile& file) = 0;
  // The rest, on the main thread. When something that it asks for isn't there yet, it is called again later.
  virtual void Finish(AssetNeeds& needs) { static_cast<void>(needs); }

 private:
  friend class AssetLoader;

  std::string _address;
};

// Shares an asset, whatever its class; empty by default.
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

// The form in which components and settings hold assets. In templates: {"asset": "UI/ItemViewSettings"}.
template <class T>
class AssetRef : public AnyAssetRef {
 public:
  using ValueTarget = T;

  AssetRef() = default;
  AssetRef(std::shared_ptr<const T> asset) : AnyAssetRef(std::move(asset)) {}
  // Empty when it is none of that class.
  explicit AssetRef(const AnyAssetRef& other)
      : AnyAssetRef(other && other.GetAsset()->GetType().IsA(T::StaticType()) ? other : AnyAssetRef()) {}

  const T* Get() const { return static_cast<const T*>(GetAsset()); }
  const T* operator->() const { return Get(); }
  const T& operator*() const { return *Get(); }
};

// The text of an address as a field: loads nothing by itself.
struct AssetAddress {
  ENGINE_RECORD(AssetAddress)
  std::string text;

  std::string ToString() const { return text; }
  friend bool operator==(const AssetAddress&, const AssetAddress&) = default;
};

// The file that an asset is made of, read when it is asked for. All of these throw when it is missing or can't be read.
class AssetFile {
 public:
  virtual ~AssetFile() = default;

  const std::string& Address() const { return _address; }
  // "Weight_0" for "TextIcons[Weight_0]", else empty.
  std::string_view Part() const;
  // The address without its part.
  std::string_view Whole() const;

  virtual std::vector<uint8_t> Bytes() = 0;
  // At most that many from its start: headless programs need no more than a file's header.
  virtual std::vector<uint8_t> First(size_t count) = 0;
  std::string Text();

 protected:
  explicit AssetFile(std::string address) : _address(std::move(address)) {}

 private:
  std::string _address;
};

// What an asset asks for while it is finished. The asset holds all that for as long as it lives.
class AssetNeeds {
 public:
  // Empty while it is loaded, and when it can't be: IsFailed tells which.
  template <class T>
  AssetRef<T> Get(std::string_view address) {
    return AssetRef<T>(Get(address, T::StaticType()));
  }
  AnyAssetRef Get(std::string_view address, const TypeInfo& type);
  bool IsFailed(std::string_view address, const TypeInfo& type) const;
  // Has the asset finished again in the next frame: this one has no time left for it. Has no effect when somebody
  // blocks for it.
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
