#pragma once

#include "core/data/DataRepository.h"

namespace core {

template <class TObj>
class ISingleObjectDataRepository {
 public:
  virtual ~ISingleObjectDataRepository() = default;

  // Throws before the data is loaded. The returned object stays valid, but a later load makes a new one.
  virtual const TObj& GetData() const = 0;
};

// The base of repositories whose file has a single object. Use it like MultiObjectDataRepository.
template <class TObj, class Interface = ISingleObjectDataRepository<TObj>>
class SingleObjectDataRepository : public DataRepository, public Interface {
 public:
  SingleObjectDataRepository() : DataRepository(typeid(ISingleObjectDataRepository<TObj>)) {}

  const TObj& GetData() const override {
    const auto* storage = static_cast<const Storage*>(Current());
    if (!storage) ThrowNotLoaded("GetData", engine::Error::Kind::InvalidOperation);
    return *storage->data;
  }
  bool IsMultiObject() const final { return false; }

 private:
  struct Storage final : DataStorage {
    std::shared_ptr<const TObj> data;
  };

  std::unique_ptr<DataStorage> Read(std::string_view text, const JsonAbstractionSerializer& serializer) const final {
    auto storage = std::make_unique<Storage>();
    storage->data = serializer.DeserializeObject<std::shared_ptr<const TObj>>(text);
    if (!storage->data) return nullptr;
    return storage;
  }
  std::string Write(const DataStorage& storage, const JsonAbstractionSerializer& serializer) const final {
    return serializer.SerializeObject(static_cast<const Storage&>(storage).data);
  }
};

}  // namespace core
