#pragma once

#include <span>
#include <type_traits>
#include <unordered_map>

#include "core/data/DataRepository.h"

namespace core {

// A list of design data. Its rows are identified by GetId(), which returns an int32_t, a UniqueId or a text.
template <class TObj, class TId>
class IMultiObjectDataRepository {
 public:
  using Rows = std::vector<std::shared_ptr<const TObj>>;

  virtual ~IMultiObjectDataRepository() = default;

  // All functions throw before the data is loaded. Returned rows stay valid, but a later load makes new ones.

  // All rows, in the order of the file.
  virtual const Rows& GetAllData() const = 0;
  // The rows in the order of the ids; skips unknown ids.
  virtual Rows GetDataByIds(std::span<const TId> dataIds) const = 0;
  // Throws for an unknown id.
  virtual const TObj& GetData(const TId& dataId) const = 0;
  // Null for an unknown id.
  virtual const TObj* TryGetData(const TId& dataId) const = 0;
};

namespace detail {

template <class TId>
std::string KeyText(const TId& id) {
  if constexpr (std::is_arithmetic_v<TId>) {
    return std::to_string(id);
  } else if constexpr (std::is_convertible_v<TId, std::string>) {
    return id;
  } else {
    return id.ToString();
  }
}

}  // namespace detail

// The base of repositories whose file is a list. A derived class names its file:
//
//   class SkillRepository : public core::MultiObjectDataRepository<SkillData, core::UniqueId, ISkillRepository> {
//    public:
//     std::string_view FilePath() const override { return "skills.json"; }
//   };
//
// A repository can have its own interface with more functions, derived from IMultiObjectDataRepository.
template <class TObj, class TId, class Interface = IMultiObjectDataRepository<TObj, TId>>
class MultiObjectDataRepository : public DataRepository, public Interface {
 public:
  using Rows = typename Interface::Rows;

  MultiObjectDataRepository() : DataRepository(typeid(IMultiObjectDataRepository<TObj, TId>)) {}

  const Rows& GetAllData() const override { return Data("GetAllData", Kind::InvalidOperation).objects; }
  Rows GetDataByIds(std::span<const TId> dataIds) const override {
    const Storage& storage = Data("GetDataByIds", Kind::InvalidOperation);
    Rows found;
    for (const TId& id : dataIds)
      if (auto entry = storage.objectMap.find(id); entry != storage.objectMap.end())
        found.push_back(storage.objects[entry->second]);
    return found;
  }
  const TObj& GetData(const TId& dataId) const override {
    const TObj* row = Find(Data("GetData", Kind::General), dataId);
    if (!row) ThrowUnknownKey(detail::KeyText(dataId));
    return *row;
  }
  const TObj* TryGetData(const TId& dataId) const override { return Find(Data("TryGetData", Kind::General), dataId); }
  bool IsMultiObject() const final { return true; }

 protected:
  // Called for each row during loading, on any thread: logs rows that won't work.
  virtual void CheckRow(const TObj& /*row*/) const {}

 private:
  using Kind = engine::Error::Kind;

  struct Storage final : DataStorage {
    Rows objects;
    std::unordered_map<TId, size_t> objectMap;
  };

  const Storage& Data(std::string_view operation, Kind kind) const {
    const auto* storage = static_cast<const Storage*>(Current());
    if (!storage) ThrowNotLoaded(operation, kind);
    return *storage;
  }
  static const TObj* Find(const Storage& storage, const TId& id) {
    const auto entry = storage.objectMap.find(id);
    return entry == storage.objectMap.end() ? nullptr : storage.objects[entry->second].get();
  }

  std::unique_ptr<DataStorage> Read(std::string_view text, const JsonAbstractionSerializer& serializer) const final {
    auto rows = serializer.DeserializeObject<std::optional<Rows>>(text);
    if (!rows) return nullptr;
    auto storage = std::make_unique<Storage>();
    storage->objects = std::move(*rows);
    for (size_t i = 0; i < storage->objects.size(); ++i) {
      if (!storage->objects[i]) throw engine::Argument("Row " + std::to_string(i) + " is null");
      const TId& id = storage->objects[i]->GetId();
      if constexpr (std::is_same_v<TId, std::string>)
        if (id.empty()) throw engine::Argument("Row " + std::to_string(i) + " has no id");
      if (!storage->objectMap.emplace(id, i).second)
        throw engine::Argument("Two rows have the id " + detail::KeyText(id));
      CheckRow(*storage->objects[i]);
    }
    return storage;
  }
  std::string Write(const DataStorage& storage, const JsonAbstractionSerializer& serializer) const final {
    return serializer.SerializeObject(static_cast<const Storage&>(storage).objects);
  }
};

}  // namespace core
